#include "game/appearance/plates/NameTag.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Numbers.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/appearance/plates/StandingName.h"
#include "game/look/VantrethPalette.h"

#include <cmath>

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
    constexpr float Nearness = 7, GlideSpeed = 14;
    const Camera* const camera = Camera::Main();
    if (!camera || !Object().Parent()) return;
    const SceneObject& eye = camera->Object();
    const float scale = ResidentStatusLabel::ShownScale(*camera, false);
    const Vector3 place = Object().Parent()->Position() + Vector3(0, height, 0) + eye.Up() * (scale * halfTextHeight) -
                          eye.Forward() * Nearness;
    Object().SetLocalScale(Vector3(scale));
    Object().SetRotation(eye.Rotation());

    const float share = 1 - std::exp(-GlideSpeed * static_cast<float>(Time::UnscaledStep()));
    lift = Blend(lift, Object().Get<StandingName>()->FindLift(place), share);
    Object().SetPosition(place + eye.Up() * lift);
}
}
