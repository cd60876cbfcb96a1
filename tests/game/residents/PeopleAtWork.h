#pragma once

#include "game/residents/SettlerAgent.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"

#include <gtest/gtest.h>

#include <cstdlib>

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
    GridPosition TileOf(const SettlerAgent& resident) const
    {
        return WorldGrid::WorldToGrid(resident.Object().Position());
    }
    WorldTile* Tile(int x, int z) const { return World.GetTile({x, z}); }
    ResourceNode& Grow(ResourceKind kind, GridPosition tile, int amount = 3)
    {
        return World.CreateResourceNode(WorldGrid::ToTileId(tile), kind, amount, *World.GetTile(tile), true);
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
        return game;
    }
};
}
