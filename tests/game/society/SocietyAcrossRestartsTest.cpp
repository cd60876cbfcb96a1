#include "game/residents/SettlerAgent.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "tests/support/BootedColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
struct SocietyAcrossRestarts : testing::Test, BootedColony
{};

TEST_F(SocietyAcrossRestarts, WhatPeopleWentThroughIsKept)
{
    VantrethSaveData colony = Colony(20);
    colony.FamilyStage = FamilyLifeStage::Toddler;
    colony.FamilyStageStartedUnix = colony.ChildLastNeedsUnix = Clock.UtcSeconds();
    colony.FamilyNextStageUnix = Clock.UtcSeconds() + 43'200;
    colony.ChildName = "Lyra";
    colony.ChildNameConfirmed = true;
    colony.RequestCycleNumber = 1;
    colony.RequestCycleStartedUnix = Clock.UtcSeconds();
    colony.ColonyRequests.assign(3, {ColonyRequestKind::GatherWood, 5, 0, false});
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();

    EXPECT_EQ(Loses({"ChronicleEntries", "ResidentRelationships", "ChildNextCareUnix", "ChildPlayActions",
                     "ChildCareActionsLifetime", "ActiveExpeditionDestination", "ExpeditionSettlerId",
                     "ExpeditionStartedUnix", "ExpeditionEndsUnix", "ColonyRequests"},
                    [](VantrethGame& game) {
                        SettlerAgent &ada = *game.Settlers()[0], &rowan = *game.Settlers()[1];
                        std::string message;
                        game.Chronicle->Record("A Storm", "It passed.", ChronicleCategory::Frontier, true);
                        game.Relationships->RecordConversation(ada, rowan, 30);
                        EXPECT_TRUE(game.Family->TryCare(ChildCareAction::Play, &ada, message)) << message;
                        EXPECT_TRUE(game.Expeditions->TryStart(1, &rowan, message)) << message;
                        game.WoodGatheredLifetime = 9;
                        EXPECT_TRUE(game.Requests->Claim(0, message)) << message;
                    }),
              "");
}
}
