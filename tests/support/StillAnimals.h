#pragma once

#include "engine/core/SceneObject.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"

// Real animals that stay where a test puts them, and no others.
namespace Vantreth
{
inline WildlifeSystem& StillWildlife(VantrethGame& game)
{
    if (!game.Wildlife)
    {
        game.Wildlife = &SceneObject::Create("Wildlife System", &game.Object()).Add<WildlifeSystem>();
        game.Wildlife->Configure(game, VantrethSaveData());
    }
    game.Wildlife->SetUpdating(false);
    return *game.Wildlife;
}

// It does nothing by itself. Let it live with SetUpdating(true).
inline WildlifeAgent& PutAnimal(VantrethGame& game, WildlifeKind kind, const Vector3& position)
{
    WildlifeSaveData saved;
    saved.Kind = kind;
    saved.AppearanceSeed = 7;
    WildlifeAgent& animal = *StillWildlife(game).Restore(saved);
    animal.Object().SetPosition(position);
    animal.SetUpdating(false);
    return animal;
}
}
