/*
 * Checks the JSON reader and writer through one sample record, Ferry, whose fields cover numbers,
 * text, an enum, lists, shared pointers and an optional. The tests write a record and compare the
 * text or read it back, or they read a handmade text and look at what it changed. Reading goes
 * into an object that already has values, so the defaults of Ferry are part of the expectations: a
 * field that the text leaves out or gives in the wrong kind must still hold its default.
 */
#include "engine/data/Json.h"
#include "engine/core/Log.h"

#include <cmath>
#include <cstdint>
#include <gtest/gtest.h>
#include <limits>

namespace Engine
{
namespace
{
// No base type is given, so it is an int underneath. A number in the text must fit that range, yet
// a value without a name, such as 77, still goes both ways.
enum class Weather
{
    Clear,
    Rain
};

struct Passenger
{
    std::string Name;
    int Age = 30;

    JSON_FIELDS(Passenger, Name, Age)
};

// Seats, IsMoored and Sky start away from zero, so a field left alone can be told from one that
// was cleared. Tests rely on these exact values.
struct Ferry
{
    std::string Name = "Ada";
    int Seats = 12;
    std::int64_t Built = 0;
    float Depth = 0.24f;
    bool IsMoored = true;
    Weather Sky = Weather::Rain;
    std::vector<int> Stops;
    std::vector<Passenger> Guests;
    // A shared pointer and an optional can be empty and are then written as null. A plain
    // Passenger in Guests has no such state, which decides what a null element does when read.
    std::vector<std::shared_ptr<Passenger>> Crew;
    std::optional<Passenger> Captain;

    // The order here is the order of the keys in the written text, which the first test compares
    // letter by letter.
    JSON_FIELDS(Ferry, Name, Seats, Built, Depth, IsMoored, Sky, Stops, Guests, Crew, Captain)
};

// Uses EXPECT because ASSERT cannot stand in a function that returns a value. After a failed read
// the caller still gets a ferry and goes on.
Ferry Read(std::string_view text)
{
    Ferry ferry;
    const JsonOutcome outcome = ReadJson(text, ferry);
    EXPECT_TRUE(outcome) << text << ": " << outcome.Error;
    return ferry;
}

std::string WithoutBlanks(const std::string& text)
{
    std::string result;
    // Flips at each quote that has no backslash before it, so blanks within strings stay. Only
    // that one character is looked at, so the input must have no string that ends in an escaped
    // backslash.
    bool isInside = false;
    for (std::size_t i = 0; i < text.size(); ++i)
    {
        if (text[i] == '"' && (i == 0 || text[i - 1] != '\\')) isInside = !isInside;
        if (isInside || (text[i] != ' ' && text[i] != '\n')) result += text[i];
    }
    return result;
}
}

TEST(JsonTest, WritesFieldsInOrderAndReadsThemBack)
{
    Ferry ferry;
    ferry.Name = "Zoë \"the\" \\ swan\n\x01";
    // The largest value needs 63 bits, more than a double holds exactly, so a detour through
    // floating point would show in the text.
    ferry.Built = std::numeric_limits<std::int64_t>::max();
    ferry.Sky = static_cast<Weather>(77);
    ferry.Stops = {3, -1};
    ferry.Guests = {{"Rowan", 31}};
    ferry.Crew = {nullptr, std::make_shared<Passenger>(Passenger{"Mo", 20})};

    const std::string text = WriteJson(ferry);
    // Depth appears as 0.24 and not as 0.2399999946, which is nearer to what the float really
    // holds.
    EXPECT_EQ(text, "{\"Name\":\"Zoë \\\"the\\\" \\\\ swan\\n\\u0001\",\"Seats\":12,\"Built\":9223372036854775807,"
                    "\"Depth\":0.24,\"IsMoored\":true,\"Sky\":77,\"Stops\":[3,-1],\"Guests\":[{\"Name\":\"Rowan\","
                    "\"Age\":31}],\"Crew\":[null,{\"Name\":\"Mo\",\"Age\":20}],\"Captain\":null}");

    // One blank is added for each level: Mo stands in a list within the record, so the brace has
    // two blanks and the fields three.
    const std::string indented = WriteJson(ferry, JsonLayout::Indented);
    EXPECT_TRUE(indented.starts_with("{\n \"Name\":")) << indented;
    EXPECT_NE(indented.find("\n  {\n   \"Name\":\"Mo\",\n   \"Age\":20\n  }\n ],"), std::string::npos) << indented;
    EXPECT_EQ(WithoutBlanks(indented), text);

    EXPECT_EQ(WriteJson(Read(text)), text);
    EXPECT_EQ(WriteJson(Read(indented)), text);
    EXPECT_EQ(Read(text).Crew[0], nullptr);
}

TEST(JsonTest, KeepsWhatTheTextDoesNotGive)
{
    EXPECT_EQ(WriteJson(Read("{}")), WriteJson(Ferry()));

    // Null, wrong kinds, numbers out of range and unknown keys change nothing; of equal keys the last wins.
    const Ferry ferry = Read(R"({"Name":null,"Seats":"40","Built":1.5,"Depth":[1],"IsMoored":0,"Sky":3000000000,
                                 "Stops":{"a":[{}]},"Tide":{"deep":[true,false,null,-0.5e+3]},"Crew":[5,null],
                                 "Guests":[null,{"Age":4}],"Captain":{"Age":1},"Captain":{"Name":"Io"}})");
    EXPECT_EQ(ferry.Name, "Ada");
    EXPECT_EQ(ferry.Seats, 12);
    EXPECT_EQ(ferry.Built, 0);
    EXPECT_EQ(ferry.Depth, 0.24f);
    EXPECT_TRUE(ferry.IsMoored);
    EXPECT_EQ(ferry.Sky, Weather::Rain);
    EXPECT_TRUE(ferry.Stops.empty());
    // Both elements of Crew count, the 5 as well as the null, and each becomes an empty pointer.
    // In Guests the null is dropped, so one guest is left of two elements.
    ASSERT_EQ(ferry.Crew.size(), 2u);
    EXPECT_FALSE(ferry.Crew[0] || ferry.Crew[1]);
    ASSERT_EQ(ferry.Guests.size(), 1u);
    EXPECT_EQ(ferry.Guests[0].Age, 4);
    ASSERT_TRUE(ferry.Captain);
    EXPECT_EQ(ferry.Captain->Name, "Io");
    // The second Captain starts from a new Passenger: the Age of 1 from the first one is gone and
    // the default 30 is back.
    EXPECT_EQ(ferry.Captain->Age, 30);

