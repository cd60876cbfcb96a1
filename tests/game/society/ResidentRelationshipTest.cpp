#include "game/society/ResidentRelationshipSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Random.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SocialActions.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"
#include "tests/support/SmallColony.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ResidentRelationshipTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    SettlerAgent& rowan = AddResident("Rowan", {3, 0, 0});
    ColonyChronicleSystem& journal = Add<ColonyChronicleSystem>(Game.Chronicle);
    ResidentRelationshipSystem& bonds = Add<ResidentRelationshipSystem>(Game.Relationships);
    std::string message;

    ResidentRelationshipTest() { bonds.Configure(Game, {}); }

    static ResidentRelationshipSaveData Pair(const std::string& first, const std::string& second, float bond,
                                             float tension = 0, bool isConflict = false)
    {
        ResidentRelationshipSaveData pair;
        pair.FirstSettlerId = first;
        pair.SecondSettlerId = second;
        pair.Bond = bond;
        pair.Tension = tension;
        pair.UnresolvedConflict = isConflict;
        return pair;
    }
    void Load(const std::vector<ResidentRelationshipSaveData>& pairs)
    {
        VantrethSaveData record;
        record.ResidentRelationships = pairs;
        bonds.Configure(Game, record);
    }
    std::string LastNews() const { return journal.Entries().empty() ? "" : journal.Entries().back().Title; }
    // In full health, so that nobody needs a favour.
    static void Cheer(SettlerAgent& resident, float happiness)
    {
        SettlerSaveData& own = resident.Record;
        own.Health = own.Comfort = own.SocialNeed = own.Safety = 100;
        own.Happiness = happiness;
    }
    // Twenty seconds of the game in a single frame, after which everybody is free again.
    void PassTime()
    {
        for (SettlerAgent* resident : Game.Settlers())
        {
            SettlerState::Of(*resident).NextSocialTime = 0;
            SettlerState::Of(*resident).EndPauses();
        }
        Time::SetScale(200);
        RunFrame(0.1);
    }
};
}

TEST_F(ResidentRelationshipTest, ASaveIsBroughtIntoItsLimits)
{
    ResidentRelationshipSaveData broken = Pair("rowan", "ada", 400, -3);
    broken.Apologies = -4;
    broken.LastImpact = -90;
    Load({Pair("ada", "rowan", 9), Pair("ada", "ada", 50), Pair("ada", " ", 50), broken, Pair("ada", "gone", 80)});

    VantrethSaveData record;
    bonds.Capture(record);
    ASSERT_EQ(record.ResidentRelationships.size(), 2u);
    EXPECT_EQ(record.ResidentRelationships[0].FirstSettlerId, "rowan");
    EXPECT_EQ(record.ResidentRelationships[0].LastImpact, -20);
    EXPECT_EQ(bonds.GetBond(ada, rowan), 100);
    EXPECT_EQ(bonds.GetTension(rowan, ada), 0);
    EXPECT_EQ(bonds.ResolvedConflictsLifetime(), 0);
    // Whoever has left is remembered, but shown nowhere.
    EXPECT_EQ(bonds.GetOverview().size(), 1u);
}

TEST_F(ResidentRelationshipTest, StrangersBecomeFriendsOnceAndFriendsWorkFaster)
{
    EXPECT_EQ(bonds.GetNearbyTeamworkMultiplier(ada, 6.5f), 1);
    bonds.RecordConversation(ada, rowan, 24.5f);
    EXPECT_EQ(LastNews(), "");
    EXPECT_FLOAT_EQ(bonds.GetNearbyTeamworkMultiplier(ada, 6.5f), 1.02f);
    bonds.RecordSharedMeal(rowan, ada, 0.8f);
    EXPECT_EQ(LastNews(), "Rowan and Ada: Friends");
    bonds.RecordCareGift(ada, rowan, 0.7f);
    EXPECT_EQ(journal.Entries().size(), 1u);
    EXPECT_EQ(bonds.Find(ada, rowan)->LastMoment, "Rowan helped set aside food for Ada");
    EXPECT_EQ(bonds.GetSummary(ada), "Rowan • Friends 26%");
    EXPECT_EQ(bonds.GetConnectionMoodModifier(ada), 4);
    EXPECT_EQ(bonds.GetConnectionMoodReason(ada), "supported by a trusted friend");

    EXPECT_FLOAT_EQ(bonds.GetNearbyTeamworkMultiplier(ada, 6.5f), 1.05f);
    EXPECT_EQ(bonds.GetNearbyTeamworkMultiplier(ada, 2.9f), 1);
    rowan.SetOnExpedition(true);
    EXPECT_EQ(bonds.GetNearbyTeamworkMultiplier(ada, 6.5f), 1);

    // Company is missed after a while.
    Clock.SkipUtc(601);
    EXPECT_EQ(bonds.GetConnectionMoodModifier(ada), 0);
    Clock.SkipUtc(600);
    EXPECT_EQ(bonds.GetConnectionMoodReason(ada), "feeling socially isolated");
}

