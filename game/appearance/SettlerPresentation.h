#pragma once

// What is seen of a resident beside its movements: its body, its equipment and the plate above its head. Made where it
// is needed and kept nowhere. Figures without a game may have one, too.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
struct SettlerState;

struct SettlerPresentation
{
    explicit SettlerPresentation(SettlerAgent& resident);

    void CreateVisual();
    // Each of these changes only what is new, unless forced.
    void RefreshEquipmentVisuals();
    void RefreshNameLabel();
    void RefreshSelectedActivityVisual(bool force);
    void RefreshHealthVisual(bool force);
    void RefreshWorldStatusVisibility();
    void RefreshIllnessVisual();

    SettlerAgent& resident;
    SettlerState& state;
};
}
