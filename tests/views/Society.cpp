#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "game/buildings/BuildingSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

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
    for (WorldTile* tile : shown.World().Object().GetAll<WorldTile>())
        if (tile->Resource() && std::abs(tile->Grid().X - Home.X) < 5 && std::abs(tile->Grid().Z - Home.Z) < 5)
            shown.World().MarkResourceDepleted(tile->Resource());
    Build(town, BuildingKind::Shelter, Home);
    FamilySystem& family = SceneObject::Create("Family System", &game.Object()).Add<FamilySystem>();
    game.Family = &family;

    Display::Resize(1280, 720);
    Show(shown, {"", SeasonKind::Spring, Noon});
    ContactSheet sheet(8, 640, 360, 2);
    for (const FamilyLifeStage stage :
         {FamilyLifeStage::Baby, FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen})
    {
        VantrethSaveData record;
        record.FamilyStage = stage;
        record.ChildName = "Lyra";
        record.ChildNameConfirmed = true;
        record.ChildAppearanceSeed = seed + 4409;
        family.Configure(game, record);
        family.CatchUp();
        const Vector3 place = family.YoungResidentTransform()->Position();
        for (const float zoom : {0.8f, 3.0f})
        {
            shown.LookAt(place.x, place.z, zoom);
            shown.RunFrame(0.05);
            const Picture picture = shown.Take();
            if (zoom < 2) Save(picture, folder / (std::string("child-") + FamilySystem::StageName(stage) + ".png"));
            sheet.Add(picture);
        }
    }
    Save(sheet.All(), folder / "child.png");
}

constexpr Sheet Rows[] = {
    {"child", "the founders' child at each age beside its home, from near and in its surroundings", TakeChild},
};
const TablePart<Sheet> society("Society", Rows);
}
