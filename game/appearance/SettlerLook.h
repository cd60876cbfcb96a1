#pragma once

#include "game/appearance/SettlerVisualRig.h"

// One person's whole look, as a seed and a stage of life give it: what body/ builds and what the summaries tell.
// Lengths are in model units, face sizes in those of the head, which spans -1..1.
namespace Vantreth
{
struct SettlerLook
{
    static SettlerLook Of(int appearanceSeed, FamilyLifeStage lifeStage);
    // Toddler, child and teen as they are, everything else grown up.
    static FamilyLifeStage VisualStage(FamilyLifeStage lifeStage);

    bool IsYouthful() const { return Stage == FamilyLifeStage::Toddler || Stage == FamilyLifeStage::Child; }
    // What covers torso and arms.
    const Color& TorsoColor() const { return HasJacket ? Jacket : Shirt; }
    std::string FaceDetailName() const;
    std::string Summary() const;

    int Seed = 0;
    FamilyLifeStage Stage = FamilyLifeStage::Adult;
    AppearanceTraits Traits;
    int BodyBuild = 0;
    int AccentStyle = 0;

    // ---- Body
    float Height = 0;
    float TorsoWidth = 0, TorsoDepth = 0, TorsoHeight = 0;
    float LegLength = 0, ArmLength = 0, LimbWidth = 0;
    float HeadWidth = 0, HeadHeight = 0;

    // ---- Clothes
    int ClothingDetail = 0;
    bool HasJacket = false;
    int Accessory = 0;
    Color Shirt, Jacket, Trousers, Boots, Accent;

    // ---- Face and hair
    struct Brow
    {
        float Thickness = 0;
        // Degrees about z.
        int Tilt = 0;
    };
    enum FaceDetail
    {
        Freckles,
        Scar,
        Glasses,
        Cheeks,
        Stubble,
        BeautyMark,
        Natural
    };
    float EyeSpacing = 0, EyeWidth = 0, EyeHeight = 0;
    Brow LeftBrow, RightBrow;
    float NoseWidth = 1, NoseHeight = 1;
    float MouthWidth = 0;
    int Detail = Natural;
    int HairStyle = 0;
    // In head widths; only curls have them.
    std::array<float, 5> CurlSizes{};
};
}