TEST_F(ResidentRelationshipTest, WhoeverIsAwayIsNobodysCompany)
{
    SettlerAgent& mira = AddResident("Mira", {1, 0, 0});
    mira.Record.SocialPartnerId = "rowan";
    EXPECT_EQ(bonds.GetPartner(ada), &rowan);
    EXPECT_EQ(bonds.GetPartner(mira), &rowan);
    rowan.SetCaptured("AshVeil", 5);
    EXPECT_EQ(bonds.GetPartner(ada), &mira);
    EXPECT_EQ(bonds.GetPartner(mira), &ada);
    EXPECT_EQ(mira.Record.SocialPartnerId, "rowan");
    EXPECT_TRUE(bonds.CyclePartner(ada, message));
    EXPECT_EQ(ada.Record.SocialPartnerId, "mira");
    mira.SetOnExpedition(true);
    EXPECT_FALSE(bonds.CyclePartner(ada, message));
    EXPECT_EQ(message, "No social partner is available.");

    SocialActions::CycleSocialPartner(Game, &rowan);
    EXPECT_EQ(Toast(), "Rowan is not in the colony.");
    SocialActions::TryTalk(Game, &rowan);
    EXPECT_EQ(Toast(), "Rowan is not in the colony.");
    SocialActions::TryShareMeal(Game, &mira);
    EXPECT_EQ(Toast(), "Mira is not in the colony.");
}

TEST_F(ResidentRelationshipTest, TheNextPartnerIsOneToMakeUpWith)
{
    for (const char* name : {"Mira", "Finn", "Jun"}) AddResident(name, {9, 0, 9});
    Load({Pair("ada", "finn", 30, 20, true)});
    EXPECT_TRUE(bonds.CyclePartner(ada, message));
    EXPECT_EQ(message, "Ada will now spend social time with Finn. Bond: Friends.");

    // Now the same button mends it.
    SettlerState::Of(ada).NextSocialTime = Time::Scaled() + 12.2;
    SocialActions::CycleSocialPartner(Game, &ada);
    EXPECT_EQ(Toast(), "They need a little time before making amends. Try again in 13s.");
    PassTime();
    SettlerState::Of(ada).SocialBondMultiplier = 1;
    SettlerState::Of(*bonds.GetPartner(ada)).SocialBondMultiplier = 1;
    SocialActions::CycleSocialPartner(Game, &ada);
    EXPECT_EQ(Toast(), "Ada and Finn made amends. Tension -42, bond +4.");
    EXPECT_EQ(bonds.GetBond(ada, *bonds.GetPartner(ada)), 34.5f);
    EXPECT_EQ(bonds.ActiveConflictCount(), 0);
    EXPECT_EQ(bonds.ResolvedConflictsLifetime(), 1);
    EXPECT_EQ(ada.CurrentActivity(), "Making amends with Finn");

    SocialActions::CycleSocialPartner(Game, &ada);
    EXPECT_EQ(ada.Record.SocialPartnerId, "jun");
}

TEST_F(ResidentRelationshipTest, TheOldestQuarrelComesFirstWhoeverIsThePartner)
{
    SettlerAgent& mira = AddResident("Mira", {9, 0, 9});
    SettlerAgent& finn = AddResident("Finn", {9, 0, 9});
    std::vector<ResidentRelationshipSaveData> pairs{Pair("ada", "finn", 30, 20, true),
                                                    Pair("mira", "ada", 30, 20, true)};
    pairs[0].ConflictStartedUnix = 200;
    pairs[1].ConflictStartedUnix = 100;
    Load(pairs);
    ada.Record.SocialPartnerId = "rowan";
    EXPECT_EQ(bonds.GetOpponent(ada), &mira);
    EXPECT_EQ(bonds.GetOpponent(finn), &ada);
    EXPECT_EQ(bonds.GetOpponent(rowan), nullptr);
    mira.SetOnExpedition(true);
    EXPECT_EQ(bonds.GetOpponent(ada), &finn);
    mira.SetOnExpedition(false);
    SocialActions::TryMendQuarrel(Game, &ada);
    EXPECT_FALSE(bonds.HasUnresolvedConflict(ada, mira));
    EXPECT_TRUE(bonds.HasUnresolvedConflict(ada, finn));
}

TEST_F(ResidentRelationshipTest, ARescueIsRemembered)
{
    bonds.RecordRescue(&ada, &ada, "a tiger");
    EXPECT_EQ(Toast(), "");
    bonds.RecordRescue(&ada, &rowan, "a tiger");
    EXPECT_EQ(Toast(), "Ada protected Rowan from a tiger. Their bond grew.");
    EXPECT_EQ(LastNews(), "Ada Protected Rowan");
    EXPECT_EQ(rowan.Memories().back().Detail, "Ada brought down a tiger after it struck.");
    EXPECT_EQ(Game.FounderBond(), bonds.GetBond(ada, rowan));
}

// ---- By themselves

