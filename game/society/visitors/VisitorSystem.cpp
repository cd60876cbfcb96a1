#include "game/society/visitors/VisitorSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ResourceInventory.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr const char* Names[] = {"Mira", "Jonas",  "Nia",   "Tomas", "Sable", "Elias", "Jun",   "Lena", "Orin",
                                 "Zara", "Callum", "Maeve", "Rafi",  "Iris",  "Noah",  "Anika", "Dara", "Kian"};
constexpr int NameCount = static_cast<int>(std::size(Names));

constexpr float FirstTrust = 8;
constexpr int KindheartedTalkTrust = 24;
constexpr double SecondsBetweenTalks = 6;

// Seeds wrap, whatever a saved colony holds.
int SeedOf(int worldSeed, int sequence)
{
    return static_cast<int>(static_cast<std::uint32_t>(worldSeed) * 37u + static_cast<std::uint32_t>(sequence) * 7919u);
}
int DrawnName(int seed, int sequence)
{
    const auto number = static_cast<int>(static_cast<std::uint32_t>(seed) + static_cast<std::uint32_t>(sequence) * 13u);
    return ChosenPlace(number, NameCount);
}

std::string HoursUntil(std::int64_t unixSeconds)
{
    const std::int64_t left = std::max<std::int64_t>(0, CappedTimeDifference(unixSeconds, Time::Utc()));
    return Fill("{0:00}h {1:00}m", left / 3600, left / 60 % 60);
}
}

void VisitorSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    sequence = std::max(0, loaded.VisitorSequence);
    visitorName = loaded.VisitorName;
    appearanceSeed = loaded.VisitorAppearanceSeed;
    specialty = loaded.VisitorSpecialty;
    trust = std::clamp(loaded.VisitorTrust, 0.0f, 100.0f);
    arrivedUnix = loaded.VisitorArrivedUnix;
    expiresUnix = loaded.VisitorExpiresUnix;
    nextVisitorUnix = loaded.NextVisitorUnix;

    const std::int64_t now = Time::Utc();
    hasActiveVisitor = VisitorsUnlocked() && loaded.HasActiveVisitor && !IsBlank(visitorName) && now < expiresUnix;
    if (hasActiveVisitor) return SpawnFigure();

    DestroyFigure();
    visitorName.clear();
    if (!VisitorsUnlocked()) nextVisitorUnix = std::max(nextVisitorUnix, now + FirstHourArrivalGraceSeconds);
    else if (now >= nextVisitorUnix) GenerateVisitor();
}

void VisitorSystem::Capture(VantrethSaveData& record) const
{
    record.VisitorSequence = sequence;
    record.HasActiveVisitor = hasActiveVisitor;
    record.VisitorName = visitorName;
    record.VisitorAppearanceSeed = appearanceSeed;
    record.VisitorSpecialty = specialty;
    record.VisitorTrust = trust;
    record.VisitorArrivedUnix = arrivedUnix;
    record.VisitorExpiresUnix = expiresUnix;
    record.NextVisitorUnix = nextVisitorUnix;
}

// ---- Who comes, and who has waited long enough

