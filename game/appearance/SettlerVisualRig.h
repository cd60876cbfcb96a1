#pragma once

#include "engine/core/Component.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/society/FamilyLifeStage.h"

#include <array>
#include <memory>
#include <string>

// The body of a resident, child, visitor or raider, and how it moves. Whoever makes the figure adds this to its object
// and configures it once, with a seed that decides everything about the look; no look is ever saved.
//
// A resident's figure then follows what the resident does, by itself. The young child's does the same. All others are
// told what to show, see "Figures without a resident".
//
// Everything inside stands in SettlerVisualFields.h and is nobody else's business. The sources are body/ for the build,
// motion/ for what happens every frame, and beside this file what a seed decides.
namespace Vantreth
{
class SettlerAgent;

// Places in SkinTones, HairColors and EyeColors.
struct AppearanceTraits
{
    int Skin = 0;
    int Hair = 0;
    int Eye = 0;

    bool operator==(const AppearanceTraits&) const = default;
};

class SettlerVisualRig : public Component
{
public:
    SettlerVisualRig();
    ~SettlerVisualRig() override;

    // Builds the body. Without an owner it is the child, a visitor or a raider. Toddler, child and teen have bodies of
    // their own; every other stage looks grown up.
    void Configure(SettlerAgent* owner, int appearanceSeed, FamilyLifeStage lifeStage = FamilyLifeStage::Adult);

    // "tall, sturdy build, bronze skin, auburn ponytail, ..."
    const std::string& AppearanceSummary() const;
    // "auburn hair / hazel eyes / cross-body"
    const std::string& PortraitIdentitySummary() const;
    // From the soles to the top of the head.
    float WorldHeight() const;
    // What moves and turns with the figure's poses; none before it is configured.
    SceneObject* ModelRoot() const;
    // Where the body is seen: in bed, while its object stands beside it. None before it is configured.
    SceneObject* Chest() const;
    // At its middle; turns with the head.
    SceneObject* Head() const;
    // In units of the model.
    float HeadRadius() const;
    // The middle of the body that is seen, for taps.
    Vector3 InteractionWorldPosition() const;

    // ---- The player's attention
    void SetSelected(bool selected);
    // The portrait pose, in seconds of real time: an idle figure turns to the camera and looks into it.
    void BeginFocusedInspection(double seconds);
    void EndFocusedInspection();
    bool IsFocusedInspectionActive() const;
    bool IsFocusedPortraitSurfaceActive() const;
    int FocusedPortraitRendererCount() const;

    // ---- Figures without a resident: visitors, traders and raiders
    // Once, after Configure. Weapon style 0 is sword and shield, 1 a spear; only a combatant shows them.
    void ConfigureExternalPresentation(bool combatant, int weaponStyle);
    // Whoever walks the figure also says when it stops.
    void SetExternalMovement(bool moving);
    // A strike, in seconds of game time. Only a combatant strikes.
    void TriggerExternalAttack(double seconds);

    // ---- What a seed decides, without any figure
    static constexpr int VisibleStyleVariantsPerGender = 144;
    static constexpr float MinimumGarmentContrast = 0.18f;
    static constexpr int PortraitIdentityMaximumCharacters = 48;

    static const std::array<Color, 7> SkinTones;
    static const std::array<Color, 9> HairColors;
    static const std::array<Color, 5> EyeColors;
    static const std::array<Color, 9> FabricColors;

    static bool IsFemale(int appearanceSeed) { return (appearanceSeed & 1) != 0; }
    // 0 .. 143.
    static int VisibleStyleVariantIndex(int appearanceSeed);
    static AppearanceTraits AppearanceTraitIndices(int appearanceSeed);
    static bool HasSameAppearanceTraits(int firstSeed, int secondSeed);
    // How many of skin, hair and eyes a child has from one of its parents.
    static int InheritedTraitCount(int childSeed, int firstParentSeed, int secondParentSeed);
    // The nearest seed from the family's on whose look takes after both parents and copies neither.
    static int InheritedChildAppearanceSeed(int familySeed, int firstParentSeed, int secondParentSeed);

    // 0 slender, 1 balanced, 2 sturdy.
    static int BodyBuildIndex(int appearanceSeed);
    static float BodyBuildWidthScale(int bodyBuild);
    static float BodyBuildDepthScale(int bodyBuild);
    static float BodyBuildLimbScale(int bodyBuild);
    // 0 chest band, 1 neck wrap, 2 cross-body.
    static int IdentityAccentStyle(int appearanceSeed);
    // Which leg carries the weight in the portrait: +1 or -1.
    static int InspectionStanceSign(int appearanceSeed);

    static float GarmentContrast(const Color& first, const Color& second);
    // The candidate, or the nearest thing to it that can be told from the base.
    static Color EnsureGarmentContrast(int seed, const Color& base, const Color& candidate);
    static Color ReadableIdentityAccent(int seed, const Color& torsoColor);

    // An index beyond its table reads as the nearest one.
    static std::string SkinName(int index);
    static std::string HairName(int index);
    static std::string EyeName(int index);
    static std::string HairStyleName(int style);
    static std::string ClothingDetailName(int style);
    static std::string AccessoryName(int style);
    static std::string IdentityAccentName(int style);
    static std::string BodyBuildName(int bodyBuild);
    static std::string HeightName(float height);
    static std::string LifeStageLookName(FamilyLifeStage lifeStage, float height);
    static std::string PortraitIdentityLabel(int hairIndex, int eyeIndex, int accentStyle);

    void OnUpdate() override;

    // For this room and its tests only.
    struct Fields;
    const Fields& Inside() const { return *fields; }

private:
    std::unique_ptr<Fields> fields;
};
}
