/*
 * Pins down how palette materials are cached by key, how words inside a key set shader values, and
 * how soft shadows are built on top of a parent. Materials outlive a single call, so a key's first
 * use fixes its colour for later callers; the keys made up for these tests keep them clear of
 * colours asked for elsewhere.
 */
#include "engine/core/Scene.h"
#include "engine/draw/MeshRenderer.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"

#include <gtest/gtest.h>

using namespace Vantreth;

TEST(PaletteTest, TheFirstCallOfAKeyDecidesItsColour)
{
    const Color red(1, 0, 0), blue(0, 0, 1);
    Material& wood = VantrethPalette::Material("PaletteTestWood", red);
    // Comparing addresses shows that the second call returns the cached material itself, not an
    // equal copy, and ignores blue.
    EXPECT_EQ(&VantrethPalette::Material("PaletteTestWood", blue), &wood);
    EXPECT_EQ(wood.MainColor(), red);
    EXPECT_EQ(wood.Name(), "Vantreth_PaletteTestWood");
    // Cache keys are case sensitive, so the lower-case spelling makes a new material with its own
    // colour.
    EXPECT_EQ(VantrethPalette::Material("palettetestwood", blue).MainColor(), blue);
}

TEST(PaletteTest, WordsInTheKeyTuneTheSurface)
{
    // Each case lists just the properties of interest. The capitals in the first key show that
    // words are matched whatever their case, unlike the cache keys, and the last key holds no
    // tuning word, so it gives the defaults.
    const struct
    {
        const char* Key;
        std::initializer_list<std::pair<const char*, float>> Values;
    } cases[] = {
        {"Ada_SKINDETAILED",
         {{"_RimStrength", 0.052f},
          {"_ShadowFloor", 0.3f},
          {"_SurfaceDetail", 0.006f},
          {"_SpecularStrength", 0.1f},
          {"_SpecularPower", 18}}},
        {"AnimalEyeIris",
         {{"_RimStrength", 0.035f},
          {"_ShadowFloor", 0.3f},
          {"_Exposure", 0.94f},
          {"_SpecularStrength", 0.055f},
          {"_SpecularPower", 18}}},
        {"TerrainSurface",
         {{"_RimStrength", 0.025f}, {"_GroundTintStrength", 0.13f}, {"_Exposure", 0.92f}, {"_Saturation", 1.18f}}},
        {"PaletteTestFlame", {{"_EmissionStrength", 1.45f}}},
        {"PaletteTestFireSpark", {{"_EmissionStrength", 1.2f}}},
        {"HearthEmber", {{"_EmissionStrength", 0.72f}}},
        {"ShelterRoof", {{"_ShadowFloor", 0.245f}, {"_Exposure", 1.04f}, {"_Saturation", 1.04f}}},
        {"PaletteTestPlain",
         {{"_RimStrength", 0.075f},
          {"_ShadowFloor", 0.19f},
          {"_SurfaceDetail", 0.012f},
          {"_Exposure", 1},
          {"_EmissionStrength", 0},
          {"_Smoothness", 0.05f}}},
    };
    for (const auto& [key, values] : cases)
        for (const auto& [property, value] : values)
            EXPECT_EQ(VantrethPalette::Material(key, VantrethPalette::Gold).GetFloat(property), value)
                << key << " " << property;
}

TEST(PaletteTest, SoftShadowsLieFlatUnderTheirParentAndShareOneMaterial)
{
    // Without a parent no shadow is made, and callers get null back.
    EXPECT_EQ(VantrethVisualUtility::CreateSoftShadow(nullptr, {0, 0, 0}, {1, 1}), nullptr);
    SceneObject& parent = SceneObject::Create("Rabbit");
    SceneObject* shadow = VantrethVisualUtility::CreateSoftShadow(&parent, {0, 0.016f, 0}, {0.4f, 0.8f});
    SceneObject* other = VantrethVisualUtility::CreateSoftShadow(&parent, {0, 0.016f, 0}, {1, 1});
    const MeshRenderer* renderer = shadow->Get<MeshRenderer>();
    EXPECT_EQ(renderer->Material(), other->Get<MeshRenderer>()->Material());
    // Extents are half sizes, so a width of 0.4 gives 0.2. The second size, 0.8, shows up along z
    // and not y because the shadow lies flat.
    EXPECT_NEAR(renderer->Bounds().Extents().x, 0.2f, 1e-5f);
    EXPECT_NEAR(renderer->Bounds().Extents().z, 0.4f, 1e-5f);
    EXPECT_FALSE(renderer->CastsShadows());
    // Removes the parent and its shadows so that they do not linger in the shared scene for later
    // tests.
    Scene::Current().Clear();
}
