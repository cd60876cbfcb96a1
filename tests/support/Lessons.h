#pragma once

#include "engine/core/SceneObject.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/Lesson.h"

namespace Vantreth
{
// The beginner's lessons of this colony, from this one on; the same object when it is called again.
inline BeginnerTutorialSystem& Teach(VantrethGame& game, Lesson lesson)
{
    if (!game.Tutorial)
        game.Tutorial = &SceneObject::Create("Beginner Tutorial", &game.Object()).Add<BeginnerTutorialSystem>();
    VantrethSaveData record;
    record.TutorialStage = StageOf(lesson);
    game.Tutorial->Configure(game, record);
    return *game.Tutorial;
}
}
