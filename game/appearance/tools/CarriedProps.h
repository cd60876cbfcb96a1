#pragma once

#include "game/appearance/SettlerVisualFields.h"

// Everything a resident may ever hold or carry. All of it is made with the body and stays hidden until it is shown.
namespace Vantreth
{
struct BodyFrame;
struct SettlerLook;

void BuildConstructionProps(SceneObject& figure, SettlerVisualRig::Fields& fields, const SettlerLook& look,
                            const BodyFrame& frame);
// Sword, spear and shield alone, for those who only fight.
void BuildWeapons(SettlerVisualRig::Fields& fields);

// Planks, stones or both, in the place that suits them.
void ShowHauledLoad(const SettlerVisualRig::Fields& fields, bool showsWood, bool showsStone);
}
