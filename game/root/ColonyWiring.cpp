/*
 * Builds up the game's systems in a fixed order and later gathers their values for a save, both
 * from one table. A row belongs to a boot step and may create a system, configure it, check that
 * it exists and capture its values. Run carries out the rows of one step from top to bottom, while
 * IsReadyToSave and Capture go through the whole table whatever the step. The templates find out
 * at compile time whether a system restores values, so the rows need not say so.
 */
#include "game/root/ColonyWiring.h"

#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/GatherJobBoard.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"

#include <type_traits>

namespace Vantreth
{
namespace
{
// ---- The kinds of row. What a row needs of its system it finds by itself, when it is compiled.

constexpr bool Needed = true;
// A row marked so does not hold up a save. Rows that create nothing are marked this way too.
constexpr bool Optional = false;

// The class behind one of the root's references, such as &VantrethGame::Seasons.
template <auto Reference>
using SystemOf = std::remove_pointer_t<decltype((std::declval<VantrethGame&>().*Reference).Get())>;

// Met by a system whose Configure also accepts the loaded data. Together with CapturesValues it
// decides which calls are generated for a row.
template <class System>
concept RestoresValues = requires(System& system, VantrethGame& game, const VantrethSaveData& loaded)
{
    system.Configure(game, loaded);
};
template <class System>
concept CapturesValues = requires(const System& system, VantrethSaveData& record)
{
    system.Capture(record);
};

// Picks the form of Configure that the system offers. It uses the reference without a null check,
// so the row that creates the system must have run before.
template <auto Reference>
void Configure(VantrethGame& game, const VantrethSaveData& loaded)
{
    using System = SystemOf<Reference>;
    // Stops the build if a system has only one half of the pair. With only a Capture its values
    // would be written and never restored; with only the loading Configure they would be missing
    // from the next save.
    static_assert(RestoresValues<System> == CapturesValues<System>,
                  "Who restores values in Configure(VantrethGame&, const VantrethSaveData&) writes them back in "
                  "Capture(VantrethSaveData&) const, and nobody else does.");
    if constexpr (RestoresValues<System>) (game.*Reference)->Configure(game, loaded);
    else (game.*Reference)->Configure(game);
}

// Compiles to an empty function for a system without values. One that does not exist is passed
// over, so the record keeps whatever it held for it.
template <auto Reference>
void Capture(const VantrethGame& game, VantrethSaveData& record)
{
    if constexpr (CapturesValues<SystemOf<Reference>>)
        if (const auto* system = (game.*Reference).Get()) system->Capture(record);
}

// Only makes the system: it has nothing to configure, or a later row does it.
template <auto Reference>
constexpr SystemPlace Created(BootStep step, const char* objectName, bool neededBySave)
{
    // Create attaches the system to the given object and puts its address into the root's
    // reference, which later rows and systems use. Exists only looks at whether that reference is
    // set.
    return {step, objectName, neededBySave,
            [](VantrethGame& game, SceneObject& object) { game.*Reference = &object.Add<SystemOf<Reference>>(); },
            [](const VantrethGame& game) { return (game.*Reference).Get() != nullptr; }};
}

// Configures the system that an earlier row has made.
template <auto Reference>
constexpr SystemPlace Configured(BootStep step)
{
    // Has no Exists, because the row that made the system already answers for it. Capture hangs on
    // this row and not on Created, so a system with both rows is captured once.
    return {step, nullptr, Optional, nullptr, nullptr, Configure<Reference>, Capture<Reference>};
}

// Makes the system and configures it at once.
template <auto Reference>
constexpr SystemPlace System(BootStep step, const char* objectName, bool neededBySave)
{
    // Builds on Created and adds the two steps that Configured would bring, so a system needs
    // either this single row or the other two.
    SystemPlace place = Created<Reference>(step, objectName, neededBySave);
    place.Configure = Configure<Reference>;
    place.Capture = Capture<Reference>;
    return place;
}

// Does something at this point of the order without a system of its own.
constexpr SystemPlace Act(BootStep step, void (*configure)(VantrethGame&, const VantrethSaveData&),
                          void (*capture)(const VantrethGame&, VantrethSaveData&) = nullptr)
{
    // Without a Create function Run makes no scene object, which is why the missing name does no
    // harm.
    return {step, nullptr, Optional, nullptr, nullptr, configure, capture};
}

// Residents are no system: their list is there before the boot.
void Settle(VantrethGame& game, const VantrethSaveData& loaded) { game.Residents->SettleResidents(loaded); }
// The counterpart of Settle. Both hang on the same row, since the static_assert that pairs
// restoring with capturing covers systems only.
void CaptureSettlers(const VantrethGame& game, VantrethSaveData& record) { game.Residents->CaptureResidents(record); }

using enum BootStep;

// The order of the rows matters: within a step they run from top to bottom. Where Created and
// Configured are apart, the rows between them can already use the reference, though the system is
// not configured yet. Buildings, for example, exists while Quests and Family are being configured.
// A Configured row has to stand below its Created row. JobBoard and Audio have only a Created row,
// so this table neither configures nor captures them.
constexpr SystemPlace Table[] = {
    Created<&VantrethGame::World>(Tiles, "World", Needed),
    Act(Tiles, [](VantrethGame& game, const VantrethSaveData& loaded) { game.World->LayTiles(game, loaded); }),
    Act(Ground, [](VantrethGame& game, const VantrethSaveData&) { game.World->LayGround(); }),
    Configured<&VantrethGame::World>(Land),

    Created<&VantrethGame::JobBoard>(ColonySystems, "Gather Jobs", Optional),
    Created<&VantrethGame::Buildings>(ColonySystems, "Building System", Needed),
    System<&VantrethGame::Quests>(ColonySystems, "Quest System", Needed),
    // Only created here.
    Created<&VantrethGame::Tutorial>(ColonySystems, "Beginner Tutorial", Needed),
    System<&VantrethGame::Family>(ColonySystems, "Family System", Needed),
    Configured<&VantrethGame::Buildings>(ColonySystems),
    Configured<&VantrethGame::Tutorial>(ColonySystems),
    // Here the tutorial is configured, which counts the buildings.
    System<&VantrethGame::RoofRooms>(ColonySystems, "Roof and Room System", Needed),
    System<&VantrethGame::Logistics>(ColonySystems, "Colony Logistics", Needed),
    System<&VantrethGame::Requests>(ColonySystems, "Colony Requests", Needed),
    System<&VantrethGame::Beacon>(ColonySystems, "Beacon Network", Needed),
    System<&VantrethGame::Trade>(ColonySystems, "Trade Caravan", Needed),
    System<&VantrethGame::Research>(ColonySystems, "Research System", Needed),
    System<&VantrethGame::Production>(ColonySystems, "Workshop Production", Needed),
    System<&VantrethGame::Extraction>(ColonySystems, "Resident Extraction", Needed),
    System<&VantrethGame::Store>(ColonySystems, "Colony Store", Needed),
    // Only created here.
    Created<&VantrethGame::ColonyEvents>(ColonySystems, "Colony Events", Needed),
    System<&VantrethGame::Seasons>(ColonySystems, "Season Calendar", Needed),
    System<&VantrethGame::Agriculture>(ColonySystems, "Agriculture System", Needed),
    System<&VantrethGame::Welfare>(ColonySystems, "Colony Welfare", Needed),
    System<&VantrethGame::Cooking>(ColonySystems, "Resident Cooking", Needed),
    System<&VantrethGame::Services>(ColonySystems, "Colony Services", Needed),
    System<&VantrethGame::Hydration>(ColonySystems, "Colony Hydration", Needed),
    System<&VantrethGame::Warmth>(ColonySystems, "Colony Warmth", Needed),

    // The founders, then whoever else was saved.
    Act(Residents, Settle, CaptureSettlers),
    // Their stage counts the residents.
    Configured<&VantrethGame::ColonyEvents>(Residents),
    System<&VantrethGame::Relationships>(Residents, "Resident Relationships", Needed),
    System<&VantrethGame::Chronicle>(Residents, "Colony Chronicle", Needed),
    System<&VantrethGame::Expeditions>(Residents, "Scout Expeditions", Needed),

    System<&VantrethGame::Visitors>(Frontier, "Trail Watch", Needed),
    System<&VantrethGame::Wildlife>(Frontier, "Wildlife System", Optional),
    System<&VantrethGame::Threats>(Frontier, "Frontier Threats", Needed),
    System<&VantrethGame::Raiders>(Frontier, "Enemy Faction Incursions", Needed),

    System<&VantrethGame::Atmosphere>(Presentation, "Warm Sun", Optional),
    System<&VantrethGame::CameraController>(Presentation, "Colony Camera", Optional),
    System<&VantrethGame::Weather>(Presentation, "Weather System", Optional),
    Created<&VantrethGame::Audio>(Presentation, "Vantreth Audio", Optional),
    System<&VantrethGame::Housing>(Presentation, "Resident Housing", Needed),
    System<&VantrethGame::Alerts>(Presentation, "Colony Alert Center", Optional),
    System<&VantrethGame::Hud>(Presentation, "HUD", Optional),
    System<&VantrethGame::WorldInput>(Presentation, "World Input", Optional),
};
}

// Settles the lowest bit of the seed for two founders and leaves the rest alone. A candidate of 6
// becomes 7 for "ada", and 7 becomes 6 for "rowan", so the two can never share a seed. Upper and
// lower case make no difference, and any other id keeps its candidate.
int ColonyWiring::FounderAppearanceSeed(std::string_view founderId, int candidateSeed)
{
    if (EqualIgnoringCase(founderId, "ada")) return candidateSeed | 1;
    if (EqualIgnoringCase(founderId, "rowan")) return candidateSeed & ~1;
    return candidateSeed;
}

// Carries out one step only, so the caller has to go through the steps in order. Running a step
// twice would create its systems again and point the references at the new ones.
void ColonyWiring::Run(BootStep step, VantrethGame& game, const VantrethSaveData& loaded)
{
    for (const SystemPlace& place : Table)
    {
        if (place.Step != step) continue;
        // Creating comes before configuring, because Configure reaches the system through the
        // reference that Create has just set. The new object is made with the root's object as its
        // second argument.
        if (place.Create) place.Create(game, SceneObject::Create(place.ObjectName, &game.Object()));
        if (place.Configure) place.Configure(game, loaded);
    }
}

// Capture silently passes over systems that do not exist, so an early save would lack their
// values; this check lets a caller wait. It asks whether the needed systems exist, not whether
// they are configured yet.
bool ColonyWiring::IsReadyToSave(const VantrethGame& game)
{
    // Rows without Exists are skipped, such as those made by Act and Configured.
    for (const SystemPlace& place : Table)
        if (place.NeededBySave && place.Exists && !place.Exists(game)) return false;
    return true;
}

// Follows the table's order across all steps. The residents' row uses game.Residents without a
// null check, so that list has to exist before a capture.
void ColonyWiring::Capture(const VantrethGame& game, VantrethSaveData& record)
{
    for (const SystemPlace& place : Table)
        if (place.Capture) place.Capture(game, record);
}
}
