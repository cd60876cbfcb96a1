/*
 * Photographs people in their social life: the founders' child at four ages, pairs who share a
 * moment, and strangers who visit or trade. TakeChild and TakeStrangers run a whole shown world
 * and aim its camera themselves, while TakePairs leaves placing, playing and aiming to a Studio.
 * Each collects its pictures in a ContactSheet, in the order in which they are taken, so the loops
 * decide what stands in which row.
 */
#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"
#include "tests/views/Studio.h"

using namespace Vantreth;

namespace
{
constexpr GridPosition Home{38, 28};

// The founders' child at each age beside its home, from near and in its surroundings.
void TakeChild(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    VantrethGame& game = shown.Game();
    BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    game.Buildings = &town;
    town.Configure(game, {});
    // Clears 9 by 9 tiles around the home, those less than 5 away in both directions.
    for (WorldTile* tile : shown.World().Object().GetAll<WorldTile>())
        if (tile->Resource() && std::abs(tile->Grid().X - Home.X) < 5 && std::abs(tile->Grid().Z - Home.Z) < 5)
            shown.World().MarkResourceDepleted(tile->Resource());
    Build(town, BuildingKind::Shelter, Home);
    FamilySystem& family = SceneObject::Create("Family System", &game.Object()).Add<FamilySystem>();
    game.Family = &family;

    Display::Resize(1280, 720);
    Show(shown, {"", SeasonKind::Spring, Noon});
    // One row for each of the four stages, with the near picture on the left and the surroundings
    // on the right.
    ContactSheet sheet(8, 640, 360, 2);
    for (const FamilyLifeStage stage :
         {FamilyLifeStage::Baby, FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen})
    {
        VantrethSaveData record;
        record.FamilyStage = stage;
        record.ChildName = "Lyra";
        record.ChildNameConfirmed = true;
        // The same appearance seed at every stage, so that the pictures show one child growing up.
        record.ChildAppearanceSeed = seed + 4409;
        // One family system serves all stages: each round configures it with a fresh record, and
        // CatchUp runs before the child's position is read.
        family.Configure(game, record);
        family.CatchUp();
        const Vector3 place = family.YoungResidentTransform()->Position();
        for (const float zoom : {0.8f, 3.0f})
        {
            shown.LookAt(place.x, place.z, zoom);
            shown.RunFrame(0.05);
            const Picture picture = shown.Take();
            // Only the near picture, at zoom 0.8, is also saved alone; the one at 3 goes into the
            // sheet only.
            if (zoom < 2) Save(picture, folder / (std::string("child-") + FamilySystem::StageName(stage) + ".png"));
            sheet.Add(picture);
        }
    }
    Save(sheet.All(), folder / "child.png");
}

// Two people in each moment that they can share, as they face each other in play.
void TakePairs(int seed, const std::filesystem::path& folder)
{
    using enum Doing;
    constexpr Doing Moments[][2] = {{Chatting, Chatting},
                                    {Helping, Confiding},
                                    {Celebrating, Celebrating},
                                    {Arguing, Arguing},
                                    {Apologizing, Forgiving}};
    Studio studio(seed);
    ContactSheet sheet(5, 640, 480, 3);
    for (const auto& [first, second] : Moments)
    {
        studio.Clear();
        // Setting the lowest bit here and clearing it below makes one seed odd and the other even,
        // so the two can never be equal: 8 becomes 9, and 45 becomes 44. They stand 0.9 apart,
        // turned towards each other.
        studio.PlaceResident(VariedSeeds(2, seed)[0] | 1, -0.55f, -90, {{first}});
        studio.PlaceResident(VariedSeeds(2, seed)[1] & ~1, 0.35f, 90, {{second}});
        studio.Play(1.3);
        // Taken at the size of a cell, so the sheet copies it pixel for pixel.
        sheet.Add(studio.Take(640, 480, 0.5f));
    }
    Save(sheet.All(), folder / "pairs.png");
}

// A visitor and the trader from four sides, then on their way.
void TakeStrangers(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    Display::Resize(1280, 720);
    Show(shown, {"", SeasonKind::Spring, Noon});
    WorldGrid& world = shown.World();
    const GridPosition middle{world.Size() / 2, world.Size() / 2};
    const Vector3 place = world.GetStandingPosition(middle);
    // Each role yields six pictures, which fill two rows: four sides, one from nearer, and one on
    // the way.
    ContactSheet sheet(12, 640, 360, 3);
    const auto take = [&](float zoom, float yaw = 45) {
        shown.LookAt(place.x, place.z, zoom, yaw);
        // Too short to look back at the player.
        shown.RunFrame(0.001);
        sheet.Add(shown.Take());
    };
    for (const char* role : {VisitorAgent::VisitorRole, VisitorAgent::TraderRole})
    {
        SceneObject& object = SceneObject::Create("Stranger");
        object.SetPosition(place);
        VisitorAgent& stranger = object.Add<VisitorAgent>();
        // The target is where the stranger already stands, so it has nowhere to go during the 2
        // seconds of frames that follow.
        stranger.Configure(shown.Game(), "Mira", seed, place, role);
        for (int frame = 0; frame < 40; ++frame) shown.RunFrame(0.05);
        for (const float yaw : {45.0f, 135.0f, 225.0f, 315.0f}) take(1.3f, yaw);
        take(0.9f);
        // Removed before the walker comes, whose way leads across this same tile.
        object.Destroy();

        SceneObject& walker = SceneObject::Create("Stranger");
        walker.SetPosition(world.GetStandingPosition({middle.X - 2, middle.Z}));
        walker.Add<VisitorAgent>().Configure(shown.Game(), "Mira", seed,
                                             world.GetStandingPosition({middle.X + 2, middle.Z}), role);
        // The walker has 1.3 seconds for a way of four tiles, from 2 before the middle to 2 behind
        // it.
        for (int frame = 0; frame < 26; ++frame) shown.RunFrame(0.05);
        take(2.5f);
        walker.Destroy();
    }
    Save(sheet.All(), folder / "strangers.png");
}

constexpr Sheet Rows[] = {
    {"strangers", "a visitor and the trader from four sides and on their way", TakeStrangers},
    {"pairs", "two people in each moment that they can share", TakePairs},
    {"child", "the founders' child at each age beside its home, from near and in its surroundings", TakeChild},
};
const TablePart<Sheet> society("Society", Rows);
}
