#include "game/buildings/models/DoorSwing.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/Activity.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr double CheckSeconds = 0.12;
constexpr float OpenDegrees = 82;

bool IsNear(const SceneObject& somebody, const Vector3& doorway, float reach)
{
    const Vector3 way = somebody.Position() - doorway;
    return way.x * way.x + way.z * way.z <= reach * reach;
}

bool IsAwake(const SettlerAgent& resident)
{
    const Activity& does = resident.WhatItDoes();
    return does.Is != Doing::Sleeping || does.IsOnTheWay;
}
}

bool DoorSwing::Advance(const Vector3& doorway)
{
    if (Time::Unscaled() >= nextCheck)
    {
        nextCheck = Time::Unscaled() + CheckSeconds;
        friendIsNear = IsFriendNear(doorway);
    }
    const float wanted = friendIsNear ? 1 : 0;
    if (openAmount == wanted) return false;
    openAmount = MoveTowards(openAmount, wanted, speed * static_cast<float>(Time::UnscaledStep()));
    return true;
}

float DoorSwing::Degrees() const { return OpenDegrees * SmoothStep(openAmount); }

bool DoorSwing::IsFriendNear(const Vector3& doorway) const
{
    const VantrethGame* game = VantrethGame::Instance();
    if (!game) return false;
    const auto isResident = [&](const SettlerAgent* resident) {
        return resident && IsNear(resident->Object(), doorway, reach) && !resident->IsOnExpedition() &&
               IsAwake(*resident);
    };
    return std::ranges::any_of(game->Settlers(), isResident) || (isGate && IsGuestNear(*game, doorway));
}

bool DoorSwing::IsGuestNear(const VantrethGame& game, const Vector3& doorway) const
{
    const VisitorAgent* visitor = game.Visitors ? game.Visitors->ActiveAgent() : nullptr;
    const VisitorAgent* trader = game.Trade ? game.Trade->Trader() : nullptr;
    const bool canWalk = game.Family && game.Family->Stage() != FamilyLifeStage::Baby;
    const SceneObject* child = canWalk ? game.Family->YoungResidentTransform() : nullptr;
    if ((visitor && IsNear(visitor->Object(), doorway, reach)) ||
        (trader && IsNear(trader->Object(), doorway, reach)) || (child && IsNear(*child, doorway, reach)))
        return true;
    if (!game.Wildlife) return false;

    // Whoever only grazes beside it leaves it shut. At double speed all but the gate is twice as quick.
    const float seconds = (static_cast<float>(CheckSeconds) + 1 / speed) * std::max(Time::Scale(), 1.0f);
    return std::ranges::any_of(game.Wildlife->Animals(), [&](const WildlifeAgent* animal) {
        return animal && !animal->IsHostile() && animal->IsPassing(doorway, seconds);
    });
}
}
