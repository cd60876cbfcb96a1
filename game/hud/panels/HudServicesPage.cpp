#include "game/hud/panels/HudServicesPage.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color KitchenAccent = Hex("D9945C");
constexpr Color ClinicAccent = Hex("75A58A");
constexpr float SectionHeight = 450;
// The kitchen has more to say.
constexpr float KitchenWidth = 488;
constexpr float ClinicWidth = 360;

Element& AddSection(Element& row, const Color& accent, const char* title, float width, float gap)
{
    Element& section = HudCards::AddAccentCard(row, accent, width, SectionHeight, gap);
    section.SetPaddings({20, 17, 20, 0});
    HudCards::AddText(section, title, 20, VantrethPalette::Cream, true, 24);
    return section;
}

// In the colour of its section while it can be pressed.
void ShowInAccent(StableButton* button, bool isReady, const Color& accent)
{
    SetButtonOpen(button, isReady);
    if (isReady) SetButtonColors(button, accent, VantrethPalette::Ink);
}
}

void HudServicesPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 22, 26, 20});
    card.Add(CreateLabel("COLONY SERVICES", 25, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "Prepared meals and medical care keep residents together.", 14,
                                 HudColors::MutedText, false, 20, 5);
    // Beside it stands the button.
    summary->SetHeight(Automatic).SetMinHeight(20).SetMargin(Side::Right, 178);
    AddCloseButton(card, "CLOSE", 120, 26, 20);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(SectionHeight).SetMargin(Side::Top, 14).SetShrink(0);
    BuildKitchen(row);
    BuildClinic(row);
    StackUpright(row);
}

StableButton* HudServicesPage::AddOrder(Element& section, const char* caption, float height, float gap, Order order,
                                        bool isMeantOnce)
{
    StableButton& button = section.Add(CreateButton(caption, 0, height));
    button.SetWidth(Automatic).SetMargin(Side::Top, gap).SetShrink(0);
    button.Caption().SetShrinksToFit();
    const auto give = [this, order] {
        if (!HasSystems()) return;
        std::string message;
        order(*hud.Game(), message);
        hud.ShowToast(message);
        hud.AskForTexts();
        Refresh();
    };
    button.Clicked.Subscribe(hud, isMeantOnce ? Once(give) : give);
    return &button;
}

void HudServicesPage::BuildKitchen(Element& row)
{
    Element& section = AddSection(row, KitchenAccent, "COMMUNITY KITCHEN", KitchenWidth, 20);
    HudCards::AddText(section,
                      "Choose a menu, then assign Cooking Duty or Cooking priority. Raw food is reserved before a "
                      "resident starts the batch.",
                      14, HudColors::MutedText, false, 52, 6);
    stock = &HudCards::AddText(section, "PANTRY EMPTY", 14, VantrethPalette::Cream, true, 84, 6);
    HudCards::AddText(section,
                      "4 SERVINGS PER BATCH  •  8 seconds resident labor\nFEASTS consume one prepared serving per "
                      "resident",
                      14, KitchenAccent, true, 40);
    menu = AddOrder(section, "MENU", 46, 4,
                    [](VantrethGame& game, std::string& message) { game.Welfare->TryCycleMenu(message); });
    cooking = AddOrder(section, "PAUSE COOKING", 44, 6,
                       [](VantrethGame& game, std::string& message) { game.Cooking->TryTogglePaused(message); });
    target = AddOrder(section, "PANTRY TARGET", 44, 6,
                      [](VantrethGame& game, std::string& message) { game.Cooking->TryCycleTarget(message); });
    supper = AddOrder(section, "HOST COMMUNAL SUPPER", 46, 6,
                      [](VantrethGame& game, std::string& message) { game.Services->TryHostSupper(message); });
}

void HudServicesPage::BuildClinic(Element& row)
{
    Element& section = AddSection(row, ClinicAccent, "FIELD CLINIC", ClinicWidth, 0);
    patientLabel = &HudCards::AddText(section, "No injured residents.", 14, HudColors::MutedText, false, 76, 10);
    HudCards::AddText(section,
                      "PASSIVE  +50% recovery while resting\nTREATMENT  medicine pack restores up to 48 health", 14,
                      ClinicAccent, true, 67);
    treatment = AddOrder(
        section, "USE MEDICINE PACK", 52, 10,
        [](VantrethGame& game, std::string& message) { game.Services->TryTreatMostInjured(message); }, true);
    rest = AddOrder(
        section, "SUPPORTED REST  -  2 FOOD", 46, 8,
        [](VantrethGame& game, std::string& message) { game.Services->TryRestMostInjured(message); }, true);
}

void HudServicesPage::Open() { Show(HudClears::Building); }

bool HudServicesPage::HasSystems() const
{
    const VantrethGame& game = *hud.Game();
    return game.Services && game.Cooking && game.Welfare;
}

