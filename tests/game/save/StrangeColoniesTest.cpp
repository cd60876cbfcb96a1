#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <cstdlib>
#include <random>

// Files as no build would have written them, each with a valid hash: what stands in the full colony is replaced by
// extremes, left out, doubled and exchanged. Every one opens and is played, or is refused with a reason. To play more
// of them than CI does:
//
//     VANTRETH_STRANGE_COLONIES=500 build/sanitize/game-tests --gtest_filter=StrangeColonies*
namespace Vantreth
{
namespace
{
using Json = nlohmann::ordered_json;

class Forger
{
public:
    Forger(const Json& colony, unsigned seed) : colony(colony), random(seed) {}

    void Change()
    {
        const Place place = Pick();
        Json& value = place.Value();
        switch (Draw(5))
        {
        case 0: return place.LeaveOut();
        case 1: return place.Double();
        case 2: return Exchange(place);
        default: value = Extreme(value);
        }
    }

    // Which values were changed, and the text.
    const std::string& Story() const { return story; }
    std::string Text()
    {
        colony["IntegrityHash"] = "";
        std::string text = colony.dump();
        const std::string empty = "\"IntegrityHash\":\"";
        text.insert(text.find(empty) + empty.size(), Sha256::HexOf(text));
        return text;
    }

private:
    // Without these it would be no save at all.
    static constexpr std::string_view Kept[] = {"IntegrityHash", "SaveSchemaMarker", "Version"};

    struct Place
    {
        Json* Parent;
        std::string Key;
        std::size_t Index;

        Json& Value() const { return Parent->is_array() ? (*Parent)[Index] : (*Parent)[Key]; }
        void LeaveOut() const
        {
            if (Parent->is_array()) Parent->erase(Index);
            else Parent->erase(Key);
        }
        void Double() const
        {
            const Json copy = Value();
            if (Parent->is_array()) Parent->insert(Parent->begin() + static_cast<std::ptrdiff_t>(Index), copy);
            else if (copy.is_array()) Value().insert(Value().end(), copy.begin(), copy.end());
            else if (copy.is_number_integer()) Value() = copy.get<std::int64_t>() * 2;
        }
    };

    int Draw(std::size_t count) { return static_cast<int>(random() % count); }

    // Every field of the colony is as likely as any other, however much it holds.
    Place Pick()
    {
        Place place{&colony, "", 0};
        while (true)
        {
            const int number = Draw(place.Parent->size());
            if (place.Parent->is_array()) place.Index = static_cast<std::size_t>(number);
            else place.Key = std::next(place.Parent->begin(), number).key();
            if (place.Parent == &colony && std::ranges::count(Kept, place.Key) > 0) continue;
            story += place.Parent->is_array() ? "[" + std::to_string(number) + "]" : " " + place.Key;
            Json& value = place.Value();
            if (!value.is_structured() || value.empty() || Draw(6) == 0) return place;
            place.Parent = &value;
        }
    }

    void Exchange(const Place& place)
    {
        for (int attempt = 0; attempt < 20; ++attempt)
        {
            const Place other = Pick();
            if (other.Value().type() != place.Value().type() || other.Value().is_structured()) continue;
            return std::swap(other.Value(), place.Value());
        }
    }

    Json Extreme(const Json& value)
    {
        using Int = std::numeric_limits<int>;
        using Long = std::numeric_limits<std::int64_t>;
        if (value.is_boolean()) return !value.get<bool>();
        if (value.is_string()) return std::vector<Json>{"", " ", "ada", std::string(3000, 'W'), "{0}"}[Draw(5)];
        if (value.is_number_float())
            return std::vector<Json>{0.0, -1.0, 1e-30, 1e30, -1e30, 3.4e38, 1e9, -0.5}[Draw(8)];
        if (value.is_number())
            return std::vector<Json>{0, 1, -1, Int::max(), Int::min(), Long::max(), Long::min(), 1 << 20}[Draw(8)];
        return value.is_array() ? Json::array() : Json();
    }

    Json colony;
    std::mt19937 random;
    std::string story;
};

struct StrangeColoniesTest : testing::Test, BootedColony
{
    // One that opens is looked at, lives through a minute, a day and a start, and is saved as a sound one.
    void LiveIn(VantrethGame& game)
    {
        Play(10);
        for (int page = 0; page < static_cast<int>(HudOverlay::Count); ++page)
        {
            game.Hud->Open(static_cast<HudOverlay>(page));
            Frames(2);
        }
        Play(20);
        Clock.SkipUtc(86'400);
        Play(20);
        EXPECT_TRUE(game.SaveNow()) << Service::LastFailureReason();
        EXPECT_TRUE(Saved());
    }
};
}

TEST_F(StrangeColoniesTest, OpenAndAreSavedOrAreRefusedWithAReason)
{
    const char* const wanted = std::getenv("VANTRETH_STRANGE_COLONIES");
    const unsigned count = wanted ? static_cast<unsigned>(std::atoi(wanted)) : 8;
    VantrethSaveData record = FullColony();
    const Json full = Json::parse(WriteSaveText(record));
    unsigned opened = 0;
    for (unsigned seed = 1; seed <= count && !HasFailure(); ++seed)
    {
        Forger forger(full, seed);
        for (int i = 0; i < 6; ++i) forger.Change();
        SCOPED_TRACE("colony " + std::to_string(seed) + ":" + forger.Story());

        End();
        Enter("strange " + std::to_string(seed));
        const std::string text = forger.Text();
        Files::WriteText(Service::SavePath(), text);
        const SaveReading reading = ReadSaveText(text);
        EXPECT_NE(reading.Record != nullptr, !reading.Failure.empty());
        EXPECT_EQ(reading.Failure.find("hash"), std::string::npos) << reading.Failure;
        if (!reading.Record) continue;
        ++opened;
        LiveIn(Open());
    }
    EXPECT_GT(opened, count / 4) << "hardly any of them was played";
}
}
