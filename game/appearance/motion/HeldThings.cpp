#include "game/appearance/motion/HeldThings.h"

#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/appearance/tools/CarriedProps.h"

#include <cmath>

namespace Vantreth
{
using Fields = SettlerVisualRig::Fields;

void Show(const Fields& fields, const HeldThings& things)
{
    const auto show = [](SceneObject* thing, bool isShown) {
        if (thing) thing->SetActive(isShown);
    };
    show(fields.constructionTool, things.Hammer);
    show(fields.axeTool, things.Axe);
    show(fields.pickaxeTool, things.Pickaxe);
    show(fields.fieldDressingKnife, things.Knife);
    show(fields.huntingTool, things.Weapon == HeldWeapon::Bow);
    show(fields.swordTool, things.Weapon == HeldWeapon::Sword);
    show(fields.mealProp, things.Bowl);
    show(fields.carriedBucket, things.Bucket);
    show(fields.bucketWater, things.Water);
    show(fields.carriedGame, things.Game);
    show(fields.carriedCrop, things.Crops);
    ShowHauledLoad(fields, things.Wood, things.Stone);
}

void PlaceInHands(Fields& fields, const HeldThings& things, const FigureClock& clock)
{
    if (!things.HasLoad() && !things.Bowl && !things.Bucket) return;
    const Vector3 right = HandPlace(fields, false), middle = (HandPlace(fields, true) + right) * 0.5f;
    // Whoever leans spills nothing.
    const Quaternion upright = FromEuler(-fields.lean, 0, 0);
    if (things.HasLoad()) fields.hauledMaterials->SetLocalPosition(middle);
    if (things.Bucket) fields.carriedBucket->SetLocal(right, upright, Vector3(1));
    if (!things.Bowl) return;

    fields.mealProp->SetLocal(middle, upright, Vector3(1));
    if (!fields.mealSteam) return;
    const double rise = 0.07 * clock.Phase;
    fields.mealSteam->SetLocalPosition({0.025f * static_cast<float>(std::sin(1.8 * clock.Phase)),
                                        0.11f + static_cast<float>(rise - std::floor(rise / 0.06) * 0.06), 0});
}
}
