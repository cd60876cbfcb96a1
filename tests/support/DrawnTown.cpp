#include "tests/support/DrawnTown.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace Vantreth
{
namespace
{
// In the order of the kinds.
constexpr std::string_view Letters = "SPFLQW#T^KCOHBDGRV";
static_assert(Letters.size() == BuildingKindCount);
}

std::optional<BuildingKind> KindOfLetter(char letter)
{
    const std::size_t kind = Letters.find(letter);
    return kind == std::string_view::npos ? std::nullopt : std::optional(static_cast<BuildingKind>(kind));
}

BuildingSystem& RaiseTown(VantrethGame& game, GridPosition middle, TownRows rows,
                          const std::function<void(BuildingSaveData&)>& change)
{
    const int height = static_cast<int>(rows.size());
    VantrethSaveData record;
    record.HearthFuelEndsUnix = Time::Utc() + 720;
    for (int row = 0; row < height; ++row)
    {
        const std::string_view letters = rows[static_cast<std::size_t>(row)];
        const int width = static_cast<int>(letters.size());
        for (int column = 0; column < width; ++column)
        {
            const GridPosition tile{middle.X + column - width / 2, middle.Z + height / 2 - row};
            if (const WorldTile* ground = game.World->GetTile(tile); ground && ground->Resource())
                game.World->MarkResourceDepleted(ground->Resource());
            const char letter = letters[static_cast<std::size_t>(column)];
            const auto kind = KindOfLetter(letter);
            if (!kind)
            {
                if (letter == '.') continue;
                throw std::runtime_error(std::string("No building has the letter ") + letter);
            }
            auto building = std::make_shared<BuildingSaveData>();
            building->Kind = *kind;
            building->X = tile.X;
            building->Z = tile.Z;
            building->FacingQuarterTurns = BuildingSystem::FacingToward(tile, middle);
            if (change) change(*building);
            record.Buildings.push_back(std::move(building));
        }
    }
    BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    game.Buildings = &town;
    town.Configure(game, record);
    game.Warmth = &SceneObject::Create("Warmth", &game.Object()).Add<ColonyWarmthSystem>();
    game.Warmth->Configure(game, record);
    return town;
}
}
