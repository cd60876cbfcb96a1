#include "engine/core/Time.h"
#include "engine/math/Random.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/GatherJobBoard.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/game/residents/IdleWatch.h"
#include "tests/support/BootedColony.h"
#include "tests/support/DrawnTown.h"
#include "tests/support/LonelyColonies.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iostream>

// Colonies of many kinds are left alone for days, and nobody may stand still; IdleWatch.h says what that means. To play
// one of them again, also one that awaits a rule:
//
//     VANTRETH_COLONIES=all game-tests --gtest_filter='*StandsStill*/FullHands'
//
// Any number of others is drawn by hand:
//
//     VANTRETH_COLONIES=1-300 game-tests --gtest_filter='AnyColony.*'
//
// The driver opens them with graphics: colony FullHands, or colony 17. Only marked trees are missing then.
// With VANTRETH_DIARY=30 each tells every thirty seconds what everybody does.
using namespace Vantreth;

namespace
{
struct ColonyAlone : BootedColony
{
    ColonyAlone() : BootedColony(PrivateFolder::InMemory) {}

    // A line for each finding.
    std::string LeaveAlone(const LonelyColony& colony, double days)
    {
        End();
        Random::Seed(1);
        VantrethSaveData record = colony.Record;
        if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
        Step = 0.05;
        VantrethGame& game = Open();
        Mark(game, colony);
        // Nobody looks at it.
        game.Hud->Object().SetActive(false);

        Step = 0.1;
        Time::SetScale(colony.Speed);
        IdleWatch watch(game);
        const char* diarySeconds = std::getenv("VANTRETH_DIARY");
        const double length = days * VantrethAtmosphere::FullDaySeconds;
        const double noon = length - NoonDays * VantrethAtmosphere::FullDaySeconds;
        for (double left = length; left > 0; left -= IdleWatch::LookSeconds)
        {
            if (left <= noon && left > noon - IdleWatch::LookSeconds) Plan(game, colony);
            Play(IdleWatch::LookSeconds / colony.Speed);
            watch.Look();
            if (diarySeconds && std::fmod(left, std::atof(diarySeconds)) < IdleWatch::LookSeconds)
                std::cout << watch.TellAll();
        }
        std::string findings;
        for (const std::string& finding : watch.Findings()) findings += finding + "\n";
        return findings;
    }

    // After the morning in which it opens.
    static constexpr double NoonDays = 0.2;

    static void Plan(VantrethGame& game, const LonelyColony& colony)
    {
        for (const char letter : colony.PlannedAtNoon)
        {
            const BuildingKind kind = *KindOfLetter(letter);
            int wood = 0, stone = 0;
            BuildingSystem::GetCost(kind, wood, stone);
            game.Inventory->Add(ResourceKind::Wood, wood, false);
            game.Inventory->Add(ResourceKind::Stone, stone, false);
            game.Buildings->Select(kind);
            WorldTile* tile = game.World->GetTile({colony.Record.BaseX, colony.Record.BaseZ});
            Vector3 position = tile->Object().Position();
            std::string answer;
            // Where the town is full, nothing more is planned.
            game.Buildings->TryPlaceFlexible(tile, position, tile, position, answer);
            game.Buildings->Cancel();
        }
    }

    static void Mark(VantrethGame& game, const LonelyColony& colony)
    {
        std::vector<ResourceNode*> nodes;
        for (const auto& [id, node] : game.World->ActiveResourceNodes()) nodes.push_back(node);
        const Vector3 middle = game.World->GetStandingPosition({colony.Record.BaseX, colony.Record.BaseZ});
        std::ranges::stable_sort(
            nodes, {}, [&](const ResourceNode* node) { return glm::distance(node->Object().Position(), middle); });
        std::string answer;
        for (int i = 0; i < colony.Marked; ++i) game.JobBoard->Queue(nodes.at(static_cast<std::size_t>(i)), answer);
    }
};

struct NobodyStandsStill : testing::TestWithParam<LonelyColonyRow>, ColonyAlone
{};
}

namespace Vantreth
{
void PrintTo(const LonelyColonyRow& row, std::ostream* stream) { *stream << row.Name; }
}

TEST_P(NobodyStandsStill, In)
{
    const LonelyColonyRow& row = GetParam();
    if (*row.Awaits && !std::getenv("VANTRETH_COLONIES")) GTEST_SKIP() << "It awaits " << row.Awaits << ".";
    LonelyColony colony;
    row.Make(colony);
    const std::string findings = LeaveAlone(colony, row.Days);
    if (!findings.empty())
        ADD_FAILURE() << findings << "Again: VANTRETH_COLONIES=all game-tests --gtest_filter='*StandsStill*/"
                      << row.Name << "'";
}

INSTANTIATE_TEST_SUITE_P(Colonies, NobodyStandsStill,
                         testing::ValuesIn(LonelyColonies().begin(), LonelyColonies().end()),
                         [](const auto& info) { return std::string(info.param.Name); });

TEST(AnyColony, KeepsEverybodyBusy)
{
    const char* wanted = std::getenv("VANTRETH_COLONIES");
    if (!wanted) GTEST_SKIP() << "VANTRETH_COLONIES=1-300 draws so many.";
    const std::string numbers = wanted;
    const std::size_t dash = numbers.find('-');
    const int first = std::atoi(numbers.c_str());
    const int last = dash == std::string::npos ? first : std::atoi(numbers.c_str() + dash + 1);
    for (int number = first; number <= last; ++number)
    {
        // Each has a clock of its own, so that it is the same whatever was played before.
        ColonyAlone game;
        std::string text;
        const std::string findings = game.LeaveAlone(DrawLonelyColony(number, text), 4);
        if (!findings.empty())
            ADD_FAILURE() << text << ":\n"
                          << findings << "Again: VANTRETH_COLONIES=" << number
                          << " game-tests --gtest_filter='AnyColony.*'";
    }
}
