#include "game/appearance/SettlerLook.h"

#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
namespace
{
struct Span
{
    float From, To;
};

// How tall and how wide people of an age can be.
struct Proportions
{
    Span Height, TorsoWidth, TorsoDepth;
    // Shares of the height, and of the torso's height.
    Span TorsoHeight, LegLength, ArmLength;
    Span HeadWidth, LimbWidth;
    int HairStyles;
    // Children and toddlers wear none and draw nothing for it.
    double JacketThreshold;
    float FaceScale;
};

constexpr Proportions Toddler{{0.68f, 0.78f},
                              {0.23f, 0.27f},
                              {0.18f, 0.21f},
                              {0.43f, 0.47f},
                              {0.27f, 0.31f},
                              {0.80f, 0.88f},
                              {0.255f, 0.285f},
                              {0.056f, 0.068f},
                              4,
                              0,
                              1.14f};
constexpr Proportions Child{{0.91f, 1.04f},
                            {0.26f, 0.31f},
                            {0.19f, 0.23f},
                            {0.39f, 0.43f},
                            {0.34f, 0.38f},
                            {0.88f, 0.97f},
                            {0.245f, 0.278f},
                            {0.061f, 0.075f},
                            7,
                            0,
                            1.09f};
constexpr Proportions Teen{{1.14f, 1.28f},
                           {0.31f, 0.37f},
                           {0.20f, 0.245f},
                           {0.35f, 0.39f},
                           {0.39f, 0.43f},
                           {0.96f, 1.05f},
                           {0.215f, 0.245f},
                           {0.068f, 0.083f},
                           10,
                           0.68,
                           1.025f};
constexpr Proportions Adult{{1.30f, 1.48f},
                            {0.36f, 0.43f},
                            {0.21f, 0.26f},
                            {0.33f, 0.37f},
                            {0.41f, 0.45f},
                            {0.96f, 1.05f},
                            {0.215f, 0.244f},
                            {0.077f, 0.094f},
                            10,
                            0.34,
                            1};

const Proportions& ProportionsOf(FamilyLifeStage stage)
{
    return stage == FamilyLifeStage::Toddler ? Toddler
           : stage == FamilyLifeStage::Child ? Child
           : stage == FamilyLifeStage::Teen  ? Teen
                                             : Adult;
}

// Every draw of a look, in the order that all saved colonies rely on. Some are made and thrown away, some are made only
// at some ages or for some hair; none may be added, left out or moved.
void Draw(SettlerLook& look, SeededRandom& random)
{
    const Proportions& of = ProportionsOf(look.Stage);
    const auto between = [&](const Span& span) { return random.Range(span.From, span.To); };

    look.Traits.Skin = random.Next(7);
    look.Traits.Hair = random.Next(9);
    look.Traits.Eye = random.Next(5);
    for (int i = 0; i < 3; ++i) random.Next(9);
    random.NextDouble();

    look.Height = between(of.Height);
    look.TorsoWidth = between(of.TorsoWidth) * SettlerVisualRig::BodyBuildWidthScale(look.BodyBuild);
    look.TorsoDepth = between(of.TorsoDepth) * SettlerVisualRig::BodyBuildDepthScale(look.BodyBuild);
    look.TorsoHeight = look.Height * between(of.TorsoHeight);
    look.LegLength = look.Height * between(of.LegLength);
    look.ArmLength = look.TorsoHeight * between(of.ArmLength);
    look.HeadWidth = between(of.HeadWidth);
    look.HeadHeight = look.HeadWidth * between({1.12f, 1.19f});
    look.LimbWidth = between(of.LimbWidth) * SettlerVisualRig::BodyBuildLimbScale(look.BodyBuild);

    look.ClothingDetail = random.Next(5);
    if (!look.IsYouthful()) look.HasJacket = random.NextDouble() > of.JacketThreshold;

    look.EyeSpacing = between({0.31f, 0.36f});
    look.EyeWidth = between({0.17f, 0.205f}) * of.FaceScale;
    look.EyeHeight = between({0.09f, 0.11f}) * of.FaceScale;
    look.LeftBrow.Thickness = between({0.034f, 0.052f});
    look.LeftBrow.Tilt = random.Next(-8, 4);
    look.RightBrow.Thickness = between({0.034f, 0.052f});
    look.RightBrow.Tilt = random.Next(-3, 9);
    if (!look.IsYouthful())
    {
        look.NoseWidth = between({0.92f, 1.08f});
        look.NoseHeight = between({0.92f, 1.08f});
    }
    look.MouthWidth = between({0.095f, 0.13f});
    constexpr int YouthfulDetails[] = {SettlerLook::Freckles, SettlerLook::Cheeks, SettlerLook::BeautyMark,
                                       SettlerLook::Natural};
    look.Detail = look.IsYouthful() ? YouthfulDetails[random.Next(4)] : random.Next(7);
    // Women have no beard.
    if (SettlerVisualRig::IsFemale(look.Seed) && look.Detail == SettlerLook::Stubble)
        look.Detail = SettlerLook::Natural;

    look.HairStyle = random.Next(of.HairStyles);
    if (look.HairStyle == 3)
        for (float& size : look.CurlSizes) size = between({0.31f, 0.39f});

    if (look.Stage == FamilyLifeStage::Adult) look.Accessory = random.Next(6);
}

// Twelve wardrobes.
void Dress(SettlerLook& look)
{
    const auto& fabrics = SettlerVisualRig::FabricColors;
    const auto group = static_cast<std::size_t>(SettlerVisualRig::VisibleStyleVariantIndex(look.Seed) / 12);
    look.Shirt = fabrics[group % 9];
    look.Jacket = SettlerVisualRig::EnsureGarmentContrast(look.Seed, look.Shirt, fabrics[(5 * group + 3) % 9]);
    look.Trousers =
        Blend(fabrics[(7 * group + 1) % 9], VantrethPalette::Ink, 0.32f + 0.06f * static_cast<float>(group % 3));
    look.Boots = Blend(VantrethPalette::Soil, VantrethPalette::Ink, 0.12f + 0.38f * static_cast<float>(group) / 11);
    look.Accent = SettlerVisualRig::ReadableIdentityAccent(look.Seed, look.TorsoColor());
}
}

