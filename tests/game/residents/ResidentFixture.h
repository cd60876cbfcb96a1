#pragma once

#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerState.h"
#include "game/world/WorldGrid.h"
#include "tests/support/SmallColony.h"

#include <functional>
#include <gtest/gtest.h>

// A small colony in which people live: no weather, no season, no lessons, and always morning.
namespace Vantreth
{
struct ResidentTest : testing::Test, SmallColony
{
    ResidentTest() { CompleteBoot(); }

    using Change = std::function<void(SettlerSaveData& record)>;

    // Where nobody else stands.
    SettlerAgent& Settle(const std::string& name, const Change& change = {})
    {
        SettlerSaveData record;
        record.Id = name;
        record.DisplayName = name;
        record.AppearanceSeed = Forester;
        if (change) change(record);
        const int column = 28 + 2 * static_cast<int>(Game.Settlers().size());
        return Game.Residents->AddResident(record, Game.World->GetStandingPosition({column, 30}));
    }
    static SettlerState& StateOf(const SettlerAgent& resident) { return SettlerState::Of(resident); }

    static constexpr int Forester = 6;
    std::string message;
};
}
