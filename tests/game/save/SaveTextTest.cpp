#include "engine/text/Format.h"
#include "tests/game/save/SaveFixture.h"

#include <functional>
#include <limits>

namespace Vantreth
{
namespace
{
std::string Replaced(std::string text, const std::string& what, const std::string& with)
{
    const std::size_t at = text.find(what);
    EXPECT_NE(at, std::string::npos) << what;
    return text.replace(at, what.size(), with);
}
}

using SaveTextTest = SaveFixture;

TEST_F(SaveTextTest, ItsHashGuardsEverythingButWhiteSpace)
{
    VantrethSaveData colony = Colony(8);
    colony.ChildName = "Mo \"the\" bold";
    const std::string text = WriteSaveText(colony);
    const std::string& hash = colony.IntegrityHash;
    std::string upper = hash;
    for (char& digit : upper) digit = static_cast<char>(std::toupper(digit));

    const struct
    {
        std::string Text;
        std::string Failure;
    } cases[] = {
        {text, ""},
        {Replaced(text, hash, upper), ""},
        {Replaced(text, "\"Seed\":4711", "\"Seed\"\t:\r\n  4711"), ""},
        {Replaced(text, "the\\\" bold", "the\\\"  bold"), "The save integrity hash did not match."},
        {Replaced(text, "\"Wood\":8", "\"Wood\":9"), "The save integrity hash did not match."},
        {Replaced(text, hash, ""), "The save integrity hash was missing."},
        {Replaced(text, "VANTRETH_COLONY", "OTHER"), "The save schema marker was missing."},
        {TextOfVersion(colony, SaveVersion + 1),
         Fill("Save version {0} is newer than supported version {1}.", SaveVersion + 1, SaveVersion)},
        {Replaced(text, "\"Version\":", "\"Version\":1"), "The save integrity hash did not match."},
        {"", "The snapshot was empty."},
        {" \n", "The snapshot was empty."},
        {"[]", "The snapshot contained no colony data."},
        {"{}", "The save schema marker was missing."},
    };
    for (const auto& [changed, failure] : cases)
    {
        const SaveReading reading = ReadSaveText(changed);
        EXPECT_EQ(reading.Failure, failure);
        EXPECT_EQ(reading.Record != nullptr, failure.empty()) << failure;
    }
    EXPECT_TRUE(
        ReadSaveText(text.substr(0, text.size() / 2)).Failure.starts_with("The snapshot JSON was unreadable: "));

    // Whatever else a newer build has changed, its colony is known to be whole.
    const std::string unhashed = R"({"Moon":{"Name":"a  \"b\" ","Phase":1.50},"Wood":{"Oak":[1e999]},"Version":200,)"
                                 R"("SaveSchemaMarker":"VANTRETH_COLONY","IntegrityHash":"","Last":null})";
    const std::string newer = Replaced(unhashed, "\"\"", '"' + Sha256::HexOf(unhashed) + '"');
    EXPECT_TRUE(ReadSaveText(Replaced(newer, ":{\"Oak\"", " :\n  { \"Oak\"")).IsFromNewerBuild);
    EXPECT_FALSE(ReadSaveText(Replaced(newer, "1.50", "1.5")).IsFromNewerBuild);
}

TEST_F(SaveTextTest, OneFieldMoreMakesNoNewerBuild)
{
    const auto textOf = [](int version) {
        VantrethSaveData colony = Colony(8);
        colony.Version = version;
        const std::string text = Replaced(WriteJson(colony), "\"FarmCrop\"", "\"SuppliesBought\":true,\"FarmCrop\"");
        return Replaced(text, "Hash\":\"", "Hash\":\"" + Sha256::HexOf(text));
    };
    const std::string text = textOf(186);
    for (const std::string& whole : {text, Replaced(text, "Bought\":", "Bought\" : ")})
    {
        const SaveReading reading = ReadSaveText(whole);
        ASSERT_TRUE(reading.Record) << reading.Failure;
        EXPECT_EQ(reading.Record->Version, 185);
        EXPECT_EQ(reading.Record->Wood, 8);
    }
    EXPECT_EQ(ReadSaveText(Replaced(text, "\"Wood\":8", "\"Wood\":9")).Failure,
              "The save integrity hash did not match.");
    EXPECT_TRUE(ReadSaveText(textOf(187)).IsFromNewerBuild);
}