    // A record in disorder, with escapes in its keys.
    const Ferry mixed = Read(R"({"IsMoored":false,"Se\u0061ts":7,"Name":"B","Seats":8})");
    // The escape stands for the letter a, so both keys name Seats and the later 8 replaces the 7.
    EXPECT_EQ(mixed.Seats, 8);
    EXPECT_EQ(mixed.Name, "B");
    EXPECT_FALSE(mixed.IsMoored);
}

TEST(JsonTest, RefusesBrokenTextAsAWhole)
{
    // The brackets are balanced, so nothing but the depth can be the reason for refusal: 64 lists
    // within one object.
    const std::string deep = "{\"x\":" + std::string(64, '[') + std::string(64, ']') + "}";
    // The type is spelled out because literals and a std::string together allow no deduction. The
    // key x names no field, so its cases show that skipped values are checked too.
    for (const std::string& text : std::initializer_list<std::string>{"",
                                                                      " \n",
                                                                      "{",
                                                                      "{\"Seats\":3",
                                                                      "{\"Seats\":3,}",
                                                                      "{\"Seats\" 3}",
                                                                      "{\"Seats\":3}}",
                                                                      "{} x",
                                                                      "{Seats:3}",
                                                                      "{\"x\":01}",
                                                                      "{\"x\":+1}",
                                                                      "{\"x\":1.}",
                                                                      "{\"x\":.5}",
                                                                      "{\"x\":1e}",
                                                                      "{\"x\":-}",
                                                                      "{\"x\":nul}",
                                                                      "{\"x\":truth}",
                                                                      "{\"x\":[1 2]}",
                                                                      "{\"x\":[1,]}",
                                                                      "{\"x\":\"a\nb\"}",
                                                                      "{\"x\":\"a",
                                                                      "{\"x\":\"\\q\"}",
                                                                      "{\"x\":\"\\u12g4\"}",
                                                                      "{\"x\":\"\\u12",
                                                                      "{\"x\":\"\xC3(\"}",
                                                                      "{\"x\":NaN}",
                                                                      "[1,2",
                                                                      "nul",
                                                                      deep})
    {
        Ferry ferry;
        // Neither the default 12 nor the 3 in some of the texts. A reader that stored fields
        // before it reached the error would leave 3 here.
        ferry.Seats = 99;
        const JsonOutcome outcome = ReadJson(text, ferry);
        EXPECT_FALSE(outcome.IsReadable) << text;
        EXPECT_FALSE(outcome) << text;
        EXPECT_FALSE(outcome.Error.empty()) << text;
        EXPECT_EQ(ferry.Seats, 99) << text;
    }

    // Sound JSON, but no object at the top: the text counts as readable and still yields no
    // record.
    for (const char* text : {"[1,2]", "5", "null", "\"text\"", " true "})
    {
        Ferry ferry;
        const JsonOutcome outcome = ReadJson(text, ferry);
        EXPECT_TRUE(outcome.IsReadable) << text;
        EXPECT_FALSE(outcome.HasRecord) << text;
    }
}

