#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Color.h"
#include "game/Engine.h"

#include <string>

namespace Engine
{
class Camera;
class LineRenderer;
class WorldText;
}

namespace Vantreth
{
enum class ContextualOrderKind : int
{
    Move = 0,
    Work = 1,
    Hunt = 2,
    Place = 3,
    Blocked = 4
};

// The small marker that answers an order where it lands: a bracket on the ground under a spinning cube, perhaps with a
// line from the resident and a label. Short confirmations acknowledge a tap, labelled ones tell an order's result,
// guides show what to tap next. At most one labelled marker or guide exists, and none while a resident's close-up is on
// screen.
//
// Each marker owns its object, follows its target and destroys itself at the end of its life.
class ContextualOrderPulse final : public Component
{
public:
    static constexpr double GuidanceLifetime = 8;
    static constexpr double ConfirmationLifetime = 1.05;
    static constexpr double LabeledConfirmationLifetime = 2.65;
    static constexpr float TreeGuideCalloutElevation = 2.25f;
    static constexpr float StoneGuideCalloutElevation = 1.2f;
    static constexpr float WildlifeGuideCalloutElevation = 1.25f;

    static void Show(const Vector3& worldPosition, ContextualOrderKind kind);
    static void Show(const Vector3& worldPosition, ContextualOrderKind kind, const Vector3& sourcePosition);
    // The source, from which the line comes, may be missing; without a target nothing happens.
    static void ShowLabeledConfirmation(SceneObject* target, ContextualOrderKind kind, SceneObject* source,
                                        const std::string& calloutText, float calloutElevation);
    static void ShowGuide(SceneObject* target, ContextualOrderKind kind, SceneObject* source,
                          const std::string& calloutText, float calloutElevation);

    // Removes the labelled marker or guide, if there is one.
    static void ClearGuide();
    // False for a mere confirmation.
    static bool TryGetActiveGuideTarget(SceneObject*& target, ContextualOrderKind& kind);
    static bool IsLabelShown();
    // A guide that is still needed: its life begins anew.
    static void KeepGuide();
    static bool ShouldSuppressWorldPulse();

    static Color ColorOf(ContextualOrderKind kind);

    void OnUpdate() override;

private:
    // None while markers are suppressed. Whatever was active is gone in any case.
    static ContextualOrderPulse* Create(const Vector3& position, ContextualOrderKind kind, const Vector3* source,
                                        double duration);
    static ContextualOrderPulse* CreateLabeled(SceneObject* target, ContextualOrderKind kind, SceneObject* source,
                                               const std::string& text, float elevation, double duration);

    void BuildMarker();
    void BuildLine(const Vector3& source);
    void BuildCallout(const std::string& text, float elevation);
    void Write(const std::string& text);
    void UpdateLine(float age);
    void FitCallout();
    // From where the sign would stand to where all of it can be read, in units along the picture.
    static Vector2 WayIntoSight(const Camera& camera, const Vector3& place, const Vector2& size);
    void LeadStemTo(const Vector3& sign);

    ContextualOrderKind orderKind = ContextualOrderKind::Move;
    double startedAt = 0;
    double lifetime = ConfirmationLifetime;
    Handle<LineRenderer> commandLine;
    std::string callout;
    Handle<SceneObject> plate;
    Handle<SceneObject> back;
    Handle<WorldText> words;
    Vector2 plateSize{0, 0};
    Handle<SceneObject> stem;
    Handle<SceneObject> arrow;
    Handle<SceneObject> followedTarget;
    Handle<SceneObject> followedSource;
    bool isGuide = false;
};
}