void VisitorSystem::OnUpdate()
{
    if (!game || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    if (!game->BootstrapComplete()) return;

    const std::int64_t now = Time::Utc();
    // Nobody waits or stays away longer, even where the clock was set back.
    expiresUnix = std::min(expiresUnix, now + VisitorStaySeconds);
    nextVisitorUnix = std::min(nextVisitorUnix, now + ArrivalIntervalSeconds);
    std::string news;
    if (hasActiveVisitor)
    {
        if (now < expiresUnix) return;
        news = visitorName + " left when the welcome window ended.";
        ClearVisitor(EarlyReturnSeconds);
    }
    else
    {
        if (now < nextVisitorUnix || !VisitorsUnlocked()) return;
        GenerateVisitor();
        news = Fill("{0} the {1} is waiting at the colony gate.", visitorName, TraitName());
    }
    // The land that has just been secured brings survivors, but also predators, and those are read first.
    game->Announce(news);
    game->RequestSave();
}

void VisitorSystem::GenerateVisitor()
{
    sequence = CappedSum(sequence, 1);
    appearanceSeed = SeedOf(game->World ? game->World->Seed() : 0, sequence);
    specialty = static_cast<VisitorSpecialty>(SettlerAgent::SpecialtyFromSeed(appearanceSeed));
    visitorName = FreeName(DrawnName(appearanceSeed, sequence));

    hasActiveVisitor = true;
    trust = FirstTrust;
    arrivedUnix = Time::Utc();
    expiresUnix = arrivedUnix + VisitorStaySeconds;
    nextVisitorUnix = 0;
    SpawnFigure();
    game->RequestSave();
}

// The drawn one, or the next that nobody has. Once all are taken, the list begins anew with a 2, then with a 3.
std::string VisitorSystem::FreeName(int drawn) const
{
    for (int i = 0;; ++i)
    {
        std::string name = Names[(drawn + i) % NameCount];
        if (i >= NameCount) name += Fill(" {0}", i / NameCount + 1);
        if (!game->Residents->HasSettlerNamed(name, nullptr)) return name;
    }
}

void VisitorSystem::ClearVisitor(int returnDelaySeconds)
{
    DestroyFigure();
    visitorName.clear();
    hasActiveVisitor = false;
    arrivedUnix = expiresUnix = 0;
    trust = 0;
    nextVisitorUnix = Time::Utc() + returnDelaySeconds;
}

// ---- How things stand

bool VisitorSystem::VisitorsUnlocked() const
{
    return game && ColonyProgression::CurrentStage(game) >= ColonyProgression::GrowingColonyStage;
}

std::string VisitorSystem::TraitName() const { return SettlerAgent::TraitNameFor(static_cast<int>(specialty)); }
std::string VisitorSystem::TraitBonus() const { return SettlerAgent::TraitBonusFor(static_cast<int>(specialty)); }
std::string VisitorSystem::TimeRemaining() const { return HoursUntil(expiresUnix); }
std::string VisitorSystem::ArrivalCountdown() const { return HoursUntil(nextVisitorUnix); }

// ---- What the player does

void VisitorSystem::AddTrust(float gain)
{
    trust = std::min(100.0f, trust + gain);
    if (game->Audio) game->Audio->PlaySocial();
    game->RequestSave();
}

int VisitorSystem::TalkGain() const
{
    return specialty == VisitorSpecialty::Kindhearted ? KindheartedTalkTrust : TalkTrust;
}

bool VisitorSystem::TryTalk(std::string& message)
{
    if (!hasActiveVisitor)
        return Refuse(message, "No survivor is waiting at the gate. Next trail report in {0}.", ArrivalCountdown());
    if (Time::Scaled() < nextTalk)
        return Refuse(message, "{0} needs a moment. Talk again in {1}s.", visitorName,
                      static_cast<int>(std::ceil(nextTalk - Time::Scaled())));

    const int gain = TalkGain();
    nextTalk = Time::Scaled() + SecondsBetweenTalks;
    AddTrust(static_cast<float>(gain));
    message = Fill("You listened to {0}'s story. Trust +{1}. Invite at {2}%.", visitorName, gain, TrustToInvite);
    return true;
}

bool VisitorSystem::TryOfferFood(std::string& message)
{
    if (!hasActiveVisitor) return Refuse(message, "There is nobody waiting at the gate.");
    if (trust >= 100) return Refuse(message, "{0} trusts the colony already.", visitorName);
    if (!game->Inventory->Spend(0, 0, MealFood, 0, 0))
        return Refuse(message, "A welcome meal needs {0} food.", MealFood);

    AddTrust(MealTrust);
    message = Fill("{0} accepts a warm meal. Trust +{1}.", visitorName, MealTrust);
    return true;
}

bool VisitorSystem::TryInvite(std::string& message)
{
    if (!hasActiveVisitor) return Refuse(message, "There is no survivor to invite.");
    if (!CanInvite())
        return Refuse(message, "{0} needs more trust before joining ({1} / {2}).", visitorName, FloorToInt(trust),
                      TrustToInvite);
    if (!game->Inventory->Spend(0, 0, WelcomeFood, 0, 0))
        return Refuse(message, "Set aside {0} food to welcome a new resident.", WelcomeFood);

    // It may have been closed in while it waited.
    const Vector3 place = game->Residents->ArrivalPlace(
        WorldGrid::WorldToGrid(figure ? figure->Object().Position() : WorldGrid::CenterWorld()));
    if (!game->Residents->RecruitVisitor(sequence, visitorName, appearanceSeed, trust, place, message))
    {
        game->Inventory->Add(ResourceKind::Food, WelcomeFood, true);
        return false;
    }
    if (game->Chronicle)
        game->Chronicle->Record(visitorName + " Joined",
                                Fill("{0} the {1} was welcomed as a permanent resident.", visitorName, TraitName()),
                                ChronicleCategory::Community, true);
    message = Fill("{0} the {1} joined the colony. Tap them to assign work.", visitorName, TraitName());
    ClearVisitor(ArrivalIntervalSeconds);
    game->RequestSave();
    return true;
}

bool VisitorSystem::SendAway(std::string& message)
{
    if (!hasActiveVisitor) return Refuse(message, "The trail is quiet.");

    message = visitorName + " continues down the trail. Another survivor may arrive later.";
    ClearVisitor(EarlyReturnSeconds);
    game->RequestSave();
    return true;
}
}