TEST_F(SaveTextTest, RefusesWhatNoColonyCanHold)
{
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    const struct
    {
        std::function<void(VantrethSaveData&)> Spoil;
        std::string Failure;
    } cases[] = {
        {[](auto&) {}, ""},
        {[](auto& colony) { colony.Version = -1; }, "The save version was invalid."},
        {[](auto& colony) { colony.Seed = 0; }, "The colony seed was missing."},
        {[](auto& colony) { colony.WorldSize = 7; }, "The saved world dimensions were outside safe limits."},
        {[](auto& colony) { colony.WorldSize = 130; }, "The saved world dimensions were outside safe limits."},
        {[](auto& colony) { colony.UnlockRadius = 0; }, "The unlocked frontier radius was outside safe limits."},
        {[](auto& colony) { colony.CameraYaw = Infinity; }, "The save contained an invalid world or camera value."},
        {[](auto& colony) { colony.Gold = -1; }, "The save contained a negative resource total."},
        {[](auto& colony) { colony.Wildlife.resize(100'001); },
         "The save contained more world objects than the safe limit."},
        // Whoever welcomes everybody for months has as many.
        {[](auto& colony) {
             for (int i = 0; i < 2'000; ++i)
             {
                 colony.Settlers.push_back(std::make_shared<SettlerSaveData>());
                 colony.Settlers.back()->Id = std::to_string(i);
             }
         },
         ""},
        {[](auto& colony) { colony.Settlers.push_back(nullptr); }, "A resident record was incomplete or invalid."},
        {[](auto& colony) { colony.Settlers[0]->Id = " "; }, "A resident record was incomplete or invalid."},
        {[](auto& colony) { colony.Settlers[0]->Health = Infinity; }, "A resident record was incomplete or invalid."},
        // The first resident is looked at as a whole before the second one.
        {[](auto& colony) {
             colony.Settlers.push_back(std::make_shared<SettlerSaveData>(*colony.Settlers[0]));
             colony.Settlers[1]->X = Infinity;
         },
         "The save contained duplicate resident identities."},
        {[](auto& colony) { colony.Buildings = {nullptr}; }, "A building record was incomplete or invalid."},
        {[](auto& colony) {
             colony.Buildings = {std::make_shared<BuildingSaveData>()};
             colony.Buildings[0]->Condition = Infinity;
         },
         "A building record was incomplete or invalid."},
    };
    for (const auto& [spoil, failure] : cases)
    {
        VantrethSaveData colony = Colony(8);
        spoil(colony);
        EXPECT_EQ(FindImplausible(colony), failure);
    }
}

TEST_F(SaveTextTest, MovesColoniesOfSmallerWorldsToTheSamePlace)
{
    VantrethSaveData colony = Colony(8);
    colony.WorldSize = 99;
    colony.HasBaseCenter = true;
    colony.BaseX = colony.BaseZ = 21;
    colony.GatherX = 5;
    for (const int x : {0, 50, std::numeric_limits<int>::max()})
    {
        colony.Buildings.push_back(std::make_shared<BuildingSaveData>());
        colony.Buildings.back()->X = x;
        colony.Buildings.back()->Z = 41;
    }
    colony.DepletedResourceIds = {0, 1763, 1764, -1, 0};
    colony.DynamicResources = {{1763, ResourceKind::Stone, 4}, {9999, ResourceKind::Wood, 1}};
    colony.RoofZoneIds = {1};
    colony.RoofPlans = {{42, 0.5f, ""}};

    const SaveReading reading = ReadSaveText(TextOfVersion(colony, 184));
    ASSERT_TRUE(reading.Record) << reading.Failure;
    const VantrethSaveData& moved = *reading.Record;
    EXPECT_EQ(moved.Version, 184);
    EXPECT_EQ(moved.WorldSize, 60);
    EXPECT_EQ(moved.BaseX, 30);
    EXPECT_EQ(moved.BaseZ, 30);
    EXPECT_EQ(moved.GatherX, 5);
    ASSERT_EQ(moved.Buildings.size(), 2u);
    EXPECT_EQ(moved.Buildings[0]->X, 9);
    EXPECT_EQ(moved.Buildings[0]->Z, 50);
    EXPECT_EQ(moved.Buildings[1]->X, 59);
    EXPECT_EQ(moved.DepletedResourceIds, (std::vector<int>{3050, 549}));
    ASSERT_EQ(moved.DynamicResources.size(), 1u);
    EXPECT_EQ(moved.DynamicResources[0].Id, 3050);
    EXPECT_EQ(moved.DynamicResources[0].Remaining, 4);
    EXPECT_EQ(moved.RoofZoneIds, std::vector<int>{550});
    EXPECT_EQ(moved.RoofPlans[0].Id, 609);

    // Larger worlds lose their rim.
    colony.WorldSize = 128;
    colony.DepletedResourceIds = {0, 34 + 128 * 34, 93 + 128 * 93, 94 + 128 * 93};
    colony.Buildings.resize(1);
    const SaveReading larger = ReadSaveText(TextOfVersion(colony, 185));
    ASSERT_TRUE(larger.Record) << larger.Failure;
    EXPECT_EQ(larger.Record->DepletedResourceIds, (std::vector<int>{0, 59 + 60 * 59}));
    EXPECT_TRUE(larger.Record->Buildings.empty());

    colony.WorldSize = 61;
    EXPECT_EQ(ReadSaveText(TextOfVersion(colony, 185)).Failure, "World size 61 cannot be safely migrated to 60.");
}

TEST_F(SaveTextTest, AcceptsTheFirstFormatsWithoutMarkerAndHash)
{
    const SaveReading reading = ReadSaveText(R"({"Version":181,"Seed":5,"Wood":3,"Buildings":null})");
    ASSERT_TRUE(reading.Record) << reading.Failure;
    EXPECT_EQ(reading.Record->Wood, 3);
    EXPECT_EQ(reading.Record->UnlockRadius, 7);
    EXPECT_EQ(ReadSaveText(R"({"Version":182,"Seed":5})").Failure, "The save schema marker was missing.");
}
}
