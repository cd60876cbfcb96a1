#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "tests/support/PlayedProgram.h"

#include <vector>

using namespace Vantreth;

// What it costs to let people live: their poses, hands and faces, without any drawing.
namespace
{
using enum Doing;
constexpr Saying Doings[] = {{Chopping},  {Mining},           {Building},          {Cooking, "", true},
                             {Relishing}, {Moving, "", true}, {Hauling, "", true}, {Chatting},
                             {Farming},   {Hunting}};

// Thirty residents, six raiders, a visitor, a trader and a child, half of them on their way.
void MoveCrowd(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    Engine::PlayedProgram program;
    std::vector<SceneObject*> walkers;
    std::vector<SettlerVisualRig*> raiders;
    for (int i = 0; i < 39; ++i)
    {
        SceneObject& object = SceneObject::Create("Figure");
        if (i % 2 == 0) walkers.push_back(&object);
        if (i < 30)
        {
            SettlerAgent& resident = object.Add<SettlerAgent>();
            resident.Record.HasHuntingBow = true;
            SettlerState::Of(resident).Does(Doings[static_cast<std::size_t>(i) % std::size(Doings)]);
            object.Add<SettlerVisualRig>().Configure(&resident, i * 37);
            continue;
        }
        SettlerVisualRig& rig = object.Add<SettlerVisualRig>();
        rig.Configure(nullptr, i * 37, i == 38 ? FamilyLifeStage::Child : FamilyLifeStage::Adult);
        if (i == 38) continue;
        rig.ConfigureExternalPresentation(i < 36, i);
        rig.SetExternalMovement(i % 2 == 0);
        if (i < 36) raiders.push_back(&rig);
    }
    const auto frame = [&] {
        for (SceneObject* walker : walkers)
            walker->SetLocalPosition(walker->LocalPosition() + Vector3(0, 0, 2.2f * static_cast<float>(program.Step)));
        for (SettlerVisualRig* raider : raiders) raider->TriggerExternalAttack(0.72);
        program.Frame();
    };
    for (int i = 0; i < 60; ++i) frame();

    const std::size_t before = AllocationCount();
    for (auto _ : state) frame();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
}
BENCHMARK(MoveCrowd)->Unit(benchmark::kMillisecond);
}
