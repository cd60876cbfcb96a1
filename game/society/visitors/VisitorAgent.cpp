#include "game/society/VisitorAgent.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/BillboardLabel.h"
#include "engine/draw/Camera.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Rotation.h"
#include "engine/pick/Collider.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"
#include "game/world/GroundDistance.h"
#include "game/world/Heights.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
constexpr float MoveSpeed = 1.48f;
constexpr float TurnsPerSecond = 9;
constexpr WalkerRules Stroll{0.025f, TurnsPerSecond, 0, 0};
constexpr Color TraderGold = Hex("E6BC58");
}

VisitorAgent::VisitorAgent() : walker(Stroll) {}

void VisitorAgent::Configure(VantrethGame& owner, const std::string& name, int seed, const Vector3& arrivalDestination,
                             const std::string& role)
{
    game = &owner;
    displayName = name;
    appearanceSeed = seed;
    IsTrader = role == TraderRole;
    Object().SetName(role + "_" + name);

    body = &Object().Add<SettlerVisualRig>();
    body->Configure(nullptr, seed);
    body->ConfigureExternalPresentation(false, 0);
    body->SetSelected(true);
    if (IsTrader) BuildTraderPresentation();

    const WorldGrid* world = owner.World;
    hasArrived = !world || !walker.TakeWay(*world, Object(), WorldGrid::WorldToGrid(arrivalDestination));
    FrontierWalker::Face(Object(), arrivalDestination);
    AddLabel(role);

    // A body brings one that fits it closely; a finger needs more.
    CapsuleCollider* touch = Object().Get<CapsuleCollider>();
    if (!touch) touch = &Object().Add<CapsuleCollider>();
    touch->Set({0, 0.82f, 0}, 1.55f, 0.32f);
}

void VisitorAgent::AddLabel(const std::string& role)
{
    label = &SceneObject::Create(role + " Label", &Object());
    WorldText& text = label->Add<WorldText>();
    text.Text = displayName + "\n" + role;
    text.FontSize = 28;
    text.CharacterSize = 0.06f;
    text.IsBold = true;
    text.Color = IsTrader ? TraderGold : VantrethPalette::Gold;
    text.EdgeColor = VantrethPalette::Ink.WithAlpha(0.85f);
    label->Add<BillboardLabel>();
    float em = 0;
    labelHeight = text.Measure(em).y;
    PlaceLabel();
}

// Above the head and the pointer there, as large as the names of residents, and before all crowns and roofs.
void VisitorAgent::PlaceLabel()
{
    constexpr float HeadClearance = 0.3f, Enlarged = 1.6f, Nearness = 7;
    Vector3 place = Object().Position() + Vector3(0, body->WorldHeight() + HeadClearance, 0);
    if (const Camera* const camera = Camera::Main())
    {
        const float scale = Enlarged * ResidentStatusLabel::ScaleForCamera(camera->Size, false);
        label->SetLocalScale(Vector3(scale));
        place += camera->Object().Up() * (scale * labelHeight / 2) - camera->Object().Forward() * Nearness;
    }
    label->SetPosition(place);
}

void VisitorAgent::OnUpdate()
{
    if (!game) return;
    label->SetActive(!game->IsResidentInspectionActive());
    PlaceLabel();
    hasArrived = !walker.IsWalking();
    if (hasArrived)
    {
        body->SetExternalMovement(false);
        return FaceColony();
    }
    const Vector3 before = Object().Position();
    walker.Follow(Object(), MoveSpeed);
    StandOnGround();
    body->SetExternalMovement(walker.IsWalking());
    SpinTraderCart(GroundDistance(before, Object().Position()));
}

// The land rises and falls between the middles of two tiles, too.
void VisitorAgent::StandOnGround()
{
    if (!game->World) return;
    Vector3 place = Object().Position();
    place.y = game->World->GetTerrainSurfaceHeight(place) + Heights::Standing;
    Object().SetPosition(place);
}

void VisitorAgent::FaceColony()
{
    const Vector3 way = WorldGrid::CenterWorld() - Object().Position();
    const Vector3 ahead(way.x, 0, way.z);
    if (glm::dot(ahead, ahead) <= 0.01f) return;
    const Quaternion turned = LookRotation(ahead);
    if (AngleBetween(Object().Rotation(), turned) < 0.1f) return;
    Object().SetRotation(Blend(Object().Rotation(), turned, TurnsPerSecond * static_cast<float>(Time::ScaledStep())));
}
}
