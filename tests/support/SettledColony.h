#pragma once

#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResourceInventory.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"

#include <initializer_list>
#include <memory>
#include <string>

namespace Vantreth
{
// A real colony in which exactly these buildings stand, on open ground in the middle of the map:
//
//     Build(BuildingKind::Stockpile, {30, 26});
//     VantrethGame& game = Settle();
struct SettledColony : BootedColony
{
    SettledColony()
    {
        Record.Seed = 12345;
        Record.UnlockRadius = 12;
        // By day, when nobody sleeps.
        Record.WorldTimeOfDay = 0.45f;
        // Rewards of the story would come on top of what a test gives.
        Record.QuestStage = QuestSystem::TotalCount();
        // Nothing grows within this distance of the centre.
        constexpr int cleared = 10;
        for (int z = -cleared; z <= cleared; ++z)
            for (int x = -cleared; x <= cleared; ++x)
                Record.DepletedResourceIds.push_back(WorldGrid::ToTileId({30 + x, 30 + z}));
    }

    // Finished.
    BuildingSaveData& Build(BuildingKind kind, GridPosition tile)
    {
        auto building = std::make_shared<BuildingSaveData>();
        building->BuildingId = "b" + std::to_string(Record.Buildings.size());
        building->Kind = kind;
        building->X = tile.X;
        building->Z = tile.Z;
        building->ConstructionComplete = true;
        Record.Buildings.push_back(building);
        return *building;
    }

    VantrethGame& Settle()
    {
        if (!Service::Save(Record)) throw std::runtime_error(Service::LastFailureReason());
        Game = &Open();
        return *Game;
    }

    // The same, as a version from long ago has saved it.
    VantrethGame& SettleFrom(int version)
    {
        End();
        Enter("version " + std::to_string(version));
        Files::WriteText(Service::SavePath(), TextOfVersion(Record, version));
        Game = &Open();
        return *Game;
    }

    PlacedBuilding& Building(std::size_t number) const { return *Game->Buildings->PlacedBuildings().at(number); }
    BuildingSaveData& Data(std::size_t number) const { return *Building(number).Data; }
    SettlerAgent& Resident(std::size_t number) const { return *Game->Settlers().at(number); }
    SettlerAgent& Welcome(const std::string& name, GridPosition tile) const
    {
        std::string message;
        const int number = static_cast<int>(Game->Settlers().size());
        if (!Game->Residents->RecruitVisitor(number, name, 5, 50, Game->World->GetStandingPosition(tile), message))
            throw std::runtime_error(message);
        return *Game->Settlers().back();
    }
    void Stand(SettlerAgent& resident, GridPosition tile) const
    {
        resident.Object().SetPosition(Game->World->GetStandingPosition(tile));
    }
    // Nobody walks there any more, or everybody again.
    void Close(std::initializer_list<GridPosition> tiles, bool isClosed = true) const
    {
        for (const GridPosition tile : tiles) Game->World->GetTile(tile)->SetOccupied(isClosed);
    }
    // All eight tiles around it.
    void CloseAround(GridPosition tile, bool isClosed = true) const
    {
        for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
            Close({{tile.X + offset.X, tile.Z + offset.Z}}, isClosed);
    }

    int Stock(ResourceKind kind) const { return Game->Inventory->Get(kind); }
    void SetStock(ResourceKind kind, int amount) const
    {
        Game->Inventory->Add(kind, amount - Game->Inventory->Get(kind), false);
    }

    // What Settle opens.
    VantrethSaveData Record;
    Handle<VantrethGame> Game;
};
}
