#include "game/society/ColonyChronicleSystem.h"

#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct ColonyChronicleTest : testing::Test, SmallColony
{
    ColonyChronicleSystem& journal = Add<ColonyChronicleSystem>(Game.Chronicle);

    std::vector<std::string> Titles() const
    {
        std::vector<std::string> titles;
        for (const ChronicleEntrySaveData& entry : journal.Entries()) titles.push_back(entry.Title);
        return titles;
    }
    void Tell(const std::string& title, const std::string& detail = "")
    {
        journal.Record(title, detail, ChronicleCategory::Frontier, true);
    }
};
using List = std::vector<std::string>;
}

TEST_F(ColonyChronicleTest, KeepsTheNewestFortyAndRepeatsNothing)
{
    VantrethSaveData saved;
    for (int i = 0; i < 60; ++i) saved.ChronicleEntries.push_back({i - 50, i == 58 ? " " : std::to_string(i), "", {}});
    journal.Configure(Game, saved);
    EXPECT_EQ(journal.Entries().size(), 39u);
    EXPECT_EQ(journal.Entries().front().Title, "20");
    EXPECT_EQ(journal.Entries().front().Unix, 0);
    EXPECT_FALSE(WantsSave());

    Tell("\t ");
    EXPECT_FALSE(WantsSave());
    Tell("Raid");
    Tell("Raid");
    Tell("Raid", "Again.");
    EXPECT_TRUE(WantsSave());
    Clock.Advance(5);
    Tell("Raid", "Again.");
    EXPECT_EQ(journal.Entries().size(), 40u);
    EXPECT_EQ(journal.Entries().front().Title, "22");
    EXPECT_EQ(journal.Entries()[36].Title, "59");
}

TEST_F(ColonyChronicleTest, AColonyOlderThanItsJournalIsToldFromWhatStands)
{
    VantrethSaveData saved;
    journal.Configure(Game, saved);
    EXPECT_EQ(Titles(), (List{"First Light"}));

    for (const char* name : {"Ada", "Rowan", "Mira"}) AddResident(name, {});
    AddBuilding(BuildingKind::Shelter, {2, 0, 2});
    saved.Version = 22;
    journal.Configure(Game, saved);
    EXPECT_EQ(Titles(), (List{"First Light", "The Settlement Took Shape", "A Growing Community"}));
    EXPECT_EQ(journal.Entries().back().Detail, "3 residents now call the colony home.");

    saved.ChronicleEntries = {{5, "Old", "", ChronicleCategory::Building}};
    journal.Configure(Game, saved);
    EXPECT_EQ(Titles(), (List{"Old"}));
}

TEST_F(ColonyChronicleTest, Labels)
{
    EXPECT_EQ(ColonyChronicleSystem::DateLabel(-5), "FOUNDING DAY");
    EXPECT_EQ(ColonyChronicleSystem::DateLabel(1'700'000'000).substr(0, 4), "NOV ");
    EXPECT_EQ(ColonyChronicleSystem::CategoryName(ChronicleCategory::Discovery), "DISCOVERY");
    EXPECT_EQ(ColonyChronicleSystem::CategoryName(static_cast<ChronicleCategory>(7)), "MEMORY");
}
}
