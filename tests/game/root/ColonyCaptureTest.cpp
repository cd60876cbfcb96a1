#include "tests/support/BootedColony.h"
#include "tests/support/OtherValues.h"

#include <gtest/gtest.h>
#include <set>
#include <sstream>

// Whether every field of a saved colony has a system that writes it.
namespace Vantreth
{
namespace
{
// What no system will ever write: the save service does, or nobody.
constexpr const char* Nobodys =
    "Version SaveSchemaMarker SaveSequence IntegrityHash Seed RoofPlans.AssignedBuilderId Buildings.AssignedBuilderId "
    "Buildings.AssignedFarmerId Buildings.AssignedResourceWorkerId Buildings.AssignedWaterWorkerId";

using Names = std::set<std::string>;

void Add(Names& names, const std::string& words)
{
    std::istringstream stream(words);
    for (std::string word; stream >> word;) names.insert(word);
}

// Another colony than the one of other values, but one that can be opened.
VantrethSaveData ColonyToOpen()
{
    VantrethSaveData colony = ColonyOfOtherValues();
    colony.WorldSize = 60;
    colony.UnlockRadius = 9;
    colony.BaseRadius = 7;
    // The board of this very day.
    colony.RequestCycleStartedUnix = 1'700'000'000;
    colony.ColonyRequests.resize(3, colony.ColonyRequests[0]);
    // A stone that grew back stands where no seeded one does.
    colony.DynamicResources = {{32 + 60 * 31, ResourceKind::Stone, 3}};
    colony.DepletedResourceIds.push_back(colony.DynamicResources[0].Id);
    BuildingSaveData& stockpile = *colony.Buildings.at(0);
    stockpile.Kind = BuildingKind::Stockpile;
    stockpile.X = 30;
    stockpile.Z = 26;
    stockpile.FacingQuarterTurns = 3;
    stockpile.Condition = 55;
    // No more than fits.
    for (int BuildingSaveData::*amount :
         {&BuildingSaveData::StoredWood, &BuildingSaveData::StoredStone, &BuildingSaveData::StoredFood,
          &BuildingSaveData::StoredIronOre, &BuildingSaveData::StoredIron, &BuildingSaveData::StoredWater})
        stockpile.*amount = 7;
    // Somebody needs a home.
    BuildingSaveData& shelter = *colony.Buildings.at(1);
    shelter.Kind = BuildingKind::Shelter;
    shelter.X = 26;
    shelter.Z = 30;
    // Raiders come only to a colony of three buildings.
    colony.Buildings.push_back(std::make_shared<BuildingSaveData>(shelter));
    colony.Buildings[2]->BuildingId = "shelter_2";
    colony.Buildings[2]->Z = 34;
    colony.Raiders = {{"raider_1", RaiderFactionKind::AshVeil, 1, 3.5f, 0.2f, 3.5f, 50, true}};
    colony.RoofPlans = {{28 + 60 * 28, 0.5f, "ada"}};
    colony.Wildlife = {{"deer_1", WildlifeKind::Deer, 1, 3.5f, 0.2f, 3.5f, 50}};
    colony.WildlifeCarcasses = {{"game_boar_1", WildlifeKind::Boar, 1, 3.5f, 0.2f, 3.5f, 11, 1'700'000'000 - 60}};
    // Somebody whose values are all possible.
    SettlerSaveData& resident = *colony.Settlers[0];
    resident.Health = 50;
    resident.LastMealQuality = MealQualityKind::Feast;
    resident.Illness = IllnessKind::Fever;
    resident.IllnessSeverity = 40;
    resident.Level = 3;
    resident.Experience = 4;
    resident.HasHuntingBow = false;
    resident.CarriedResourceKind = ResourceKind::Water;
    return colony;
}

template <class Record>
const Record& Held(const Record& record)
{
    return record;
}
template <class Record>
const Record& Held(const std::shared_ptr<Record>& record)
{
    return *record;
}

// A list is made anew at every save. What a record in it still has in common with an empty one, nobody has written.
template <class Element>
void AddUnwritten(Names& names, const std::string& list, const std::vector<Element>& elements)
{
    if (names.contains(list)) return;
    EXPECT_FALSE(elements.empty()) << "The opened colony needs something in " << list << ", or its fields go untested.";
    if (elements.empty()) return;
    using Record = std::remove_cvref_t<decltype(Held(elements[0]))>;
    for (const JsonField& field : Record::JsonFields())
        if (std::ranges::all_of(elements,
                                [&](const Element& e) { return TextOf(field, Held(e)) == TextOf(field, Record()); }))
            names.insert(list + "." + std::string(field.Name));
}

// Written into two records that have no value in common, a colony makes them equal but for what it leaves out.
Names UnwrittenBy(const VantrethGame& game)
{
    VantrethSaveData other = ColonyOfOtherValues();
    VantrethSaveData empty;
    game.Capture(other);
    game.Capture(empty);

    const std::vector<std::string> differences = Differences(other, empty);
    Names names(differences.begin(), differences.end());
    AddUnwritten(names, "OwnedStoreSettlers", empty.OwnedStoreSettlers);
    AddUnwritten(names, "Buildings", empty.Buildings);
    AddUnwritten(names, "Settlers", empty.Settlers);
    AddUnwritten(names, "ResidentRelationships", empty.ResidentRelationships);
    AddUnwritten(names, "DynamicResources", empty.DynamicResources);
    AddUnwritten(names, "Wildlife", empty.Wildlife);
    AddUnwritten(names, "WildlifeCarcasses", empty.WildlifeCarcasses);
    AddUnwritten(names, "RoofPlans", empty.RoofPlans);
    AddUnwritten(names, "Raiders", empty.Raiders);
    AddUnwritten(names, "ColonyRequests", empty.ColonyRequests);
    AddUnwritten(names, "ChronicleEntries", empty.ChronicleEntries);
    return names;
}

struct ColonyCaptureTest : testing::Test, BootedColony
{};

TEST_F(ColonyCaptureTest, EveryFieldIsWritten)
{
    VantrethSaveData colony = ColonyToOpen();
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();
    const Names unwritten = UnwrittenBy(Open());

    Names expected;
    Add(expected, Nobodys);
    for (const std::string& name : unwritten)
        EXPECT_TRUE(expected.contains(name)) << name << " is written by nobody. Has its system's Capture forgotten it?";
    for (const std::string& name : expected)
        EXPECT_TRUE(unwritten.contains(name)) << name << " is written now. Take it out of the list in this file.";
}
}
}
