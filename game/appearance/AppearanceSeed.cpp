#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/look/VantrethPalette.h"

#include <cmath>
#include <cstdint>

// What a seed decides about a look without drawing all of it. Saves keep only the seed, so none of these numbers may
// ever change.
namespace Vantreth
{
namespace
{
std::uint32_t Unsigned(int seed) { return static_cast<std::uint32_t>(seed); }

// One of three, spread so that neighbouring seeds differ.
int OneOfThree(int seed, std::uint32_t factor, std::uint32_t summand, int shift)
{
    const std::uint32_t mixed = Unsigned(seed) * factor + summand;
    return static_cast<int>((mixed ^ (mixed >> shift)) % 3);
}

int CountInherited(const AppearanceTraits& child, const AppearanceTraits& first, const AppearanceTraits& second)
{
    return (child.Skin == first.Skin || child.Skin == second.Skin) +
           (child.Hair == first.Hair || child.Hair == second.Hair) +
           (child.Eye == first.Eye || child.Eye == second.Eye);
}

float Brightness(const Color& color) { return 0.2126f * color.R + 0.7152f * color.G + 0.0722f * color.B; }
}

constinit const std::array<Color, 7> SettlerVisualRig::SkinTones{
    Hex("F4CEAE"), Hex("E2B18A"), Hex("C98D68"), Hex("AD7255"), Hex("86543F"), Hex("654033"), Hex("452D27")};
constinit const std::array<Color, 9> SettlerVisualRig::HairColors{Hex("171513"), Hex("33241D"), Hex("5A3425"),
                                                                  Hex("875631"), Hex("B48652"), Hex("D6C19A"),
                                                                  Hex("8B3034"), Hex("343C3A"), Hex("D5D1C9")};
constinit const std::array<Color, 5> SettlerVisualRig::EyeColors{Hex("3E2B22"), Hex("5B7C63"), Hex("50738B"),
                                                                 Hex("8B7045"), Hex("60646A")};
constinit const std::array<Color, 9> SettlerVisualRig::FabricColors{Hex("B85F50"), Hex("426D8B"), Hex("587947"),
                                                                    Hex("8B6848"), Hex("6E557A"), Hex("367061"),
                                                                    Hex("B07245"), Hex("59656B"), Hex("B89552")};

int SettlerVisualRig::VisibleStyleVariantIndex(int appearanceSeed)
{
    return static_cast<int>(Unsigned(appearanceSeed) / 2 % VisibleStyleVariantsPerGender);
}

// ---- Families

AppearanceTraits SettlerVisualRig::AppearanceTraitIndices(int appearanceSeed)
{
    SeededRandom random(appearanceSeed);
    AppearanceTraits traits;
    traits.Skin = random.Next(static_cast<int>(SkinTones.size()));
    traits.Hair = random.Next(static_cast<int>(HairColors.size()));
    traits.Eye = random.Next(static_cast<int>(EyeColors.size()));
    return traits;
}

bool SettlerVisualRig::HasSameAppearanceTraits(int firstSeed, int secondSeed)
{
    return AppearanceTraitIndices(firstSeed) == AppearanceTraitIndices(secondSeed);
}

int SettlerVisualRig::InheritedTraitCount(int childSeed, int firstParentSeed, int secondParentSeed)
{
    return CountInherited(AppearanceTraitIndices(childSeed), AppearanceTraitIndices(firstParentSeed),
                          AppearanceTraitIndices(secondParentSeed));
}

int SettlerVisualRig::InheritedChildAppearanceSeed(int familySeed, int firstParentSeed, int secondParentSeed)
{
    constexpr std::uint32_t Candidates = 4096;
    const AppearanceTraits first = AppearanceTraitIndices(firstParentSeed);
    const AppearanceTraits second = AppearanceTraitIndices(secondParentSeed);
    const int firstStyle = VisibleStyleVariantIndex(firstParentSeed);
    const int secondStyle = VisibleStyleVariantIndex(secondParentSeed);

    int best = familySeed, mostInherited = -1;
    for (std::uint32_t i = 0; i < Candidates; ++i)
    {
        // Even steps keep the gender.
        const int candidate = static_cast<int>(Unsigned(familySeed) + 2 * i);
        const AppearanceTraits traits = AppearanceTraitIndices(candidate);
        const int inherited = CountInherited(traits, first, second);
        if (inherited > mostInherited)
        {
            mostInherited = inherited;
            best = candidate;
        }
        const int style = VisibleStyleVariantIndex(candidate);
        if (style != firstStyle && style != secondStyle && inherited >= 2 && traits != first && traits != second)
            return candidate;
    }
    return best;
}

// ---- Build

int SettlerVisualRig::BodyBuildIndex(int appearanceSeed)
{
    return OneOfThree(appearanceSeed, 747796405u, 2891336453u, 16);
}

float SettlerVisualRig::BodyBuildWidthScale(int bodyBuild)
{
    return bodyBuild == 0 ? 0.94f : bodyBuild == 2 ? 1.065f : 1.0f;
}

float SettlerVisualRig::BodyBuildDepthScale(int bodyBuild)
{
    return bodyBuild == 0 ? 0.94f : bodyBuild == 2 ? 1.08f : 1.0f;
}

float SettlerVisualRig::BodyBuildLimbScale(int bodyBuild)
{
    return bodyBuild == 0 ? 0.95f : bodyBuild == 2 ? 1.07f : 1.0f;
}

int SettlerVisualRig::IdentityAccentStyle(int appearanceSeed)
{
    return OneOfThree(appearanceSeed, 3266489917u, 668265263u, 15);
}

int SettlerVisualRig::InspectionStanceSign(int appearanceSeed) { return (appearanceSeed & 1) != 0 ? 1 : -1; }

// ---- Garments

float SettlerVisualRig::GarmentContrast(const Color& first, const Color& second)
{
    const float r = first.R - second.R, g = first.G - second.G, b = first.B - second.B;
    return 0.62f * std::abs(Brightness(first) - Brightness(second)) +
           0.38f * std::sqrt(r * r + g * g + b * b) / 1.7320508f;
}

Color SettlerVisualRig::EnsureGarmentContrast(int seed, const Color& base, const Color& candidate)
{
    float bestContrast = GarmentContrast(base, candidate);
    if (bestContrast >= MinimumGarmentContrast) return candidate;

    Color best = candidate;
    const std::size_t start = Unsigned(seed) * 2654435761u % FabricColors.size();
    for (std::size_t i = 0; i < FabricColors.size(); ++i)
    {
        const Color& fabric = FabricColors[(start + i) % FabricColors.size()];
        const float contrast = GarmentContrast(base, fabric);
        if (contrast <= bestContrast) continue;
        best = fabric;
        bestContrast = contrast;
    }
    if (bestContrast >= MinimumGarmentContrast) return best;

    const bool isInkBetter =
        GarmentContrast(base, VantrethPalette::Ink) > GarmentContrast(base, VantrethPalette::Cream);
    const Color& target = isInkBetter ? VantrethPalette::Ink : VantrethPalette::Cream;
    for (int step = 1; step <= 5; ++step)
    {
        const Color blend = Blend(best, target, 0.16f * static_cast<float>(step));
        if (GarmentContrast(base, blend) >= MinimumGarmentContrast) return blend;
    }
    return target;
}

Color SettlerVisualRig::ReadableIdentityAccent(int seed, const Color& torsoColor)
{
    const Color& candidate = FabricColors[(Unsigned(seed) * 2246822519u + 7) % FabricColors.size()];
    return EnsureGarmentContrast(static_cast<int>(Unsigned(seed) + 31), torsoColor, candidate);
}
}
