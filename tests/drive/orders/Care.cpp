/*
 * Turns typed orders about meals, health, warmth, homes and the store into calls on the game's
 * economy systems. Most orders are a single call: the system decides, writes its reply into the
 * sentence, and its bool becomes the order's result. Where a resident or a place is named, the
 * words are resolved first, and an unknown place ends in Fail instead of a refusal by the game.
 */
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
// ---- Meals

bool ChangeRations(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Welfare->TrySetPolicy(values.Whole(), sentence);
}
// The order takes no word, because the menu can only be moved one step on. Reaching a certain dish
// may take several orders.
bool ChangeMenu(VantrethGame& game, Arguments&, std::string& sentence) { return game.Welfare->TryCycleMenu(sentence); }
bool PauseCooking(VantrethGame& game, Arguments&, std::string& sentence)
{
    return game.Cooking->TryTogglePaused(sentence);
}
bool ChangePantry(VantrethGame& game, Arguments&, std::string& sentence)
{
    return game.Cooking->TryCycleTarget(sentence);
}
bool HostSupper(VantrethGame& game, Arguments&, std::string& sentence)
{
    return game.Services->TryHostSupper(sentence);
}

// ---- Health, warmth and homes

bool Treat(VantrethGame& game, Arguments& values, std::string& sentence)
{
    // A name is optional here. With one, that resident is treated; without one, the choice of the
    // patient is left to the system.
    return values.HasMore() ? game.Services->TryTreatResident(&ResidentNamed(values.Text()), sentence)
                            : game.Services->TryTreatMostInjured(sentence);
}
bool Rest(VantrethGame& game, Arguments&, std::string& sentence) { return game.Services->TryRestMostInjured(sentence); }
bool Stoke(VantrethGame& game, Arguments&, std::string& sentence) { return game.Warmth->TryStoke(sentence); }

bool GiveHome(VantrethGame& game, Arguments& values, std::string& sentence)
{
    // The words are used up in the order they are typed, so the resident has to be read before the
    // place.
    SettlerAgent& resident = ResidentNamed(values.Text());
    const std::string label = values.Text();
    // A place is known to the player by its label, but TryAssign wants a building id and a slot
    // index. The search translates one into the other; the label must match exactly, and the first
    // match decides.
    for (const ResidentHousingSlot& slot : game.Housing->Slots())
        if (game.Housing->SlotLabel(slot) == label)
            return game.Housing->TryAssign(&resident, slot.Building->BuildingId, slot.SlotIndex, sentence);
    Fail("there is no place \"" + label + "\"");
}

// ---- The store

bool Buy(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Store->TrySimulatePurchase(values.Text(), sentence);
}
bool TakeGift(VantrethGame& game, Arguments&, std::string& sentence) { return game.Store->TryClaimDailyGift(sentence); }

// The second column shows the words an order expects, with optional ones in brackets. It has to
// agree with what the function reads from values.
constexpr Order Rows[] = {
    {"rations", "0..2", "feeds the colony generously, as usual or strictly", ChangeRations},
    {"menu", "", "lets the kitchen cook the next dish", ChangeMenu},
    {"cooking", "", "pauses the kitchen, or lets it go on", PauseCooking},
    {"pantry", "", "changes how many servings are kept ready", ChangePantry},
    {"supper", "", "invites everybody to a supper", HostSupper},
    {"treat", "[NAME]", "treats somebody, or whoever needs it most", Treat},
    {"rest", "", "lets whoever needs it most rest in the clinic", Rest},
    {"stoke", "", "puts firewood on the hearths", Stoke},
    {"home", "NAME PLACE", "gives somebody a bed: home Ada \"Shelter 1 - Bed B\"", GiveHome},
    {"buy", "PRODUCT", "takes a boost, a pack or a settler from the store: buy boost_harvest", Buy},
    {"gift", "", "takes the gift of the day", TakeGift},
};
const TablePart<Order> care("Care", Rows);
}