TEST_F(ResidentRelationshipTest, OnlyWhoIsNearMeetsAndAQuarrelStaysOpenUntilItIsMended)
{
    CompleteBoot();
    Random::Seed(5);
    rowan.Object().SetPosition({12, 0, 0});
    for (int i = 0; i < 10; ++i) PassTime();
    EXPECT_EQ(bonds.Find(ada, rowan), nullptr);

    rowan.Object().SetPosition({3, 0, 0});
    Load({Pair("ada", "rowan", 60)});
    // They see most things differently.
    while (ResidentRelationshipSystem::GetCompatibility(ada, rowan) > 45) ++rowan.Record.AppearanceSeed;
    int quarrels = 0;
    for (int i = 0; i < 400 && quarrels == 0; ++i)
    {
        Cheer(ada, 90);
        Cheer(rowan, 90);
        PassTime();
        quarrels = bonds.ActiveConflictCount();
    }
    ASSERT_EQ(quarrels, 1);
    const ResidentRelationshipSaveData& pair = *bonds.Find(ada, rowan);
    EXPECT_GT(pair.Conversations, 0);
    EXPECT_GT(pair.Celebrations, 0);
    EXPECT_EQ(pair.Favors, 0);
    EXPECT_EQ(bonds.GetConnectionMoodModifier(rowan), -6);
    EXPECT_TRUE(LastNews().ends_with(" Disagreed")) << LastNews();

    const int talks = pair.Conversations;
    for (int i = 0; i < 400 && pair.UnresolvedConflict; ++i)
    {
        PassTime();
    }
    EXPECT_EQ(pair.Apologies, 1);
    EXPECT_EQ(pair.Conversations, talks);
    EXPECT_TRUE(LastNews().ends_with(" Made Amends")) << LastNews();
}

// In the lessons there is no button for it.
TEST_F(ResidentRelationshipTest, AQuarrelSaysHowToMendItOnceThatIsPossible)
{
    CompleteBoot();
    constexpr const char* Advice = " Select either one and tap the quarrel to mend it.";
    for (const Lesson lesson : {Lesson::Shelter, Lesson::Over})
    {
        Teach(lesson);
        Load({});
        Random::Seed(5);
        for (int i = 0; i < 4000 && bonds.ActiveConflictCount() == 0; ++i)
        {
            Cheer(ada, 20);
            Cheer(rowan, 20);
            Toast();
            PassTime();
        }
        const std::string toast = Toast();
        EXPECT_TRUE(toast.starts_with("Ada and Rowan disagreed. Bond -")) << toast;
        EXPECT_EQ(toast.ends_with(Advice), lesson == Lesson::Over) << toast;
        EXPECT_TRUE(journal.Entries().back().Detail.ends_with(Advice));
    }
}

TEST_F(ResidentRelationshipTest, ThoseWhoQuarrelledMakeUpAlsoInACrowd)
{
    CompleteBoot();
    Random::Seed(5);
    AddResident("Mira", {0.5f, 0, 0});
    Load({Pair("ada", "rowan", 60, 40, true)});
    for (int i = 0; i < 100 && bonds.ActiveConflictCount() > 0; ++i) PassTime();
    EXPECT_EQ(bonds.ActiveConflictCount(), 0);
}

TEST_F(ResidentRelationshipTest, TheStoryNeedNotWaitForHoursUntilFriendsQuarrel)
{
    CompleteBoot();
    while (ResidentRelationshipSystem::GetCompatibility(ada, rowan) < 72) ++rowan.Record.AppearanceSeed;
    VantrethSaveData record;
    const auto quarrelsIn = [&](int stage) {
        record.QuestStage = stage;
        Add<QuestSystem>(Game.Quests).Configure(Game, record);
        Random::Seed(5);
        int quarrels = 0;
        for (int i = 0; i < 400; ++i)
        {
            Cheer(ada, 90);
            Cheer(rowan, 90);
            PassTime();
            if (bonds.ActiveConflictCount() == 0) continue;
            ++quarrels;
            Load({});
        }
        return quarrels;
    };
    const int repair =
        static_cast<int>(std::ranges::find(Quests(), QuestObjective::RelationshipRepair, &QuestDefinition::Objective) -
                         Quests().begin());
    EXPECT_LT(quarrelsIn(repair - 1), 8);
    EXPECT_GT(quarrelsIn(repair), 10);
}

TEST_F(ResidentRelationshipTest, WhoStrugglesIsHelpedByTheOther)
{
    CompleteBoot();
    Random::Seed(5);
    for (int i = 0; i < 100 && bonds.StoryMomentCount() == 0; ++i)
    {
        Cheer(ada, 100);
        Cheer(rowan, 40);
        PassTime();
    }
    ASSERT_EQ(bonds.Find(ada, rowan)->Favors, 1);
    EXPECT_EQ(bonds.Find(ada, rowan)->LastMoment, "Ada made time to listen to Rowan");
    EXPECT_EQ(rowan.Memories().back().Title, "Supported by Ada");
}
}