TEST(JsonTest, ReadsNumbersIntoTheirOwnWidth)
{
    const float infinity = std::numeric_limits<float>::infinity();
    // Overflow gives infinity and underflow gives zero, even if the exponent itself is too long
    // for an integer. Zero and minus zero compare equal, hence the separate look at the sign
    // below.
    const struct
    {
        const char* Text;
        float Value;
    } cases[] = {
        {"0.24", 0.24f},
        {"7", 7},
        {"-0", -0.0f},
        {"1e999", infinity},
        {"-1e999", -infinity},
        {"1e99999999999999999999", infinity},
        {"3.5e38", infinity},
        {"1e-999", 0},
        {"1e-99999999999999999999", 0},
        {"0.0000000000000000000000000000000000000000000000001", 0},
        {"0e999", 0},
        {"1e-45", std::numeric_limits<float>::denorm_min()},
        // Halfway between two floats but for the last digits: rounding by way of a double would give the lower one.
        {"1.00000005960464477540", 1.00000011920928955078125f},
    };
    for (const auto& [text, value] : cases)
    {
        const Ferry ferry = Read(std::string("{\"Depth\":") + text + "}");
        EXPECT_EQ(ferry.Depth, value) << text;
        EXPECT_EQ(std::signbit(ferry.Depth), std::signbit(value)) << text;
    }

    // Includes the smallest and the largest float. 16777217 has no float of its own and is already
    // 16777216 here, so what must come back is the stored value, not the literal.
    for (const float value : {0.1f, 1e-45f, 3.4028235e38f, 16777217.0f, 1.0f / 3, -2.5f})
    {
        Ferry ferry;
        ferry.Depth = value;
        EXPECT_EQ(Read(WriteJson(ferry)).Depth, value);
    }
}

TEST(JsonTest, WritesZeroForWhatIsNoNumber)
{
    LogCapture log;
    Ferry ferry;
    ferry.Depth = std::numeric_limits<float>::quiet_NaN();
    // Zero shows that a number was written: a null or a missing key would have left the default
    // 0.24.
    EXPECT_EQ(Read(WriteJson(ferry)).Depth, 0);
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Contains("Depth"));
}

TEST(JsonTest, ReadsEveryEscapeAndMendsBrokenText)
{
    EXPECT_EQ(Read(R"({"Name":"\/\b\f\n\r\t\"\\ \u00e9 \uD83D\uDE00"})").Name, "/\b\f\n\r\t\"\\ é 😀");
    // Half of a surrogate pair becomes one replacement character. In the last case the escape
    // after it is no second half, and its A is kept.
    EXPECT_EQ(Read(R"({"Name":"\uD83D! \uDE00 \uD83D\u0041"})").Name, "\uFFFD! \uFFFD \uFFFDA");

    Ferry ferry;
    // Four bytes are broken and each gets its own replacement: FF, C3 before a blank, and the E2
    // and 82 of a character that was cut short.
    ferry.Name = "a\xFFz\xC3 \xE2\x82";
    EXPECT_EQ(Read(WriteJson(ferry)).Name, "a\uFFFDz\uFFFD \uFFFD\uFFFD");

    // A whole saved colony travels inside a string.
    std::string colony;
    // Each piece brings quotes, a backslash, a real line break and a two-byte letter, so escaping
    // is put to work throughout the long string.
    for (int i = 0; colony.size() < 600'000; ++i) colony += "{\"Name\":\"Zoë\\n\",\n \"Id\":" + std::to_string(i) + "}";
    ferry.Name = colony;
    EXPECT_EQ(Read(WriteJson(ferry)).Name, colony);
}
}
