#include "engine/draw/Display.h"
#include "engine/draw/Renderer.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/camera/CutawayRules.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ResourceKind.h"
#include "game/residents/SettlerState.h"
#include "game/world/WorldGrid.h"
#include "tests/support/SmallTown.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"
#include "tests/views/Studio.h"

#include <iterator>
#include <span>

using namespace Vantreth;

// What people do: all poses, tools and loads, the course of a movement, and how it looks in play.
namespace
{
using enum Doing;
constexpr float Walk = 1.1f, Run = 2.3f;

template <ResourceKind Kind>
void Carry(SettlerSaveData& resident)
{
    resident.CarriedResourceKind = Kind;
    resident.CarriedResourceAmount = 4;
}

template <bool IsCrop>
void CarryFood(SettlerSaveData& resident)
{
    resident.CarriedGameFood = 3;
    resident.CarriedFoodIsCrop = IsCrop;
}

constexpr Act Acts[] = {
    {{Ready}},
    {OnTheWay(Chopping), Walk},
    {OnTheWay(Chopping), Run},
    {{Chopping}},
    {{Mining}},
    {{Building}},
    {{Crafting}},
    {{Farming}},
    {{DressingGame}},
    {{Hunting}, 0, [](SettlerSaveData& resident) { resident.HasHuntingBow = true; }},
    {{Fighting}, 0, [](SettlerSaveData& resident) { resident.HasIronSword = true; }},
    {{Fighting}},
    {OnTheWay(Hunting), Run, [](SettlerSaveData& resident) { resident.HasHuntingBow = true; }},
    {OnTheWay(Hauling), Run, Carry<ResourceKind::Wood>},
    {OnTheWay(Hauling), Run, Carry<ResourceKind::Stone>},
    {OnTheWay(Hauling), Walk},
    {{Other}, 0, Carry<ResourceKind::Wood>},
    {{Resting}, 0, Carry<ResourceKind::Stone>},
    {OnTheWay(Hauling), Run, Carry<ResourceKind::Water>},
    {OnTheWay(DrawingWater), Walk},
    {OnTheWay(Other), Run, CarryFood<false>},
    {OnTheWay(Other), Run, CarryFood<true>},
    {{Other}, 0, CarryFood<true>},
    {{Cooking}},
    {OnTheWay(Cooking), Run},
    {{Relishing}},
    {{Eating}},
    {{Recreation}},
    {{Chatting}},
    {{Arguing}},
};

void TakePoses(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Width = 640, Height = 560;
    constexpr int Count = static_cast<int>(std::size(Acts));
    ContactSheet sheet(Count, Width, Height);
    const std::vector<int> people = VariedSeeds(Count, seed + 2000);
    for (std::size_t i = 0; i < std::size(Acts); ++i)
    {
        studio.PlaceResident(people[i], -0.45f, -30, Acts[i]);
        studio.PlaceResident(people[i], 0.4f, 90, Acts[i]);
        studio.Play(2.5);
        sheet.Add(studio.Take(Width, Height, 0.5f));
        studio.Clear();
    }
    Save(sheet.All(), folder / "sheet-poses.png");
}

// ---- Movements, in eight moments each

constexpr int Moments = 8;
constexpr int StripWidth = 560, StripHeight = 540;

struct Course
{
    Act What;
    double Seconds;
};

constexpr Course Courses[] = {{{{Chopping}}, 2.2},
                              {{{Mining}}, 2.2},
                              {{{Building}}, 0.97},
                              {{OnTheWay(Chopping), Walk}, 0.66},
                              {{OnTheWay(Chopping), Run}, 0.66},
                              {{{Farming}}, 1.85}};

void TakeStrips(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Strikes = 2;
    ContactSheet sheet((static_cast<int>(std::size(Courses)) + Strikes) * Moments, StripWidth, StripHeight, Moments);
    const auto take = [&](double seconds) {
        for (int i = 0; i < Moments; ++i)
        {
            studio.Play(seconds / Moments);
            sheet.Add(studio.Take(StripWidth, StripHeight, 0.42f));
        }
        studio.Clear();
    };
    const std::vector<int> people = VariedSeeds(12, seed + 2000);
    std::size_t person = 0;
    for (const Course& course : Courses)
    {
        studio.PlaceResident(people[person], -0.35f, -30, course.What);
        studio.PlaceResident(people[person++], 0.3f, 90, course.What);
        studio.Play(2.2);
        take(course.Seconds);
    }
    for (int style = 0; style < Strikes; ++style)
    {
        SettlerVisualRig* raiders[] = {&studio.Place(people[person], FamilyLifeStage::Adult, -0.35f, -30),
                                       &studio.Place(people[person], FamilyLifeStage::Adult, 0.3f, 90)};
        for (SettlerVisualRig* raider : raiders) raider->ConfigureExternalPresentation(true, style);
        studio.Play(0.5);
        for (SettlerVisualRig* raider : raiders) raider->TriggerExternalAttack(0.72);
        take(0.72);
        ++person;
    }
    Save(sheet.All(), folder / "sheet-strips.png");
}

// ---- Who looks back in the close-up

void TakePortraits(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Count = 12, Width = 400, Height = 560;
    constexpr FamilyLifeStage Young[] = {FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen};
    ContactSheet sheet(Count, Width, Height);
    const std::vector<int> people = VariedSeeds(Count, seed + 5000);
    for (std::size_t i = 0; i < people.size(); ++i)
    {
        SettlerVisualRig& rig =
            i % 4 == 3 ? studio.Place(people[i], Young[i / 4], 0) : studio.PlaceResident(people[i], 0, 120, {{Ready}});
        rig.SetSelected(true);
        rig.BeginFocusedInspection(60);
        studio.Play(2);
        sheet.Add(studio.Take(Width, Height, 0.45f));
        studio.Clear();
    }
    Save(sheet.All(), folder / "sheet-portraits.png");
}

// ---- In bed

void TakeSleepers(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    VantrethGame& game = shown.Game();
    BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    game.Buildings = &town;
    town.Configure(game, {});

    const std::vector<int> people = VariedSeeds(6, seed + 4000);
    std::size_t person = 0;
    const auto sleep = [&](const PlacedBuilding* home, int slot, GridPosition tile) {
        SceneObject& object = SceneObject::Create("Sleeper");
        object.SetLocal(shown.World().GetStandingPosition(tile), FromEuler(0, 45, 0), Vector3(1));
        SettlerAgent& resident = object.Add<SettlerAgent>();
        SettlerVisualRig& rig = object.Add<SettlerVisualRig>();
        rig.Configure(&resident, people[person++]);
        SettlerState& state = SettlerState::Of(resident);
        state.Game = &game;
        state.Begin(ResidentPause::Kind::Sleep, 1e9, {Sleeping});
        if (!home) return;
        resident.Record.HomeBuildingId = home->Data->BuildingId;
        resident.Record.HomeSlotIndex = slot;
        state.Bed.IsBedroll = home->Kind() == BuildingKind::Bedroll;
    };
    PlacedBuilding& shelter = Build(town, BuildingKind::Shelter, {29, 30});
    sleep(&shelter, 0, {29, 29});
    sleep(&shelter, 1, {29, 29});
    int x = 30;
    for (const int turns : {0, 1})
    {
        PlacedBuilding& bedroll = Build(town, BuildingKind::Bedroll, {x, 30});
        bedroll.ApplyFacing(turns);
        sleep(&bedroll, 0, {x++, 29});
    }
    sleep(nullptr, 0, {32, 30});
    // As the cutaway shows it.
    for (Renderer* renderer : shelter.Object().GetAll<Renderer>())
        if (CutawayRules::ShouldHideShelterResidentCutawayRenderer(renderer->Object().LowerName()))
            renderer->SetSuppressed(true);

    for (int i = 0; i < 150; ++i) shown.RunFrame(1 / 60.0);
    Display::Resize(1920, 1080);
    const struct
    {
        const char* Name;
        float X, Zoom, Yaw;
    } views[] = {{"sleepers.png", 1.1f, 1.6f, 45},
                 {"sleepers-shelter.png", -0.5f, 0.6f, 100},
                 {"sleepers-bedroll.png", 0.5f, 0.6f, 110},
                 {"sleepers-bedroll-behind.png", 1.5f, 0.6f, 300},
                 {"sleepers-ground.png", 2.5f, 0.6f, 60}};
    for (const auto& view : views)
    {
        shown.LookAt(view.X, 0.5f, view.Zoom, view.Yaw, 40);
        shown.RunFrame(0.01);
        Save(shown.Take(), folder / view.Name);
    }
}

// ---- As the colony is seen in play, from above: who is who, and what do they do?

void TakeCrowd(int seed, const std::filesystem::path& folder)
{
    constexpr float Zoom = VantrethCameraController::FirstHourWorldZoom;
    ShownWorld shown(seed);
    const std::vector<int> people = VariedSeeds(static_cast<int>(std::size(Acts)), seed + 3000);
    for (std::size_t i = 0; i < people.size(); ++i)
    {
        const GridPosition tile{27 + static_cast<int>(i % 6), 28 + static_cast<int>(i / 6)};
        SceneObject& object = SceneObject::Create("Figure");
        object.SetLocal(shown.World().GetStandingPosition(tile), FromEuler(0, static_cast<float>(i) * 77, 0),
                        Vector3(1));
        SettlerAgent& resident = object.Add<SettlerAgent>();
        object.Add<SettlerVisualRig>().Configure(&resident, people[i]);
        Perform(resident, Acts[i]);
    }
    const struct
    {
        const char* Name;
        int Width, Height;
        Moment At;
    } views[] = {{"crowd-phone-noon.png", 2400, 1080, {"", SeasonKind::Summer, Noon}},
                 {"crowd-small-noon.png", 1280, 720, {"", SeasonKind::Summer, Noon}},
                 {"crowd-phone-snow.png", 2400, 1080, {"", SeasonKind::Winter, Noon}},
                 {"crowd-phone-night.png", 2400, 1080, {"", SeasonKind::Summer, 0.85f}}};
    for (const auto& view : views)
    {
        Display::Resize(view.Width, view.Height);
        shown.LookAt(0.5f, 0.5f, Zoom);
        Show(shown, view.At);
        for (int i = 0; i < 60; ++i) shown.RunFrame(1 / 60.0);
        Save(shown.Take(), folder / view.Name);
    }
}

constexpr Sheet Rows[] = {
    {"poses", "everything that people do, hold and carry, from two sides", TakePoses},
    {"strips", "chopping, mining, building, walking, planting and striking in eight moments", TakeStrips},
    {"portraits", "people and children who look back in the close-up", TakePortraits},
    {"sleepers", "people asleep in a Shelter, on a Bedroll and on the ground", TakeSleepers},
    {"crowd", "thirty people at work as they are seen in play", TakeCrowd},
};
const TablePart<Sheet> poses("Poses", Rows);
}
