#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/MealExperience.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerGrowth.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"

#include <algorithm>
#include <iterator>

// What a resident remembers, how it liked its meals, and its tastes, which come with its seed and stay for life.
namespace Vantreth
{
namespace
{
constexpr std::int64_t RepeatSeconds = 5;
// A memory fades evenly until it means nothing any more.
constexpr float FadingSeconds = 1200;
constexpr std::int64_t RecentSeconds = 600;

// The order is part of what a seed means.
constexpr const char* ConversationTopics[] = {"old-world stories",    "craft and invention", "wildlife and trails",
                                              "family and community", "weather and seasons", "future expeditions",
                                              "food and recipes",     "music and humor"};
constexpr const char* ComfortMeals[] = {"root stew",      "smoked venison", "fresh bread",     "roasted rabbit",
                                        "herb dumplings", "berry porridge", "grilled chicken", "mushroom broth"};

int PreferenceIndex(int seed, std::uint32_t salt, std::size_t count)
{
    const std::uint32_t mixed = static_cast<std::uint32_t>(seed) * 1103515245u + salt;
    return static_cast<int>((mixed & 0x7FFFFFFFu) % count);
}

// The first one, then each fifth.
bool IsMemorable(int count) { return count == 1 || count % 5 == 0; }
}

void SettlerAgent::RecordMemory(const std::string& title, const std::string& detail, int mood)
{
    if (IsBlank(title)) return;
    std::vector<ResidentMemorySaveData>& memories = Record.Memories;
    const std::int64_t now = Time::Utc();
    // Those of a clock that was set back since would not fade before that time comes again.
    for (ResidentMemorySaveData& memory : memories) memory.Unix = std::min(memory.Unix, now);
    if (!memories.empty())
    {
        const ResidentMemorySaveData& last = memories.back();
        if (last.Title == title && last.Detail == detail && CappedTimeDifference(now, last.Unix) < RepeatSeconds)
            return;
    }
    ResidentMemorySaveData& memory = memories.emplace_back();
    memory.Unix = now;
    memory.Title = title;
    memory.Detail = detail;
    memory.MoodImpact = std::clamp(mood, -StrongestMood, StrongestMood);
    if (std::ssize(memories) > MostMemories) memories.erase(memories.begin());
    if (state->Game) state->Game->RequestSave();
}

std::string SettlerAgent::LatestMemoryTitle() const
{
    return Record.Memories.empty() ? "A blank page" : Record.Memories.back().Title;
}

std::string SettlerAgent::LatestMemorySummary() const
{
    if (Record.Memories.empty()) return "No personal memories recorded yet.";
    return Record.Memories.back().Title + " - " + Record.Memories.back().Detail;
}

float SettlerAgent::MemoryMoodModifier() const
{
    const std::int64_t now = Time::Utc();
    float mood = 0;
    for (const ResidentMemorySaveData& memory : Record.Memories)
    {
        const auto age = static_cast<float>(std::max<std::int64_t>(0, CappedTimeDifference(now, memory.Unix)));
        mood += static_cast<float>(memory.MoodImpact) * (1 - std::min(1.0f, age / FadingSeconds));
    }
    return std::clamp(mood, -15.0f, 15.0f);
}

std::string SettlerAgent::RecentMemoryMoodReason() const
{
    if (Record.Memories.empty()) return {};
    const ResidentMemorySaveData& memory = Record.Memories.back();
    if (CappedTimeDifference(Time::Utc(), memory.Unix) > RecentSeconds || std::abs(memory.MoodImpact) <= 2) return {};
    return Fill("{0} \"{1}\"", memory.MoodImpact > 0 ? "buoyed by" : "dwelling on", memory.Title);
}

// ---- Meals

void SettlerAgent::RecordMealExperience(const MealExperience& experience)
{
    Record.LastMealName = experience.Name;
    ++Record.MealsEnjoyed;
    Record.LastMealQuality = static_cast<MealQualityKind>(experience.Quality);
    Record.LastMealUnix = Time::Utc();
    AddHappiness(experience.HappinessChange);
    AddComfort(experience.ComfortChange);
    AddSocialNeed(experience.SocialChange);

    if (experience.IsFavorite && IsMemorable(++Record.FavoriteMealsServed))
        RecordMemory(
            "A Taste of Home",
            Fill("{0} was exactly the comfort meal {1} hoped to find at the table.", experience.Name, DisplayName()),
            9);
    if (Record.LastMealQuality == MealQualityKind::FieldRation && IsMemorable(++Record.PoorMealsEaten))
        RecordMemory("Another Thin Meal",
                     "A plain field ration kept hunger away but made the colony's hardship difficult to ignore.", -5);
    if (state->Game) state->Game->RequestSave();
}

std::string SettlerAgent::LastMealSummary() const
{
    if (Record.LastMealUnix <= 0) return "No meal experience recorded";
    MealExperience last;
    last.Quality = static_cast<int>(Record.LastMealQuality);
    return Fill("{0}  -  {1}{2}", Record.LastMealName, last.QualityName(),
                Record.LastMealName == ComfortMeal() ? "  -  favorite" : "");
}

// ---- Tastes

int SettlerAgent::TopicPreferenceIndex() const
{
    return PreferenceIndex(Record.AppearanceSeed, 1777, std::size(ConversationTopics));
}
int SettlerAgent::MealPreferenceIndex() const
{
    return PreferenceIndex(Record.AppearanceSeed, 8191, std::size(ComfortMeals));
}
std::string SettlerAgent::FavoriteTopic() const { return ConversationTopics[TopicPreferenceIndex()]; }
std::string SettlerAgent::ComfortMeal() const { return ComfortMeals[MealPreferenceIndex()]; }

std::string SettlerAgent::PreferenceSummary() const
{
    return Fill("Likes {0}  -  comfort food: {1}", FavoriteTopic(), ComfortMeal());
}

float SettlerAgent::ConversationCompatibility(const SettlerAgent* other) const
{
    if (!other) return 1;
    const int distance = std::abs(TopicPreferenceIndex() - other->TopicPreferenceIndex());
    return distance == 0 ? 1.35f : distance % 2 == 0 ? 1.08f : 0.94f;
}

float SettlerAgent::MealCompatibility(const SettlerAgent* other) const
{
    return other && MealPreferenceIndex() == other->MealPreferenceIndex() ? 1.3f : 1.0f;
}
}
