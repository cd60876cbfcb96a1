#include "game/appearance/SettlerVisualRig.h"
#include "game/residents/SettlerAgent.h"

// The body that a resident is seen and tapped by.
namespace Vantreth
{
void SettlerAgent::CreateVisual() { Object().Add<SettlerVisualRig>().Configure(this, AppearanceSeed()); }

SettlerVisualRig* SettlerAgent::VisualRig() const { return Object().Get<SettlerVisualRig>(); }

void SettlerAgent::BeginVisualInspection(double seconds) { VisualRig()->BeginFocusedInspection(seconds); }
void SettlerAgent::EndVisualInspection() { VisualRig()->EndFocusedInspection(); }
bool SettlerAgent::IsFocusedInspectionActive() const { return VisualRig()->IsFocusedInspectionActive(); }
}
