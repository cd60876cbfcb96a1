/*
 * Puts a person's figure on a raider's object, dresses it for its faction and keeps it in step
 * with the raider. Configure sets up the rig first, because the faction's clothing is cut to its
 * chest and head, and the health bar and label hang above its height. After that, Show takes one
 * RaiderMotion per frame and judges walking from the distance to the place it saw last. Both Show
 * and Strike work on what Configure has made, so it has to come before them.
 */
#include "game/frontier/raiders/RaiderVisual.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/BillboardLabel.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/pick/Collider.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/plates/NameTag.h"
#include "game/appearance/plates/StandingName.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/look/VantrethPalette.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
// Indexed by the number of the faction, so the order has to be that of the enumeration. The
// assertion below stops the build when a faction is named without getting a colour, or the other
// way round.
constexpr Color Colors[] = {Hex("D79B4E"), Hex("B84A43"), Hex("796A9B"), Hex("8D9A9B")};
static_assert(std::size(Colors) == std::size(RaiderFactionNames.Names));

constexpr float FigureScale = 0.94f;
// A resident's object stands so far above the ground.
constexpr float StandingHeight = 0.067f * FigureScale;
constexpr double StrikeSeconds = 0.72;
constexpr float WindUpLean = 8;
// Slower is standing.
constexpr float LeastStepSquared = 1.5e-5f;

constexpr float BarWidth = 0.43f, BarThickness = 0.07f;
constexpr float BarAboveHead = 0.2f;
// Its letters are as high as those of a resident's name.
constexpr float NameSize = 0.057f;
// Before all crowns and roofs, so that nobody sneaks in. Without perspective its place on the screen stays.
constexpr float Nearness = 7;

// The rotation is the identity, w first. Position and scale count in the space of the parent, so a
// piece follows every movement of the object it hangs on.
MeshRenderer& Piece(std::string_view name, SceneObject& parent, Mesh& mesh, Material& material, const Vector3& position,
                    const Vector3& scale)
{
    MeshRenderer& renderer = MeshRenderer::Create(name, &parent, mesh, material);
    renderer.Object().SetLocal(position, Quaternion(1, 0, 0, 0), scale);
    return renderer;
}
}

Color RaiderVisual::FactionColor(RaiderFactionKind faction)
{
    // As an unsigned number a negative value becomes a huge one, so a single comparison catches
    // both ends of the range.
    const auto number = static_cast<std::size_t>(faction);
    return number < std::size(Colors) ? Colors[number] : Color(1, 0, 0, 1);
}

void RaiderVisual::Configure(const WorldGrid* grid, RaiderFactionKind faction, int appearanceSeed,
                             const Vector3& offset)
{
    world = grid;
    aside = offset;
    // Otherwise the first Show would measure a step from the origin and let a standing raider walk
    // for a frame.
    lastPosition = Object().Position();

    figure = &SceneObject::Create("Raider Character", &Object());
    figure->SetLocalScale(Vector3(FigureScale));
    rig = &figure->Add<SettlerVisualRig>();
    // Seeds wrap around.
    const auto number = static_cast<unsigned>(faction), seed = static_cast<unsigned>(appearanceSeed);
    // Unsigned arithmetic may overflow without harm, which int may not. Faction 2 with seed 10
    // gives 10 + 818 = 828, so the same seed leads to another number in each faction.
    rig->Configure(nullptr, static_cast<int>(seed + 409 * number));
    // Adds faction and seed and keeps the lowest bit: 2 + 10 gives 0, 2 + 11 gives 1. Consecutive
    // seeds alternate within a faction.
    rig->ConfigureExternalPresentation(true, static_cast<int>((number + seed) & 1));
    rig->SetSelected(false);
    DressUp(faction);
    CreateStatus(faction);
    // Sits on the raider's own object and not on the figure, so it stays where the raider is for
    // the game, even if the figure is drawn aside or lifted to the ground.
    Object().Add<CapsuleCollider>().Set({0, 0.82f, 0}, 1.55f, 0.3f);
}

// Everybody is built differently: the parts are fitted to chest and head.
void RaiderVisual::DressUp(RaiderFactionKind faction)
{
    const SceneObject *chest = rig->Chest(), *head = rig->Head();
    // Without a chest or a head there is nothing to measure, and the raider goes without the marks
    // of its faction; bar and label still follow.
    if (!chest || !head) return;
    const Vector3 middle = chest->LocalPosition(), size = chest->LocalScale();

    SceneObject& model = *rig->ModelRoot();
    Piece("Faction Tabard", model, BodyMeshes::Pack(),
          VantrethPalette::Material("RaiderTabard_" + RaiderFactionNames.Name(faction), FactionColor(faction)),
          middle + Vector3(0, -0.06f * size.y, -0.5f * size.z), {0.82f * size.x, 0.92f * size.y, 0.2f * size.z});
    if (faction == RaiderFactionKind::AshVeil)
    {
        // Open before the face. Hair would stick through it.
        for (const char* hair : {"Hair", "HairCap"}) head->Find(hair)->SetActive(false);
        // The hood reaches 1.25 head radii from its middle, which lies 0.38 radii back. So it ends
        // 0.87 radii ahead at that height, short of the face at one radius, and covers the head
        // behind.
        const float radius = rig->HeadRadius(), across = 2.5f * radius;
        Piece("Ash Hood", *rig->Head(), Mesh::Sphere(), VantrethPalette::Material("AshVeilHood", Hex("302C3B")),
              {0, 0.34f * radius, -0.38f * radius}, Vector3(across));
    }
    if (faction == RaiderFactionKind::IronDominion)
        Piece("Iron Shoulder Guard", model, BodyMeshes::Pack(),
              VantrethPalette::Material("DominionIron", Hex("6F7B7E")), middle + Vector3(0, 0.4f * size.y, 0),
              {1.3f * size.x, 0.24f * size.y, 1.08f * size.z});
}