FamilyLifeStage SettlerLook::VisualStage(FamilyLifeStage lifeStage)
{
    const bool isGrowing = lifeStage == FamilyLifeStage::Toddler || lifeStage == FamilyLifeStage::Child ||
                           lifeStage == FamilyLifeStage::Teen;
    return isGrowing ? lifeStage : FamilyLifeStage::Adult;
}

SettlerLook SettlerLook::Of(int appearanceSeed, FamilyLifeStage lifeStage)
{
    SettlerLook look;
    look.Seed = appearanceSeed;
    look.Stage = VisualStage(lifeStage);
    look.BodyBuild = SettlerVisualRig::BodyBuildIndex(appearanceSeed);
    look.AccentStyle = SettlerVisualRig::IdentityAccentStyle(appearanceSeed);
    SeededRandom random(appearanceSeed);
    Draw(look, random);
    Dress(look);
    return look;
}

std::string SettlerLook::FaceDetailName() const
{
    constexpr const char* Names[] = {"soft freckles",     "a small facial scar", "square trail glasses", "warm cheeks",
                                     "short jaw stubble", "a small beauty mark", "natural features"};
    if (IsYouthful() && Detail == Cheeks) return "youthful cheeks";
    if (IsYouthful() && Detail == Natural) return "a bright young face";
    return Names[Detail];
}

std::string SettlerLook::Summary() const
{
    using Rig = SettlerVisualRig;
    std::string text = Rig::LifeStageLookName(Stage, Height) + ", " + Rig::BodyBuildName(BodyBuild) + " build, " +
                       Rig::SkinName(Traits.Skin) + " skin, " + Rig::HairName(Traits.Hair) + " " +
                       Rig::HairStyleName(HairStyle) + ", " + Rig::EyeName(Traits.Eye) + " eyes, " + FaceDetailName() +
                       ", " + Rig::ClothingDetailName(ClothingDetail) + ", " + Rig::IdentityAccentName(AccentStyle) +
                       " trim";
    if (Accessory > 0) text += ", " + Rig::AccessoryName(Accessory);
    return text;
}
}
