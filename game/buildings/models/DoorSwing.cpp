#include "game/buildings/models/DoorSwing.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "game/residents/Activity.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr double CheckSeconds = 0.12;
constexpr float OpenDegrees = 82;

bool IsNear(const Component& somebody, const Vector3& doorway, float reach)
{
    const Vector3 way = somebody.Object().Position() - doorway;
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
    const VisitorAgent* visitor = opensForVisitors && game->Visitors ? game->Visitors->ActiveAgent() : nullptr;
    if (visitor && IsNear(*visitor, doorway, reach)) return true;
    return std::ranges::any_of(game->Settlers(), [&](const SettlerAgent* resident) {
        return resident && IsNear(*resident, doorway, reach) && !resident->IsOnExpedition() && IsAwake(*resident);
    });
}
}
