#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "game/appearance/SettlerVisualFields.h"
#include "game/appearance/tools/CarriedProps.h"
#include "tests/support/PlayedProgram.h"

#include <cmath>
#include <vector>

using namespace Vantreth;

// What people's bodies cost: when somebody arrives, and in every picture in which all of them move.
namespace
{
using Fields = SettlerVisualRig::Fields;

SettlerVisualRig& AddResident(int seed)
{
    SceneObject& object = SceneObject::Create("Resident");
    SettlerVisualRig& rig = object.Add<SettlerVisualRig>();
    rig.Configure(&object.Add<SettlerAgent>(), seed);
    return rig;
}

void BuildResident(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    const Engine::PlayedProgram program;
    int seed = 0;
    // They have made the shapes and the paints that all others share.
    for (int i = 0; i < 100; ++i) AddResident(i);
    for (auto _ : state)
    {
        SettlerVisualRig& rig = AddResident(++seed % 100);
        state.PauseTiming();
        rig.Object().Destroy();
        Scene::Current().RunRemoval();
        state.ResumeTiming();
    }
}
BENCHMARK(BuildResident)->Unit(benchmark::kMillisecond);

// Thirty residents, six raiders, a visitor, a trader and a child, each with something in its hands.
void DrawMovingCrowd(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    Engine::PlayedProgram program;
    Display::Open(DisplayMode::Counting, 1280, 720);
    SceneObject& eye = SceneObject::Create("Camera");
    eye.SetTag(Camera::MainTag);
    eye.Add<Camera>().Size = 7.15f;
    eye.SetLocal({-17, 26, -17}, FromEuler(52, 45, 0), Vector3(1));

    constexpr Handle<SceneObject> Fields::*Tools[] = {&Fields::axeTool,          &Fields::pickaxeTool,
                                                      &Fields::constructionTool, &Fields::mealProp,
                                                      &Fields::hauledMaterials,  &Fields::carriedCrop};
    std::vector<Handle<SceneObject>> limbs;
    for (int i = 0; i < 39; ++i)
    {
        SettlerVisualRig* rig = nullptr;
        if (i < 30)
        {
            rig = &AddResident(i * 37);
            (rig->Inside().*Tools[i % 6])->SetActive(true);
        }
        else
        {
            rig = &SceneObject::Create("Stranger").Add<SettlerVisualRig>();
            rig->Configure(nullptr, i * 37, i == 38 ? FamilyLifeStage::Child : FamilyLifeStage::Adult);
            if (i < 36) rig->ConfigureExternalPresentation(true, i);
        }
        rig->Object().SetPosition({static_cast<float>(i % 7) - 3, 0, static_cast<float>(i / 7) - 3});
        // What moves them is measured apart.
        rig->SetUpdating(false);
        const Fields& body = rig->Inside();
        limbs.insert(limbs.end(),
                     {body.leftArm, body.rightArm, body.leftLeg, body.rightLeg, body.head, body.modelRoot});
    }
    const auto frame = [&] {
        const Quaternion swing = FromEuler(30 * static_cast<float>(std::sin(9.5 * Time::Scaled())), 0, 0);
        for (const Handle<SceneObject>& limb : limbs) limb->SetLocalRotation(swing);
        program.Frame();
    };
    for (int i = 0; i < 10; ++i) frame();

    const std::size_t before = AllocationCount();
    for (auto _ : state) frame();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    AtMost(state, "calls", Display::Counts().Calls, 32);
    state.counters["instances"] = Display::Counts().Instances;
    Display::Close();
}
BENCHMARK(DrawMovingCrowd)->Unit(benchmark::kMillisecond);
}
