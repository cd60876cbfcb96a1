#pragma once

#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>

// Ada and Rowan in a real colony after its first lessons, in the middle of a free meadow. Nothing else can be worked on
// but what a test puts there.
namespace Vantreth
{
struct PeopleAtWork : testing::Test, BootedColony
{
    static constexpr GridPosition Middle{30, 30};

    PeopleAtWork() : Game(OpenMeadow()), World(*Game.World), Ada(*Game.Settlers()[0]), Rowan(*Game.Settlers()[1])
    {
        Place(Ada, Middle);
        Place(Rowan, {Middle.X + 3, Middle.Z + 3});
    }

    void Place(SettlerAgent& resident, GridPosition tile)
    {
        resident.Object().SetPosition(World.GetStandingPosition(tile));
    }
    // Without breaks, until the next duty.
    static void WorkAllDay(SettlerAgent& resident)
    {
        resident.Record.ScheduleBlocks.assign(ScheduleSlotCount, static_cast<int>(ResidentScheduleMode::Work));
        SettlerState::Of(resident).NextRequiredBreak = 1e9;
    }
    GridPosition TileOf(const SettlerAgent& resident) const
    {
        return WorldGrid::WorldToGrid(resident.Object().Position());
    }
    WorldTile* Tile(int x, int z) const { return World.GetTile({x, z}); }
    ResourceNode& Grow(ResourceKind kind, GridPosition tile, int amount = 3)
    {
        return World.CreateResourceNode(WorldGrid::ToTileId(tile), kind, amount, *World.GetTile(tile), true);
    }

    // Closes all tiles around this one but those that are named.
    void Enclose(GridPosition tile, std::initializer_list<GridPosition> open = {})
    {
        for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        {
            const GridPosition side{tile.X + offset.X, tile.Z + offset.Z};
            if (std::ranges::find(open, side) == open.end()) World.GetTile(side)->SetOccupied(true);
        }
    }

    PlacedBuilding& Plan(BuildingKind kind, GridPosition tile)
    {
        // What it costs, and nothing that would fill a stockpile.
        int wood = 0, stone = 0;
        BuildingSystem::GetCost(kind, wood, stone);
        Game.Inventory->Add(ResourceKind::Wood, wood, true);
        Game.Inventory->Add(ResourceKind::Stone, stone, true);
        Game.Buildings->Select(kind);
        WorldTile* placed = nullptr;
        Vector3 position;
        const bool succeeded = Game.Buildings->TryPlaceFlexible(
            World.GetTile(tile), World.GetTile(tile)->Object().Position(), placed, position, Message);
        Game.Buildings->Cancel();
        if (!succeeded) throw std::runtime_error(Message);
        return *Game.Buildings->PlacedBuildings().back();
    }
    PlacedBuilding& Build(BuildingKind kind, GridPosition tile)
    {
        PlacedBuilding& building = Plan(kind, tile);
        bool isComplete = false;
        Game.Buildings->TryAssignConstruction(&building, &Rowan, Message);
        while (!isComplete)
            if (!Game.Buildings->ContributeConstruction(&building, &Rowan, 1000, isComplete))
                throw std::runtime_error(Message);
        return building;
    }

    VantrethGame& Game;
    WorldGrid& World;
    SettlerAgent& Ada;
    SettlerAgent& Rowan;
    std::string Message;

private:
    VantrethGame& OpenMeadow()
    {
        VantrethSaveData record;
        record.Seed = 12345;
        record.TutorialStage = 8;
        // Morning: everybody works.
        record.WorldTimeOfDay = 0.3f;
        if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
        VantrethGame& game = Open();
        std::vector<ResourceNode*> wild;
        for (const auto& [id, node] : game.World->ActiveResourceNodes()) wild.push_back(node);
        for (ResourceNode* node : wild) game.World->MarkResourceDepleted(node);
        // No animals come to be hunted.
        game.Wildlife->SetUpdating(false);
        return game;
    }
};
}