// Needs the configured rig for its height. Back, fill and label are all children of one plate, so
// they keep their distances to each other however the status turns.
void RaiderVisual::CreateStatus(RaiderFactionKind faction)
{
    const Color color = FactionColor(faction);
    const float top = FigureScale * rig->WorldHeight();
    status = &SceneObject::Create("Raider Status", &Object());
    status->Add<BillboardLabel>();
    SceneObject& plate = SceneObject::Create("Plate", status.Get());
    plate.SetLocalPosition({0, 0, -Nearness});
    // The bar is 0.012 deep and the fill lies just as far ahead of the back. Their front faces
    // therefore never coincide, which would flicker. The fill has 0.7 of the thickness and leaves
    // a dark rim above and below.
    const auto bar = [&](const char* name, Material& material, float ahead, float thickness) -> SceneObject& {
        MeshRenderer& piece = Piece(name, plate, Mesh::Cube(), material, {0, 0, -ahead}, {BarWidth, thickness, 0.012f});
        piece.SetShadows(false, false);
        return piece.Object();
    };
    bar("Health Back", VantrethPalette::Material("RaiderHealthBack", Hex("241E1E")), 0, BarThickness);
    // No name may strike it through.
    plate.Add<StandingName>().Margin = {BarWidth / 2, BarThickness / 2};
    Material& fill = VantrethPalette::Material("RaiderHealth_" + RaiderFactionNames.Name(faction), color);
    fill.SetColor("_EmissionColor", color);
    fill.SetFloat("_EmissionStrength", 0.4f);
    healthFill = &bar("Health Fill", fill, 0.012f, 0.7f * BarThickness);

    // Dark colours could not be read from afar.
    nameLabel = &NameTag::Create(*status, "Faction Label", ToUpper(RaiderIncursionSystem::FactionName(faction)),
                                 {Blend(color, VantrethPalette::Cream, 0.4f), NameSize, BarThickness})
                     .Object();
    // Only a first place. Show sets it anew in each frame, with the offset and the height of the
    // ground.
    status->SetLocalPosition({0, top + BarAboveHead, 0});
}

float RaiderVisual::NameWidth() const
{
    // The label keeps half its size, hence the doubling. Before Configure, or without a
    // StandingName, the width is 0.
    const StandingName* const name = nameLabel ? nameLabel->Get<StandingName>() : nullptr;
    return name ? 2 * name->HalfSize().x : 0;
}

void RaiderVisual::Strike() { rig->TriggerExternalAttack(StrikeSeconds); }

void RaiderVisual::Show(const RaiderMotion& motion)
{
    // The height is masked out, so being lifted or lowered does not count as walking. The step is
    // that since the last call: with a limit of 1.5e-5 for its square, about 0.0039 units are
    // enough to walk.
    const Vector3 position = Object().Position(), step = (position - lastPosition) * Vector3(1, 0, 1);
    lastPosition = position;
    rig->SetExternalMovement(glm::dot(step, step) > LeastStepSquared);

    // Measured where the figure is seen, not where the object is. With the object at height 2 and
    // ground at 2.5 there, the figure rises by 0.5.
    const float ground = world ? world->GetTerrainSurfaceHeight(position + aside) - position.y : 0;
    // The offset is given in directions of the world, but the figure is a child of the object.
    // Undoing the object's rotation keeps the figure from circling around it when the raider
    // turns. The height is added unturned, which holds as long as the object turns about the
    // upright axis only.
    const Vector3 seen = glm::inverse(Object().Rotation()) * aside + Vector3(0, ground, 0);
    figure->SetLocalPosition(seen + Vector3(0, StandingHeight, 0));
    figure->SetLocalRotation(FromEuler(WindUpLean * motion.WindUp, 0, 0));
    status->SetLocalPosition(seen + Vector3(0, FigureScale * rig->WorldHeight() + BarAboveHead, 0));
    nameLabel->SetActive(motion.ShowsName);

    // Spares the work below while health stays the same. The field starts at -1, which no health
    // equals, so the first call gets through. Whatever has to happen in every frame belongs above
    // this line.
    if (motion.Health == shownHealth) return;
    shownHealth = motion.Health;
    // It shrinks towards its left end.
    const float width = BarWidth * Clamp01(motion.Health);
    const Vector3 place = healthFill->LocalPosition(), scale = healthFill->LocalScale();
    // At half health the width is 0.215 and the middle moves to -0.1075, so the left end stays at
    // -0.215, as with a full bar. Height and depth are kept, or the fill would sink into the back.
    healthFill->SetLocalPosition({(width - BarWidth) / 2, place.y, place.z});
    healthFill->SetLocalScale({width, scale.y, scale.z});
}
}
