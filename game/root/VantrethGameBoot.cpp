#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Quality.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "game/camera/ResidentInspection.h"
#include "game/frontier/wildlife/WildlifeBody.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/look/Rehearsal.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/residents/ColonyResidents.h"
#include "game/root/ColonyWiring.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/QuestSystem.h"

#include <algorithm>

// The staged boot: one group of systems a frame, so that the gateway can show progress and no frame builds the whole
// colony.
namespace Vantreth
{
namespace
{
Handle<VantrethGame> instance;
}

void VantrethGame::CreateRuntime()
{
    if (!Scene::First<VantrethGame>(true)) SceneObject::Create("Vantreth").Add<VantrethGame>();
}

VantrethGame* VantrethGame::Instance() { return instance; }

VantrethGame::VantrethGame() : Residents(std::make_unique<ColonyResidents>(*this)) {}
VantrethGame::~VantrethGame() = default;

const std::vector<Handle<SettlerAgent>>& VantrethGame::Settlers() const { return Residents->All(); }

Lesson VantrethGame::CurrentLesson() const { return Tutorial ? static_cast<Lesson>(Tutorial->Stage()) : Lesson::Over; }

void VantrethGame::OnCreated()
{
    if (instance) return Object().Destroy();
    instance = this;

    // Before every system: close-ups take each frame right after the autosave.
    Inspection = &Object().Add<ResidentInspection>();
    Inspection->Configure(*this);

    Quality::FrameRate = 60;
    Quality::LetsDeviceSleep = true;
    Quality::IsFullScreen = true;
    Quality::ShadowDistance = 24;
    Quality::MultiSampling = 0;

    loadingScreen = VantrethLoadingScreen::Create();
    Online = &SceneObject::Create("Vantreth Online", &Object()).Add<VantrethOnlineSystem>();
    Online->Configure(*this);
    StartRoutine(BootstrapRoutine());
}

Routine VantrethGame::BootstrapRoutine()
{
    co_await NextFrame();
    if (loadingScreen)
    {
        loadingScreen->SetProgress(0.36f, "Connecting your Vantreth account");
        loadingScreen->SetProgress(1, "Account gateway ready");
    }
    const Handle<Rehearsal> rehearsal = &SceneObject::Create("Rehearsal", &Object()).Add<Rehearsal>();
    while (loadingScreen && !loadingScreen->CanFinish())
    {
        ShapeNextAnimal();
        co_await NextFrame();
    }
    if (rehearsal) rehearsal->Object().Destroy();
    startupAccountScreen = VantrethStartupAccountScreen::Create(Online);
    if (loadingScreen) loadingScreen->Finish();

    // No colony opens without an account: there is no time-out and no offline path.
    while (!Online || !Online->ColonyReady() || !Online->IsOnline()) co_await NextFrame();
    co_await BootColony();
}

Routine VantrethGame::BootColony()
{
    const auto say = [this](const char* line) {
        if (startupAccountScreen) startupAccountScreen->ShowColonyLoading(line);
    };

    say("Opening your verified colony...");
    OpenColony();
    if (loadingScreen)
    {
        loadingScreen->SetColonySeed(loadedSave->Seed);
        loadingScreen->SetProgress(0.18f, "Packing colony supplies");
    }
    co_await NextFrame();

    for (const BootStep step : {BootStep::Tiles, BootStep::Ground})
    {
        ColonyWiring::Run(step, *this, *loadedSave);
        co_await NextFrame();
    }
    ColonyWiring::Run(BootStep::Land, *this, *loadedSave);
    say("Shaping rivers and frontier...");
    co_await NextFrame();

    ColonyWiring::Run(BootStep::ColonySystems, *this, *loadedSave);
    // Nobody works meanwhile, but whoever comes back is told how long it was.
    const std::int64_t lastSeen = loadedSave->LastSaveUnix;
    OfflineElapsedSeconds = lastSeen > 0 ? std::max<std::int64_t>(0, Time::Utc() - lastSeen) : 0;
    say("Restoring colony services...");
    co_await NextFrame();

    ColonyWiring::Run(BootStep::Residents, *this, *loadedSave);
    say("Welcoming the residents...");
    co_await NextFrame();

    ColonyWiring::Run(BootStep::Frontier, *this, *loadedSave);
    say("Waking the living frontier...");
    co_await NextFrame();

    ColonyWiring::Run(BootStep::Presentation, *this, *loadedSave);
    isWired = true;
    say("Lighting the hearth...");
    co_await NextFrame();

    FinishBoot();
}

void VantrethGame::OpenColony()
{
    loadedSave = VantrethSaveService::Load();
    if (!loadedSave)
    {
        loadedSave = std::make_shared<VantrethSaveData>();
        loadedSave->Seed = Random::Range(10000, 999999);
        loadedSave->UnlockRadius = 7;
    }

    const VantrethSaveData& save = *loadedSave;
    Inventory = std::make_unique<ResourceInventory>();
    Inventory->Restore(save.Wood, save.Stone, save.Food, save.IronOre, save.Iron, save.Embers, save.Water, save.Gold);
    Inventory->Changed.Subscribe(*this, &VantrethGame::RequestSave);
    founderBond = std::clamp(save.FounderBond, 0.0f, 100.0f);
    RestoreLifetimeProgress();
}

void VantrethGame::RestoreLifetimeProgress()
{
    const VantrethSaveData& save = *loadedSave;
    WoodGatheredLifetime = std::max(0, save.WoodGatheredLifetime);
    StoneGatheredLifetime = std::max(0, save.StoneGatheredLifetime);
    WildlifeDefeatedLifetime = std::max(0, save.WildlifeDefeatedLifetime);
    HostileWildlifeDefeatedLifetime = std::max(0, save.HostileWildlifeDefeatedLifetime);
    ChickensHuntedLifetime = std::max(0, save.ChickensHuntedLifetime);
    RabbitsHuntedLifetime = std::max(0, save.RabbitsHuntedLifetime);
    DeerHuntedLifetime = std::max(0, save.DeerHuntedLifetime);
    TigersDefeatedLifetime = std::max(0, save.TigersDefeatedLifetime);
    BoarsDefeatedLifetime = std::max(0, save.BoarsDefeatedLifetime);
    HappinessBreaksLifetime = std::max(0, save.HappinessBreaksLifetime);
}

void VantrethGame::FinishBoot()
{
    bootstrapComplete = true;
    if (Family) Family->CatchUp();
    // What went wrong meanwhile stops nobody at the start.
    if (Alerts) Alerts->RefreshNow();
    if (HudTimeControl* time = Hud ? Hud->Find<HudTimeControl>() : nullptr) time->AcceptStandingAlerts();
    if (Quests) Quests->ReconcileProgress();
    if (Tutorial) Tutorial->ReconcileProgress();
    if (Online) Online->RefreshAfterColonyLoaded();
    nextPeriodicCheckpointTime = Time::Unscaled() + MaximumCheckpointSeconds;
    if (VantrethSaveService::LastLoadUsedRecovery() && Hud)
        Hud->Find<HudVoices>()->ShowWarning("Your colony was restored from a safe backup.");
    if (Hud && Online && Online->TakeNewsOfReplacedPlay())
        Hud->Find<HudVoices>()->ShowWarning(
            "Your colony was played on another device. What was not backed up here has been replaced.");
    // Somebody else at this device would take it for their own colony.
    if (Hud && Online && Online->IsKeptSignedIn())
        Hud->ShowToast(Fill("Signed in as {0}.", Online->Account()->username));
    RequestSave();
    if (startupAccountScreen) startupAccountScreen->Finish();
}
}
