/*
 * Plays whichever tutorial lesson is current, by pressing the button it waits for or by handing it
 * to a household step, whose Wait it passes on.
 */
#include "game/buildings/BuildingKind.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/drive/play/ColonyPlayer.h"
#include "tests/drive/play/Household.h"
#include "tests/drive/play/Steps.h"

namespace Vantreth
{
Wait TakeLesson(ColonyPlayer& me)
{
    using enum Lesson;
    VantrethGame& colony = ColonyPlayer::Colony();
    const Lesson lesson = colony.CurrentLesson();
    // The lesson read on entry is kept, so that a change of CurrentLesson counts as success.
    const auto isOver = [&] { return colony.CurrentLesson() != lesson; };
    switch (lesson)
    {
    case Welcome: me.Try("BEGIN\n", isOver); break;
    case Introduction:
        // While the introduction is unacknowledged SELECT is pressed; CONTINUE waits for a later
        // call.
        if (!colony.Tutorial->ResidentIntroductionAcknowledged())
            me.Try("SELECT\n", [] { return Player::CanPress("CONTINUE"); });
        else me.Try("CONTINUE", isOver);
        break;
    case Storage: return HaveBuilt(me, BuildingKind::Stockpile);
    case Wood: return KeepGathering(me, ResourceKind::Wood);
    case Shelter: return HaveBuilt(me, BuildingKind::Shelter);
    case Trust:
        if (me.Select(*colony.Settlers().front())) me.Try("TALK TO", isOver);
        break;
    case TimeControl: me.Try("TIME\n", isOver); break;
    case Tasks: me.Try("TASKS\n", isOver); break;
    default: break;
    }
    // An empty Wait has PlayOn look again after half a second.
    return {};
}
}
