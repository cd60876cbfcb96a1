#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <string>

// What floats above a resident: its name, a health bar while there is reason for one, a badge for the ill, and for the
// selected one a dark plate with a line about what it does. Its label owns it, places it and turns it to the viewer.
//
// Each operation changes only what is new, so that it may be told in every frame.
namespace Engine
{
class MeshRenderer;
class WorldText;
}

namespace Vantreth
{
class StatusPlate
{
public:
    // All of it hangs below this object.
    void Build(SceneObject& root, const std::string& name);

    void SetName(const std::string& name);
    void SetSelected(bool selected);
    void ShowActivity(const std::string& text);
    // Whoever is well is not asked how well.
    void ShowHealth(float health, bool isShown, bool force);
    void ShowIllness(bool isShown);

    // What can be seen of it, from the middle of its lower edge.
    struct Extent
    {
        float HalfWidth = 0;
        float Bottom = 0;
        float Top = 0;
    };
    const Extent& Size() const { return size; }

private:
    enum class HealthBand
    {
        Critical,
        Hurt,
        Good
    };

    void BuildHealthBar(SceneObject& root);
    void BuildIllnessMarker(SceneObject& root);
    void FitToName();
    void Measure();

    Handle<WorldText> name, activity;
    Handle<SceneObject> backdrop;
    Handle<SceneObject> healthBar;
    Handle<MeshRenderer> healthFill;
    Handle<SceneObject> illnessMarker;
    bool isSelected = false;
    float shownHealth = -1;
    HealthBand shownBand = HealthBand::Good;
    Extent size;
};
}
