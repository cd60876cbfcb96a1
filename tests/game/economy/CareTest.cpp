/*
 * Checks how residents are healed with food, medicine and a clinic, mostly by comparing the exact
 * messages the player reads. Each test sets up the colony, writes health, illness and stock
 * directly and then asks the services system for a treatment. The order of calls matters, because
 * a treatment uses up the food or medicine on which the next answer depends.
 */
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/society/ColonyAlertSystem.h"
#include "tests/support/SettledColony.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Vantreth
{
namespace
{
struct CareTest : testing::Test, SettledColony
{
    // Returns only the message, so success and refusal are told apart by its text.
    std::string Treat(std::size_t number) const
    {
        std::string message;
        Game->Services->TryTreatResident(&Resident(number), message);
        return message;
    }
};

TEST_F(CareTest, WithoutMedicineABedAndFoodHelp)
{
    Build(BuildingKind::Shelter, {30, 26});
    Settle();
    // She arrives after the colony has settled, so she is the one without a bed.
    Welcome("Mira", {30, 28});
    // Health is shown rounded up: 41.2 reads as 42%.
    for (const std::size_t number : {0, 1, 2}) Resident(number).Record.Health = 41.2f;
    SetStock(ResourceKind::Food, 2);
    const ColonyServicesSystem& services = *Game->Services;
    EXPECT_EQ(services.ResidentCarePrompt(&Resident(0)),
              "Ada has 42% health. Tap REST IN BED below: 2 food restores up to 18 health.");
    EXPECT_EQ(Treat(0), "Ada recovered 18 health for 2 food and goes to bed.");
    // Ada has eaten the only 2 food, so Rowan is refused and his health stays at 41.2. Mira's
    // answer names the missing bed, although there is no food either.
    EXPECT_EQ(Treat(1), "Shelter recovery for Rowan needs 2 food.");
    EXPECT_EQ(Treat(2),
              "Mira needs an assigned shelter bed for basic recovery, or 1 medicine pack for field treatment.");
    EXPECT_EQ(services.ResidentCarePrompt(&Resident(2)),
              "Mira has 42% health. Care is blocked: assign a shelter bed or craft 1 medicine pack.");
    Game->Alerts->RefreshNow();
    const auto told = std::ranges::find(Game->Alerts->Alerts(), "Mira needs medical care", &ColonyAlertEntry::Title);
    ASSERT_NE(told, Game->Alerts->Alerts().end());
    EXPECT_EQ(told->Detail, "Health 42%  -  " + Resident(2).HealthCondition() +
                                ". Care is blocked: assign a shelter bed or craft 1 medicine pack.");
    EXPECT_FLOAT_EQ(Resident(1).Health(), 41.2f);
    // Rounded up this is 100, so she counts as healthy, and that is told before the lack of food.
    Resident(0).Record.Health = 99.6f;
    EXPECT_EQ(Treat(0), "Ada is already healthy.");
}

TEST_F(CareTest, MedicineWorksBestInAClinic)
{
    for (const bool hasClinic : {false, true})
    {
        if (hasClinic) Build(BuildingKind::Clinic, {30, 26});
        Settle();
        Game->Production->GrantCrafted(CraftRecipeId::MedicinePack, 2);
        Resident(0).Record.Health = 40;
        EXPECT_EQ(Treat(0), hasClinic ? "Ada received clinic treatment and recovered 48 health."
                                      : "Ada received first aid and recovered 30 health.");
        // From 90 only 10 points are left to the full 100, so the message gives 10 and not the 48
        // or 30 of the treatment.
        Resident(1).Record.Health = 90;
        Resident(1).StartIllness(IllnessKind::Fever, 30, false);
        EXPECT_EQ(Treat(1), hasClinic ? "Rowan's fever was cured. Recovered 10 health."
                                      : "Rowan received first aid and recovered 10 health.");
        // First aid lowers the severity from 30 to 12, while the clinic removes it altogether.
        EXPECT_EQ(Resident(1).IllnessSeverity(), hasClinic ? 0 : 12);
        EXPECT_EQ(Game->Production->CraftedCount(CraftRecipeId::MedicinePack), 0);
        // Only treatments in a clinic are counted as patients.
        EXPECT_EQ(Game->Services->PatientsTreated(), hasClinic ? 2 : 0);
        End();
    }
}

TEST_F(CareTest, TheIllComeBeforeTheHurt)
{
    Build(BuildingKind::Clinic, {30, 26});
    Settle();
    const ColonyServicesSystem& services = *Game->Services;
    Resident(0).Record.Health = Resident(1).Record.Health = 99.6f;
    EXPECT_FALSE(services.FindMostInjured());
    Resident(0).Record.Health = 5;
    EXPECT_EQ(services.FindMostInjured(), &Resident(0));
    // Rowan's health is nearly full, yet his fever puts him before Ada with her 5 health.
    Resident(1).StartIllness(IllnessKind::Fever, 30, false);
    EXPECT_EQ(services.FindMostInjured(), &Resident(1));

    // The first rest takes 2 of the 3 food, so the second one fails with 1 left.
    SetStock(ResourceKind::Food, 3);
    std::string message;
    ASSERT_TRUE(Game->Services->TryRestMostInjured(message));
    EXPECT_EQ(message, "Rowan ate 2 food and rests on the spot. Illness severity fell by 18%.");
    EXPECT_FALSE(Game->Services->TryRestMostInjured(message));
    EXPECT_EQ(message, "Supported clinic rest needs 2 food.");
}
}
}
