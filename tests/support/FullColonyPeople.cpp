/*
 * Fills in the child, the residents, their memories and their relationships from numbers that
 * follow from the seed. RaiseFamily comes first, because IsTaken compares new names with the
 * child's. SettleResidents then needs the buildings of the town, for it hands out shelters and
 * places to stand, and GiveMemories and Acquaint read the residents it has joined. The index in
 * Record.Settlers carries meaning throughout: 0 and 1 are the founders, 2 to 23 the named ones, 24
 * to 29 the specialists, then the daily recruits, and index ^ 1 is the housemate.
 */
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/store/SettlerRoster.h"
#include "game/residents/Newcomers.h"
#include "game/society/family/FamilySystem.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>

// Two founders with their child, those who came to the gate, and specialists of the store. Everybody has a bed, a duty
// and a history with everybody else.
namespace Vantreth
{
namespace
{
constexpr const char* ChildNames[] = {"Lyra", "Finn", "Mira", "Cael", "Elowen", "Theo", "Jun", "Sora"};
// ResidentNames takes up these names except Mira and Jun, and the child can have just one of those
// two. NextVisitor relies on such a free name: its search ends at nothing else.
constexpr const char* VisitorNames[] = {"Mira", "Jonas",  "Nia",   "Tomas", "Sable", "Elias", "Jun",   "Lena", "Orin",
                                        "Zara", "Callum", "Maeve", "Rafi",  "Iris",  "Noah",  "Anika", "Dara", "Kian"};
// As the player has named them.
constexpr const char* ResidentNames[] = {"Maeve", "Jonas", "Iris",    "Callum", "Nia",  "Elias", "Sable", "Noah",
                                         "Lena",  "Rafi",  "Anika",   "Tomas",  "Zara", "Orin",  "Dara",  "Kian",
                                         "Marit", "Bram",  "Sunniva", "Otto",   "Yara", "Emrys"};
constexpr const char* Topics[] = {"old-world stories",    "craft and invention", "wildlife and trails",
                                  "family and community", "weather and seasons", "future expeditions",
                                  "food and recipes",     "music and humor"};
constexpr const char* Meals[] = {"root stew",      "smoked venison", "fresh bread",     "roasted rabbit",
                                 "herb dumplings", "berry porridge", "grilled chicken", "mushroom broth"};

struct Specialist
{
    const char* Name;
    const char* Title;
    StoreSettlerRarity Rarity;
    StoreSettlerBonusKind Bonus;
    int Percent;
    int Gold;
};
// In the order of hiring, the earliest first. LongResidents counts these rows, so a new one moves
// the index at which the daily recruits begin.
constexpr Specialist Specialists[] = {
    {"Hana Reed", "Field Medic", StoreSettlerRarity::Common, StoreSettlerBonusKind::Recovery, 8, 118},
    {"Wren Oakley", "Canopy Forester", StoreSettlerRarity::Uncommon, StoreSettlerBonusKind::Woodwork, 12, 240},
    {"Soren Flint", "Quarrymaster", StoreSettlerRarity::Rare, StoreSettlerBonusKind::Mining, 17, 520},
    {"Kai Thorne", "Workshop Engineer", StoreSettlerRarity::Epic, StoreSettlerBonusKind::Workshop, 24, 1010},
    {"Tala Pike", "Trail Guardian", StoreSettlerRarity::Legendary, StoreSettlerBonusKind::FrontierDefense, 31, 1850},
    {"Uma Stone", "Stone Reader", StoreSettlerRarity::Mythic, StoreSettlerBonusKind::Mining, 41, 3400},
};

// Whoever came later has the routine of a newcomer, and knows only the one it lives with.
constexpr std::size_t LongResidents = 2 + std::size(ResidentNames) + std::size(Specialists);

// By the resident, another one, a topic and the level.
struct Memory
{
    Pattern Title;
    Pattern Detail;
    // Below zero for the thin meal and the disagreement, above zero for the others.
    int Mood;
};
constexpr Memory Memories[] = {
    {"A Routine of My Own", "The colony shaped work and rest around individual needs.", 5},
    {"Reached Level {3}", "Hard work and survival experience became a permanent strength.", 8},
    {"An Easy Talk with {1}", "A spontaneous conversation about {2} brought them closer.", 3},
    {"Another Thin Meal", "A plain field ration kept hunger away but made the colony's hardship difficult to ignore.",
     -5},
    {"Defended {1}", "{0} brought down a boar after it struck {1}.", 9},
    {"Supported Rest", "The colony made time for recovery from fever.", 4},
    {"A Disagreement with {1}", "They left a difficult conversation about {2} unresolved.", -7},
    {"Protected by {1}", "{1} brought down a tiger after it struck.", 12},
};
// Fewer than the eight Memories, so nobody is told the same one twice.
constexpr int MemoriesKept = 6;

// Indices into Record.Settlers, the smaller one first as the loops of Acquaint form them; {12, 5}
// would never match. They stay below LongResidents, since later residents know nobody but their
// housemate.
constexpr std::pair<std::size_t, std::size_t> Quarrels[] = {{5, 12}, {9, 26}, {14, 19}};

// Dealt out in turn by Live. The first one counts as not customized, so its place matters.
const std::vector<int> Routines[] = {
    {3, 3, 1, 1, 1, 1, 2, 3}, {3, 1, 1, 1, 1, 2, 2, 3}, {2, 3, 3, 2, 1, 1, 1, 1}, {0, 0, 0, 0, 0, 0, 0, 0}};
const std::vector<int> UsualPriorities = {3, 3, 2, 2, 2, 1, 2, 2, 2};

// Depends on the appearance alone, so a resident has the same topic in memories and in
// relationships. Unsigned numbers let the product wrap around. Appearance 3 gives 3310547512,
// without the top bit 1163063864, and the remainder by 8 is 0: the first topic.
const char* FavoriteTopic(const SettlerSaveData& resident)
{
    const std::uint32_t mixed = static_cast<std::uint32_t>(resident.AppearanceSeed) * 1103515245u + 1777u;
    return Topics[(mixed & 0x7FFFFFFFu) % std::size(Topics)];
}

// Sums and products are formed unsigned, where overflow wraps, and then read as signed: 4294967295
// becomes -1.
int Wrapped(std::uint32_t number) { return static_cast<int>(number); }
}

// ---- Residents

void FullColonyMaker::RaiseFamily()
{
    // Made non-negative because its remainder is an index. Seed 1 gives 31 + 7919 = 7950, and 7950
    // % 8 = 6 names the child Jun.
    const std::int64_t familySeed = Absolute(Wrapped(static_cast<std::uint32_t>(Record.Seed) * 31u + 7919u));
    Record.FounderBond = 96;
    Record.FamilyStage = FamilyLifeStage::Child;
    Record.FamilyStageStartedUnix = Utc - 30'000;
    // The stage must be set before this, since its duration determines the end.
    Record.FamilyNextStageUnix = Record.FamilyStageStartedUnix + FamilySystem::DurationFor(Record.FamilyStage);
    Record.ChildName = ChildNames[familySeed % std::size(ChildNames)];
    Record.ChildNameConfirmed = true;
    Record.ChildAppearanceSeed = Wrapped(static_cast<std::uint32_t>(familySeed) + 4409u);
    Record.ChildNutrition = 81.5f;
    Record.ChildComfort = 77.25f;
    Record.ChildLearning = 43;
    Record.ChildFamilyBond = 90.5f;
    Record.ChildLastNeedsUnix = Utc;
    Record.ChildNextCareUnix = Utc + 45;
    Record.ChildFeedActions = 19;
    Record.ChildComfortActions = 11;
    Record.ChildPlayActions = 9;
    Record.ChildTeachActions = 14;
    // The sum of the four kinds of care above: 19 + 11 + 9 + 14.
    Record.ChildCareActionsLifetime = 53;
    Record.ChildDevelopmentAssessments = 2;
    // A total over the two assessments, 83.5 on average.
    Record.ChildDevelopmentTotal = 2 * 83.5f;
}

// Sees only those already in Record, so whoever gets a name must join before the next name is
// chosen.
bool FullColonyMaker::IsTaken(const std::string& name) const
{
    return name == Record.ChildName ||
           std::ranges::any_of(Record.Settlers, [&](const auto& other) { return other->DisplayName == name; });
}

SettlerSaveData FullColonyMaker::NextVisitor()
{
    // Counts up first, so the first visitor is number 1. The number is spent even if the caller
    // lets the visitor go.
    const int sequence = ++Record.VisitorSequence;
    const int appearance =
        Wrapped(static_cast<std::uint32_t>(Record.Seed) * 37u + static_cast<std::uint32_t>(sequence) * 7919u);
    // Seed 1 and visitor 1 give appearance 37 + 7919 = 7956, then 7969 % 18 = 13, which is Iris.
    // If she is taken, the search goes on to Noah and starts over after the last name.
    std::size_t drawn = static_cast<std::size_t>(
        Absolute(Wrapped(static_cast<std::uint32_t>(appearance + 13ll * sequence))) % std::ssize(VisitorNames));
    while (IsTaken(VisitorNames[drawn])) drawn = (drawn + 1) % std::size(VisitorNames);
    return Newcomers::Visitor(sequence, VisitorNames[drawn], appearance, 60);
}

void FullColonyMaker::SettleResidents()
{
    SeededRandom random = Numbers(3);
    // Stores a copy, so a resident must be complete in these fields before joining.
    const auto join = [this](const SettlerSaveData& resident) {
        Record.Settlers.push_back(std::make_shared<SettlerSaveData>(resident));
    };
    SettlerSaveData ada, rowan;
    ada.Id = "ada";
    ada.DisplayName = "Ada";
    // Odd for Ada and even for Rowan, whatever the seed: seed 1 gives 102 | 1 = 103 and 203 & ~1 =
    // 202.
    ada.AppearanceSeed = (Record.Seed + 101) | 1;
    rowan.Id = "rowan";
    rowan.DisplayName = "Rowan";
    rowan.AppearanceSeed = (Record.Seed + 202) & ~1;
    join(ada);
    join(rowan);
    for (const char* name : ResidentNames)
    {
        // Some went on.
        if (Record.Settlers.size() % 4 == 3) NextVisitor();
        // One visitor is passed over at 3, 7, 11, 15, 19 and 23 residents, so these 22 use up 28
        // visitor numbers.
        SettlerSaveData resident = NextVisitor();
        // Replaces the name drawn for the visitor; the appearance stays.
        resident.DisplayName = name;
        join(resident);
    }
    // The specialists must come before the daily recruits, or LongResidents would cut off the
    // wrong ones.
    HireSpecialists(random);
    RecruitEveryDay();

    // Draw takes each tile out, so no two residents stand on the same one. There must be at least
    // as many open tiles inside the wall as residents.
    std::vector<GridPosition> streets = OpenTiles(0, WallRadius - 1);
    const std::vector<BuildingSaveData*> shelters = BuildingsOf(BuildingKind::Shelter);
    std::size_t number = 0;
    for (const auto& resident : Record.Settlers)
    {
        if (number < LongResidents) Live(*resident, static_cast<int>(number), random);
        const Vector3 place = StandingPosition(Draw(streets, random));
        resident->X = place.x;
        resident->Y = place.y;
        resident->Z = place.z;
        // Two to a shelter: residents 6 and 7 get shelters[3], slots 0 and 1, and are each other's
        // partner. This needs an even number of residents and a shelter for each two, as neither
        // index is checked.
        resident->HomeBuildingId = shelters[number / 2]->BuildingId;
        resident->HomeSlotIndex = static_cast<int>(number % 2);
        resident->SocialPartnerId = Record.Settlers[number ^ 1]->Id;
        ++number;
    }
}

void FullColonyMaker::HireSpecialists(SeededRandom& random)
{
    int weeks = static_cast<int>(std::size(Specialists));
    for (const Specialist& specialist : Specialists)
    {
        OwnedStoreSettlerSaveData owned;
        // Counts down after use: the first was hired six weeks ago and the last one week ago. The
        // offer id below sees the lowered number, so its middle part runs 2, 1, 0, 2, 1, 0.
        owned.AcquiredUnix = Utc - weeks-- * 7 * 86'400;
        owned.AppearanceSeed = random.Next(100'000, 900'000'000);
        owned.OfferId = Fill("settler_{0}_{1}_{2:x8}", owned.AcquiredUnix / 86'400, weeks % 3, owned.AppearanceSeed);
        owned.ResidentId = "premium_" + owned.OfferId;
        owned.DisplayName = specialist.Name;
        owned.Title = specialist.Title;
        owned.Rarity = specialist.Rarity;
        owned.BonusKind = specialist.Bonus;
        owned.BonusPercent = specialist.Percent;
        owned.GoldValue = specialist.Gold;
        Employ(owned);
    }
}

void FullColonyMaker::RecruitEveryDay()
{
    // Ends with yesterday. On day 20000 with three days of growth it covers 19997, 19998 and
    // 19999; with none, nobody is recruited.
    for (std::int64_t day = Utc / 86'400 - DaysOfGrowth; day < Utc / 86'400; ++day)
        for (const RotatingSettlerOffer& offer : SettlerRoster::ForDay(Record.Seed, day))
        {
            // An offer may carry a name somebody already has. Each recruit joins before the next
            // offer is looked at, so two offers cannot end up with the same name either.
            std::string name = offer.DisplayName;
            while (IsTaken(name)) name = SettlerRoster::NextName(name);
            // Given in the order of the fields; the last is midnight UTC of the day of the offer.
            Employ({offer.OfferId, "premium_" + offer.OfferId, name, offer.Title, offer.AppearanceSeed, offer.Rarity,
                    offer.BonusKind, offer.BonusPercent, offer.GoldValue, day * 86'400});
        }
}

void FullColonyMaker::Employ(const OwnedStoreSettlerSaveData& specialist)
{
    // Both lists get an entry with the same ResidentId, which ties the purchase to the person.
    Record.OwnedStoreSettlers.push_back(specialist);
    Record.Settlers.push_back(std::make_shared<SettlerSaveData>(
        Newcomers::Specialist(specialist.ResidentId, specialist.DisplayName, specialist.AppearanceSeed)));
}

void FullColonyMaker::Live(SettlerSaveData& resident, int number, SeededRandom& random) const
{
    // The draws follow one another from the same sequence that places the residents, so adding,
    // removing or reordering one changes the numbers after it.
    resident.Trust = random.Range(60, 100);
    resident.Health = number % 6 == 5 ? random.Range(38, 70) : 100;
    resident.Happiness = random.Range(52, 96);
    resident.Hunger = random.Range(45, 98);
    resident.Energy = random.Range(40, 97);
    resident.Thirst = random.Range(45, 98);
    resident.Warmth = random.Range(55, 96);
    resident.Comfort = random.Range(50, 92);
    resident.SocialNeed = random.Range(50, 95);
    resident.Safety = random.Range(40, 85);

    resident.MealsEnjoyed = random.Next(80, 600);
    // Parts of the meals eaten, rounded down so that they never exceed them: 350 meals give 50
    // favorites and 38 poor ones.
    resident.FavoriteMealsServed = resident.MealsEnjoyed / 7;
    resident.PoorMealsEaten = resident.MealsEnjoyed / 9;
    resident.LastMealQuality = MealQualityKind::Prepared;
    resident.LastMealName = Meals[random.Next(static_cast<int>(std::size(Meals)))];
    resident.LastMealUnix = Utc - random.Next(20, 600);
    // Residents 11 and 23. Both also meet the condition for lowered health above, as 11 % 6 and 23
    // % 6 are 5.
    if (number % 12 == 11)
    {
        resident.Illness = IllnessKind::Fever;
        resident.IllnessSeverity = random.Range(12, 48);
        resident.IllnessStartedUnix = Utc - random.Next(60, 900);
    }

    resident.WorkFocus = SettlerWorkFocus(number % 7);
    resident.ScheduleBlocks = Routines[number % std::size(Routines)];
    resident.JobPriorities = UsualPriorities;
    resident.RoutineCustomized = number % std::size(Routines) != 0;

    // Every level gives a point to spend.
    resident.Level = random.Next(3, 20);
    // The limit rises with the level: at level 10 it is 170, so at most 169.
    resident.Experience = random.Next(15 * resident.Level + 20);
    const int points = resident.Level - 1;
    resident.IndustryRank = std::min(points / 3, 5);
    resident.GuardianRank = std::min(points / 4, 5);
    resident.CommunityRank = std::min(points / 5, 5);
    // What the ranks leave over. Level 17 has 16 points: 5, 4 and 3 are spent and 4 remain. A
    // third, a quarter and a fifth make less than the whole, so this cannot fall below zero.
    resident.SkillPoints = points - resident.IndustryRank - resident.GuardianRank - resident.CommunityRank;
    resident.HasHuntingBow = number % 3 == 0;
    resident.HasIronSword = number % 3 == 1;
    resident.HasPaddedArmor = number % 2 == 0;

    resident.CarriedGameName = "wild game";
    if (resident.WorkFocus == SettlerWorkFocus::Wood || resident.WorkFocus == SettlerWorkFocus::Stone)
    {
        const bool isWood = resident.WorkFocus == SettlerWorkFocus::Wood;
        resident.CarriedResourceKind = isWood ? ResourceKind::Wood : ResourceKind::Stone;
        // Needs the rank set above. From 0 to rank + 4, so a gatherer may also have empty hands.
        resident.CarriedResourceAmount = random.Next(resident.IndustryRank + 5);
    }
}

// ---- What they have been through

void FullColonyMaker::GiveMemories()
{
    SeededRandom random = Numbers(4);
    int number = 0;
    for (const auto& resident : Record.Settlers)
    {
        const SettlerSaveData& other = *Record.Settlers[number ^ 1];
        // Six steps of at most 40,000 seconds make 240,000, less than these 259,200, so the
        // memories run forward in time and end before Utc.
        std::int64_t when = Utc - 3 * 86'400;
        for (int i = 0; i < MemoriesKept; ++i)
        {
            // Starts one further for each resident: the first gets 0 to 5, the sixth 5, 6, 7, 0, 1
            // and 2.
            const Memory& memory = Memories[(number + i) % std::size(Memories)];
            const auto tell = [&](Pattern text) {
                return Fill(text, resident->DisplayName, other.DisplayName, FavoriteTopic(*resident), resident->Level);
            };
            when += random.Next(600, 40'000);
            resident->Memories.push_back({when, tell(memory.Title), tell(memory.Detail), memory.Mood});
        }
        ++number;
    }
}

void FullColonyMaker::Acquaint()
{
    SeededRandom random = Numbers(5);
    for (std::size_t i = 0; i < Record.Settlers.size(); ++i)
        for (std::size_t j = i + 1; j < Record.Settlers.size(); ++j)
        {
            // The first 30 all know each other, which makes 435 pairs. Of a later resident only
            // the pair with the housemate stays: 30 with 31, but not 4 with 31.
            if (j >= LongResidents && j != (i ^ 1)) continue;
            const SettlerSaveData* first = Record.Settlers[i].get();
            const SettlerSaveData* second = Record.Settlers[j].get();
            // The smaller id goes first, so a pair has one form whatever the order of joining. The
            // indices i and j are not swapped and still decide on bond and quarrel.
            if (second->Id < first->Id) std::swap(first, second);
            ResidentRelationshipSaveData pair;
            pair.FirstSettlerId = first->Id;
            pair.SecondSettlerId = second->Id;
            // The founders are partners, and who shares a house are friends.
            pair.Bond = i == j - 1 && i % 2 == 0 ? random.Range(82, 100) : random.Range(4, 92);
            pair.Tension = random.Range(0, 34);
            pair.Conversations = random.Next(3, 80);
            pair.SharedMeals = random.Next(30);
            pair.Favors = random.Next(12);
            // As many apologies as disagreements, so nothing is left open between them.
            pair.Disagreements = pair.Apologies = random.Next(4);
            pair.Rescues = random.Next(3);
            pair.Celebrations = random.Next(6);
            pair.LastMoment = std::string("Talked about ") + FavoriteTopic(*first);
            pair.LastImpact = random.Next(1, 5);
            pair.LastInteractionUnix = Utc - random.Next(30, 7 * 86'400);
            if (std::ranges::count(Quarrels, std::pair(i, j)))
            {
                // One more than the apologies, to match the conflict that is still unresolved.
                ++pair.Disagreements;
                pair.Tension += 20;
                pair.UnresolvedConflict = true;
                pair.ConflictStartedUnix = pair.LastInteractionUnix;
                pair.LastMoment = "Disagreed about how the colony should spend its time";
                pair.LastImpact = -3;
            }
            Record.ResidentRelationships.push_back(pair);
        }
}
}
