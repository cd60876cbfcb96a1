#include "game/appearance/plates/NameTag.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/WorldText.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/appearance/plates/StandingName.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
NameTag& NameTag::Create(SceneObject& figure, const std::string& objectName, const std::string& text, const Look& look)
{
    SceneObject& label = SceneObject::Create(objectName, &figure);
    label.SetLocalPosition({0, look.Height, 0});
    WorldText& words = label.Add<WorldText>();
    words.Text = text;
    words.FontSize = 28;
    words.CharacterSize = look.CharacterSize;
    words.IsBold = true;
    words.Color = look.Color;
    words.EdgeColor = VantrethPalette::Ink.WithAlpha(0.85f);

    label.Add<StandingName>();

    NameTag& tag = label.Add<NameTag>();
    float em = 0;
    tag.halfTextHeight = words.Measure(em).y / 2;
    tag.height = look.Height;
    return tag;
}

void NameTag::OnAfterFrame()
{
    constexpr float Enlarged = 1.6f, Nearness = 7;
    const Camera* const camera = Camera::Main();
    if (!camera || !Object().Parent()) return;
    const SceneObject& eye = camera->Object();
    const float scale = Enlarged * ResidentStatusLabel::ScaleForCamera(camera->Size, false);
    Object().SetLocalScale(Vector3(scale));
    Object().SetRotation(eye.Rotation());
    Object().SetPosition(Object().Parent()->Position() + Vector3(0, height, 0) + eye.Up() * (scale * halfTextHeight) -
                         eye.Forward() * Nearness);
}
}
