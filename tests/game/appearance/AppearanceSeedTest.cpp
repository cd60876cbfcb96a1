#include "game/appearance/SettlerLook.h"
#include "game/look/VantrethPalette.h"

#include <climits>
#include <gtest/gtest.h>
#include <set>

using namespace Vantreth;
using Rig = SettlerVisualRig;

// Saves keep only the seed: if one of these changes, every colony is full of strangers.
TEST(AppearanceSeedTest, ASeedAlwaysGivesTheSamePerson)
{
    const struct
    {
        int Seed;
        AppearanceTraits Traits;
        int Style, Build, Accent, Stance;
    } cases[] = {
        {0, {5, 7, 3}, 0, 2, 0, -1},
        {1, {1, 0, 2}, 0, 1, 0, 1},
    };
    for (const auto& person : cases)
    {
        EXPECT_EQ(Rig::AppearanceTraitIndices(person.Seed), person.Traits) << person.Seed;
        EXPECT_EQ(SettlerLook::Of(person.Seed, FamilyLifeStage::Adult).Traits, person.Traits) << person.Seed;
        EXPECT_EQ(Rig::VisibleStyleVariantIndex(person.Seed), person.Style) << person.Seed;
        EXPECT_EQ(Rig::BodyBuildIndex(person.Seed), person.Build) << person.Seed;
        EXPECT_EQ(Rig::IdentityAccentStyle(person.Seed), person.Accent) << person.Seed;
        EXPECT_EQ(Rig::InspectionStanceSign(person.Seed), person.Stance) << person.Seed;
    }
    EXPECT_EQ(Rig::VisibleStyleVariantIndex(-7), 124);
    EXPECT_TRUE(Rig::IsFemale(-7));
    EXPECT_EQ(Rig::AppearanceTraitIndices(INT_MIN), Rig::AppearanceTraitIndices(INT_MAX));
}

TEST(AppearanceSeedTest, APersonIsTheSameAtEveryAge)
{
    std::set<std::string> looks;
    for (int seed = 0; seed < 120; ++seed)
    {
        const SettlerLook adult = SettlerLook::Of(seed, FamilyLifeStage::Adult);
        EXPECT_FALSE(Rig::IsFemale(seed) && adult.Detail == SettlerLook::Stubble) << seed;
        for (const FamilyLifeStage stage : {FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen})
        {
            const SettlerLook young = SettlerLook::Of(seed, stage);
            EXPECT_EQ(young.Traits, adult.Traits);
            EXPECT_EQ(young.Shirt, adult.Shirt);
            EXPECT_EQ(young.ClothingDetail, adult.ClothingDetail);
            EXPECT_LT(young.Height, adult.Height);
            EXPECT_EQ(young.Accessory, 0);
            EXPECT_TRUE(young.Summary().ends_with(" trim")) << young.Summary();
            if (young.IsYouthful())
            {
                EXPECT_FALSE(young.HasJacket);
                EXPECT_TRUE(young.Detail != SettlerLook::Scar && young.Detail != SettlerLook::Glasses &&
                            young.Detail != SettlerLook::Stubble);
            }
        }
        EXPECT_GE(Rig::GarmentContrast(adult.Shirt, adult.Jacket), Rig::MinimumGarmentContrast);
        EXPECT_GE(Rig::GarmentContrast(adult.TorsoColor(), adult.Accent), Rig::MinimumGarmentContrast);
        looks.insert(adult.Summary());
    }
    EXPECT_EQ(looks.size(), 120u);
    EXPECT_EQ(SettlerLook::Of(4, FamilyLifeStage::Baby).Stage, FamilyLifeStage::Adult);
}

TEST(AppearanceSeedTest, AChildTakesAfterBothParentsAndCopiesNeither)
{
    for (int family = -40; family < 40; ++family)
    {
        const int first = family * 7919 + 3, second = family * 104729 + 10;
        const int child = Rig::InheritedChildAppearanceSeed(family, first, second);
        EXPECT_EQ(Rig::IsFemale(child), Rig::IsFemale(family));
        EXPECT_GE(Rig::InheritedTraitCount(child, first, second), 2);
        EXPECT_FALSE(Rig::HasSameAppearanceTraits(child, first));
        EXPECT_FALSE(Rig::HasSameAppearanceTraits(child, second));
        EXPECT_NE(Rig::VisibleStyleVariantIndex(child), Rig::VisibleStyleVariantIndex(first));
    }
    // The search runs on beyond the largest number.
    EXPECT_TRUE(Rig::IsFemale(Rig::InheritedChildAppearanceSeed(INT_MAX, 5, 6)));
}

TEST(AppearanceSeedTest, LooksAreToldInWords)
{
    SettlerLook look;
    look.Height = 1.4f;
    look.BodyBuild = 2;
    look.Traits = {3, 3, 3};
    look.HairStyle = 5;
    look.ClothingDetail = 4;
    look.AccentStyle = 2;
    look.Accessory = 3;
    EXPECT_EQ(look.Summary(), "tall, sturdy build, bronze skin, auburn ponytail, hazel eyes, natural features, a soft "
                              "collar, cross-body trim, sash");
    EXPECT_EQ(Rig::PortraitIdentityLabel(3, 3, 2), "auburn hair / hazel eyes / cross-body");
    EXPECT_EQ(Rig::PortraitIdentityLabel(-1, 99, 1), "black hair / grey eyes / neck-wrap");
    EXPECT_EQ(Rig::HeightName(1.29f), "average height");
    EXPECT_EQ(Rig::HeightName(1.36f), "average height");
    EXPECT_EQ(Rig::HeightName(1.28f), "petite");
}
