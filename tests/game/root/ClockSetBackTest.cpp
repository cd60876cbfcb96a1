#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/residents/SettlerAgent.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
struct ClockSetBack : testing::Test, BootedColony
{};

// Somebody has played with a wrong date for a while, and then corrects it.
TEST_F(ClockSetBack, EverythingComesAsSoonAsEver)
{
    struct Wait
    {
        const char* Name;
        std::int64_t VantrethSaveData::*End;
        std::int64_t Longest;
    };
    constexpr Wait Waits[] = {
        {"the next merchant", &VantrethSaveData::CaravanNextRefreshUnix, 300},
        {"new calls for help", &VantrethSaveData::GuildAidNextRefreshUnix, 300},
        {"help for the colony", &VantrethSaveData::GuildAidRequestReadyUnix, 240},
        {"the next hunt", &VantrethSaveData::GuildRallyEndsUnix, 900},
        {"the next strike", &VantrethSaveData::GuildRallyLastStrikeUnix, 0},
        {"the next endeavour", &VantrethSaveData::GuildMobilizationEndsUnix, 720},
        {"a survivor's leave", &VantrethSaveData::VisitorExpiresUnix, 86'400},
        {"the next survivor", &VantrethSaveData::NextVisitorUnix, 28'800},
        {"the child's next age", &VantrethSaveData::FamilyNextStageUnix, 86'400},
        {"the child's needs", &VantrethSaveData::ChildLastNeedsUnix, 0},
        {"the next raid", &VantrethSaveData::RaiderNextEventUnix, 960},
        {"the next predators", &VantrethSaveData::FrontierNextIncursionUnix, 900},
        {"the next decision", &VantrethSaveData::NextColonyEventUnix, 720},
    };
    for (const bool isClosed : {false, true})
        for (const bool hasVisitor : {false, true})
        {
            SCOPED_TRACE(isClosed ? "the game was closed" : "the colony was open");
            End();
            VantrethSaveData colony = FullColony(12345, Clock.UtcSeconds());
            colony.GuildAidRequestReadyUnix = Clock.UtcSeconds() + 200;
            colony.NextCommunalSupperUnix = Clock.UtcSeconds() + 150;
            colony.ActiveColonyEvent = -1;
            colony.NextColonyEventUnix = Clock.UtcSeconds() + 300;
            colony.Settlers[0]->IllnessProtectionEndsUnix = Clock.UtcSeconds() + 200;
            colony.WildlifeCarcasses = {
                {.Id = "deer", .X = 20, .Z = 20, .FoodYield = 9, .KilledUnix = Clock.UtcSeconds()}};
            colony.HasActiveVisitor = hasVisitor;
            if (!hasVisitor) colony.NextVisitorUnix = Clock.UtcSeconds() + 7200;
            ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();

            VantrethGame* game = &Open();
            if (isClosed) End();
            Clock.SkipUtc(-7 * 86'400);
            if (isClosed) game = &Open();
            Play(2);
            EXPECT_TRUE(game->Services->SupperReady());
            EXPECT_TRUE(game->Warmth->CanStoke());
            EXPECT_FALSE(game->Settlers()[0]->HasIllnessProtection());
            game->Settlers()[0]->RecordMemory("A Clock Set Right", "Time passes again.", 1);
            // As its pages do.
            game->Beacon->RefreshGuildAidIfDue();
            game->Beacon->RefreshGuildRallyIfDue();
            game->Beacon->RefreshGuildMobilizationIfDue();
            ASSERT_TRUE(game->SaveNow());
            const std::shared_ptr<VantrethSaveData> saved = Saved();
            const std::int64_t now = Clock.UtcSeconds();
            for (const auto& [name, end, longest] : Waits) EXPECT_LE((*saved).*end - now, longest) << name;
            ASSERT_EQ(saved->WildlifeCarcasses.size(), 1);
            EXPECT_LE(saved->WildlifeCarcasses[0].KilledUnix, now);
            // What had happened by then is over.
            for (const ResidentMemorySaveData& memory : saved->Settlers[0]->Memories) EXPECT_LE(memory.Unix, now);
            // The rest at the latest from the next start on.
            if (!isClosed) continue;
            for (const auto& pair : saved->ResidentRelationships) EXPECT_LE(pair.LastInteractionUnix, now);
            for (const ChronicleEntrySaveData& entry : saved->ChronicleEntries) EXPECT_LE(entry.Unix, now);
        }
}
}