void HudServicesPage::Refresh()
{
    if (!HasSystems() || !hud.IsTimeForTexts()) return;

    const VantrethGame& game = *hud.Game();

    SetTextIfChanged(
        summary,
        Fill("{0} cooked batch{0:|es}  |  {1} pantry serving{1:|s}  |  {2} supper{2:|s}  |  {3} meal{3:|s} "
             "served  |  {4} patient{4:|s} treated",
             game.Cooking->BatchesCompleted(), game.Cooking->TotalPreparedServings(), game.Services->SuppersHosted(),
             game.Welfare->PreparedMealsServed(), game.Services->PatientsTreated()));
    RefreshKitchen();
    RefreshClinic();
}

void HudServicesPage::RefreshKitchen()
{
    const VantrethGame& game = *hud.Game();
    const CookingSystem& kitchen = *game.Cooking;
    const bool hasKitchen = game.Services->HasKitchen();
    const char* missing = "BUILD A COMMUNITY KITCHEN";

    SetTextIfChanged(stock, ToUpper(kitchen.Status()) + "\n" + kitchen.PantrySummary());
    const MealDefinition& meal = game.Welfare->CurrentMenu();
    SetTextIfChanged(menu, hasKitchen ? Fill("MENU  {0}\n{1}", ToUpper(meal.Name), meal.Description) : missing);
    ShowInAccent(menu, hasKitchen, KitchenAccent);

    const bool isPaused = kitchen.Paused();
    const char* cookingCaption = "PAUSE COOKING\nKeep pantry stock";
    if (!hasKitchen) cookingCaption = missing;
    else if (isPaused && kitchen.HasActiveBatch()) cookingCaption = "RESUME COOKING\nSaved batch remains";
    else if (isPaused) cookingCaption = "RESUME COOKING\nPantry remains available";
    SetTextIfChanged(cooking, cookingCaption);
    SetButtonOpen(cooking, hasKitchen, isPaused);

    SetTextIfChanged(target, hasKitchen ? Fill("PANTRY TARGET  {0}\n{1} prepared", kitchen.TargetServings(),
                                               kitchen.TotalPreparedServings())
                                        : "PANTRY TARGET LOCKED");
    SetButtonOpen(target, hasKitchen);
    RefreshSupper(hasKitchen);
}

void HudServicesPage::RefreshSupper(bool hasKitchen)
{
    const ColonyServicesSystem& services = *hud.Game()->Services;
    const CookingSystem& kitchen = *hud.Game()->Cooking;
    const int cost = services.SupperServingCost();
    const bool isRested = services.SupperReady();
    const bool hasServings = kitchen.HasEnoughServings(cost);

    std::string caption = Fill("HOST COMMUNAL SUPPER\n{0} prepared serving{0:|s}", cost);
    if (!hasKitchen) caption = "BUILD A COMMUNITY KITCHEN";
    else if (!isRested) caption = "KITCHEN RECOVERING\n" + services.SupperCountdown();
    else if (!hasServings)
        caption = Fill("NEEDS {0} PREPARED SERVINGS\n{1} in pantry", cost, kitchen.TotalPreparedServings());
    SetTextIfChanged(supper, caption);
    HudCards::ShowAsReady(supper, hasKitchen && isRested && hasServings);
}

void HudServicesPage::RefreshClinic()
{
    const VantrethGame& game = *hud.Game();
    const bool hasClinic = game.Services->HasClinic();
    const SettlerAgent* patient = game.Services->FindMostInjured();
    const int packs = game.Production ? game.Production->CraftedCount(CraftRecipeId::MedicinePack) : 0;
    const int food = game.Inventory ? game.Inventory->Get(ResourceKind::Food) : 0;
    const bool isIll = patient && patient->IsIll();

    std::string state = "No injured or ill residents. The treatment beds are ready.";
    if (!hasClinic) state = "Build a Field Clinic to unlock treatment and safer recovery.";
    else if (patient)
        state = Fill("Priority patient: {0}\n{1}  -  Health {2}%  -  Medicine packs {3}", patient->DisplayName(),
                     patient->HealthCondition(), RoundToInt(patient->Health()), packs);
    SetTextIfChanged(patientLabel, state);

    std::string treatmentCaption = "USE MEDICINE PACK\nRestore up to 48 health";
    if (!hasClinic) treatmentCaption = "BUILD A FIELD CLINIC";
    else if (!patient) treatmentCaption = "NO TREATMENT NEEDED";
    else if (packs < 1) treatmentCaption = "CRAFT A MEDICINE PACK";
    else if (isIll)
        treatmentCaption = Fill("TREAT {0}\nCure illness and restore health", ToUpper(patient->IllnessName()));
    SetTextIfChanged(treatment, treatmentCaption);
    HudCards::ShowAsReady(treatment, hasClinic && patient && packs > 0);

    const char* restCaption = "SUPPORTED REST  -  2 FOOD";
    if (!patient) restCaption = "ALL RESIDENTS HEALTHY";
    else if (isIll) restCaption = "SUPPORTED SICK REST  -  2 FOOD\nReduce illness severity";
    SetTextIfChanged(rest, restCaption);
    ShowInAccent(rest, hasClinic && patient && food >= ColonyServicesSystem::ShelterRestFoodCost, ClinicAccent);
}
}
