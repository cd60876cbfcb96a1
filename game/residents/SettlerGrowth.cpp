#include "game/residents/SettlerGrowth.h"

#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/economy/CraftRecipeId.h"
#include "game/economy/ProductionSystem.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

// What a resident becomes: levels and perks, the trait that it was born with, what it is armed with, and its name.
namespace Vantreth
{
namespace
{
struct Trait
{
    const char* Name;
    const char* Bonus;
    float Wood = 1;
    float Stone = 1;
    float Movement = 1;
    float Bond = 1;
    float Needs = 1;
    float Combat = 1;
};
// By specialty.
constexpr Trait Traits[] = {
    {.Name = "Forester", .Bonus = "+20% wood work", .Wood = 1.2f},
    {.Name = "Stonewise", .Bonus = "+20% stone work", .Stone = 1.2f},
    {.Name = "Trail Runner", .Bonus = "+12% movement", .Movement = 1.12f},
    {.Name = "Kindhearted", .Bonus = "+20% relationship bond", .Bond = 1.2f},
    {.Name = "Hardy", .Bonus = "Needs drain 18% slower", .Needs = 0.82f},
    {.Name = "Survivor", .Bonus = "+8% work and combat", .Wood = 1.08f, .Stone = 1.08f, .Combat = 1.08f},
};
constexpr int Survivor = 5;

const Trait& TraitOf(int specialty) { return RowOf(Traits, specialty, Survivor); }

constexpr Weapon Sword = {"Iron sword", 34, 1.28f, 0.82f};
constexpr Weapon Bow = {"Hunting bow", 22, 4.6f, 0.9f};
constexpr Weapon Fists = {"Unarmed", 24, 1.15f, 1.05f};

struct CraftedEquipment
{
    bool SettlerSaveData::*Held;
    CraftRecipeId Id;
    const char* Name;
    Pattern Missing;
    Pattern Equipped;
    const CraftedEquipment* InsteadOf = nullptr;
};
extern const CraftedEquipment HuntingBow, IronSword;
const CraftedEquipment HuntingBow = {&SettlerSaveData::HasHuntingBow,
                                     CraftRecipeId::HuntingBow,
                                     "hunting bow",
                                     "Craft a hunting bow in the Workshop first.",
                                     "{0} equipped a hunting bow for ranged attacks.",
                                     &IronSword};
const CraftedEquipment IronSword = {&SettlerSaveData::HasIronSword,
                                    CraftRecipeId::IronSword,
                                    "iron sword",
                                    "Forge an iron sword in the Workshop first.",
                                    "{0} equipped an iron sword for powerful close attacks.",
                                    &HuntingBow};
const CraftedEquipment PaddedArmor = {&SettlerSaveData::HasPaddedArmor, CraftRecipeId::PaddedArmor, "padded armor",
                                      "Craft padded armor in the Workshop first.",
                                      "{0} equipped padded armor and now takes 35% less damage."};

bool TryToggle(SettlerAgent& resident, const CraftedEquipment& item, std::string& message)
{
    VantrethGame& game = *SettlerState::Of(resident).Game;
    SettlerSaveData& record = resident.Record;
    ProductionSystem* workshop = game.Production;
    if (resident.IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", resident.DisplayName());
    if (record.*item.Held)
    {
        if (!workshop) return Refuse(message, "The Workshop cannot take it back yet.");
        record.*item.Held = false;
        workshop->GrantCrafted(item.Id, 1);
        message = Fill("{0} returned the {1} to Workshop stock.", resident.DisplayName(), item.Name);
    }
    else
    {
        if (!workshop || !workshop->TrySpendCrafted(item.Id, 1)) return Refuse(message, item.Missing);
        // One weapon at a time: the other one goes back.
        if (const CraftedEquipment* other = item.InsteadOf; other && std::exchange(record.*other->Held, false))
            workshop->GrantCrafted(other->Id, 1);
        record.*item.Held = true;
        message = Fill(item.Equipped, resident.DisplayName());
    }
    SettlerPresentation(resident).RefreshEquipmentVisuals();
    game.RequestSave();
    return true;
}

constexpr int SettlerSaveData::*Ranks[] = {&SettlerSaveData::IndustryRank, &SettlerSaveData::GuardianRank,
                                           &SettlerSaveData::CommunityRank};
}

// ---- Experience

int SettlerAgent::ExperienceToNextLevel() const { return Level() < MostLevels ? ExperienceOfLevel(Level()) : 0; }

void SettlerAgent::AddExperience(int amount)
{
    if (amount <= 0 || Level() >= MostLevels) return;
    const int before = Level();
    Record.Experience = CappedSum(Record.Experience, amount);
    while (Level() < MostLevels && Record.Experience >= ExperienceToNextLevel())
    {
        Record.Experience -= ExperienceToNextLevel();
        ++Record.Level;
        ++Record.SkillPoints;
    }
    if (Level() == MostLevels) Record.Experience = 0;
    state->Game->RequestSave();
    if (Level() == before) return;

    VantrethGame& game = *state->Game;
    AddHappiness(8);
    RecordMemory(Fill("Reached Level {0}", Level()), "Hard work and survival experience became a permanent strength.",
                 8);
    // The blow that brings a level may have won a fight, and that is told first.
    game.Announce(Fill("{0} reached level {1} and earned a permanent skill point.", DisplayName(), Level()));
    if (game.Audio) game.Audio->PlaySocial();
}

// ---- Perks

std::string SettlerAgent::PerkName(SettlerPerkKind perk)
{
    constexpr const char* Names[] = {"Industry", "Guardian", "Community"};
    const int index = static_cast<int>(perk);
    return index >= 0 && index < std::ssize(Names) ? Names[index] : "Perk";
}

int SettlerAgent::PerkRank(SettlerPerkKind perk) const
{
    const int index = static_cast<int>(perk);
    return index >= 0 && index < std::ssize(Ranks) ? Record.*Ranks[index] : 0;
}

bool SettlerAgent::TryUpgradePerk(SettlerPerkKind perk, std::string& message)
{
    if (PerkRank(perk) >= MostRanks) return Refuse(message, "{0} is already at rank 5.", PerkName(perk));
    if (SkillPoints() <= 0) return Refuse(message, "{0} needs a skill point from gaining a level.", DisplayName());

    --Record.SkillPoints;
    ++(Record.*RowOf(Ranks, perk));
    RefreshSocialBondMultiplier(*this);
    state->Game->RequestSave();
    message =
        Fill("{0} upgraded {1} to rank {2}. The bonus is permanent.", DisplayName(), PerkName(perk), PerkRank(perk));
    return true;
}

// ---- The trait

int SettlerAgent::SpecialtyFromSeed(int seed)
{
    // The smallest seed has no positive twin. Its residents have always been survivors.
    return seed == std::numeric_limits<int>::min() ? Survivor : ChosenPlace(seed, std::size(Traits));
}

std::string SettlerAgent::TraitNameFor(int specialty) { return TraitOf(specialty).Name; }
std::string SettlerAgent::TraitBonusFor(int specialty) { return TraitOf(specialty).Bonus; }
const std::string& SettlerAgent::TraitName() const { return state->TraitName; }
const std::string& SettlerAgent::TraitBonus() const { return state->TraitBonus; }

void ConfigureTrait(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    const Trait& trait = TraitOf(SettlerAgent::SpecialtyFromSeed(resident.AppearanceSeed()));
    state.TraitName = trait.Name;
    state.TraitBonus = trait.Bonus;
    state.WoodWorkMultiplier = trait.Wood;
    state.StoneWorkMultiplier = trait.Stone;
    state.MovementMultiplier = trait.Movement;
    state.NeedsDrainMultiplier = trait.Needs;
    state.CombatMultiplier = trait.Combat;
}

void RefreshSocialBondMultiplier(SettlerAgent& resident)
{
    SettlerState::Of(resident).SocialBondMultiplier =
        TraitOf(SettlerAgent::SpecialtyFromSeed(resident.AppearanceSeed())).Bond *
        (1 + 0.1f * static_cast<float>(resident.Record.CommunityRank));
}

float SettlerAgent::SocialBondMultiplier() const { return state->SocialBondMultiplier; }

// ---- Equipment

const Weapon& WeaponOf(const SettlerSaveData& record)
{
    return record.HasIronSword ? Sword : record.HasHuntingBow ? Bow : Fists;
}

std::string SettlerAgent::WeaponName() const { return WeaponOf(Record).Name; }

std::string SettlerAgent::LoadoutSummary() const
{
    return WeaponName() + " • " + (HasPaddedArmor() ? "Padded armor" : "No armor");
}

bool SettlerAgent::TryToggleHuntingBow(std::string& message) { return TryToggle(*this, HuntingBow, message); }
bool SettlerAgent::TryToggleIronSword(std::string& message) { return TryToggle(*this, IronSword, message); }
bool SettlerAgent::TryTogglePaddedArmor(std::string& message) { return TryToggle(*this, PaddedArmor, message); }

// ---- The name

bool SettlerAgent::TryNormalizeResidentName(const std::string& requestedName, std::string& normalized,
                                            std::string& message)
{
    normalized.clear();
    bool hasLetter = false, hasOthers = false;
    for (std::size_t i = 0; i < requestedName.size();)
    {
        char32_t character = ReadCharacter(requestedName, i);
        // What many keyboards on a screen write for an apostrophe.
        if (character == U'’') character = '\'';
        if (character == ' ' || character == '\t' || character == '\r' || character == '\n')
        {
            if (!normalized.empty() && normalized.back() != ' ') normalized += ' ';
            continue;
        }
        AppendCharacter(normalized, character);
        const bool isLetter = IsLetter(character);
        hasLetter |= isLetter;
        hasOthers |= !isLetter && character != '\'' && character != '-';
    }
    normalized = Trim(normalized);

    const auto isMark = [](char character) { return character == '\'' || character == '-'; };
    const int length = LengthOf(normalized);
    if (length < 2 || length > 18) return Refuse(message, "Use a name between 2 and 18 characters.");
    if (hasOthers) return Refuse(message, "Names may use letters, spaces, hyphens, and apostrophes.");
    if (!hasLetter) return Refuse(message, "A resident's name needs at least one letter.");
    if (isMark(normalized.front()) || isMark(normalized.back()))
        return Refuse(message, "A name cannot begin or end with punctuation.");
    message = "Name ready.";
    return true;
}

bool SettlerAgent::TryRename(const std::string& requestedName, std::string& message)
{
    const std::string old = DisplayName();
    std::string name;
    if (!CanChangeName()) return Refuse(message, "{0}'s one permanent name change has already been used.", old);
    if (!TryNormalizeResidentName(requestedName, name, message)) return false;
    if (EqualIgnoringCase(name, old)) return Refuse(message, "Choose a different name before confirming.");
    if (!state->Game->Residents->IsNameFree(name, this, message)) return false;

    const VantrethGame& game = *state->Game;
    Record.DisplayName = name;
    Record.NameChangeUsed = true;
    Object().SetName("Settler_" + name);
    SettlerPresentation(*this).RefreshNameLabel();
    if (game.Family) game.Family->OnResidentRenamed(*this);
    RecordMemory("A Name Chosen",
                 Fill("{0} chose to be known as {1}. The colony will remember both chapters.", old, name), 4);
    if (game.Chronicle)
        game.Chronicle->Record(name + "'s Name",
                               Fill("{0} chose the name {1}. Resident identity remains tied to the same life, "
                                    "relationships, and lineage.",
                                    old, name),
                               ChronicleCategory::Community, true);
    state->Game->RequestSave();
    message = name + " is now this resident's permanent name.";
    return true;
}
}
