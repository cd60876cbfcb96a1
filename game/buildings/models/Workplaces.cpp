/*
 * Builds six workplace models out of painted, scaled and turned parts, which it adds to the given
 * root; the methods return nothing. The front is towards negative z, where the doors, the
 * workbench and the kitchen hearth stand. Positions are mostly fixed numbers that fit each other,
 * so moving one part usually means moving those that touch it. Loops over a side of -1 and 1 make
 * mirrored pairs. Two parts of the research table are found again by name in ResearchTableVisual.
 */
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/models/Entrances.h"
#include "game/buildings/models/ModelParts.h"
#include "game/world/ResourceMeshes.h"

// The models of where people make, cook, heal and study.
namespace Vantreth
{
void BuildingSystem::CreateLumberCamp(SceneObject& root)
{
    constexpr Paint deck{"LumberCampTimber", Hex("977657"), Cover::Boards};
    constexpr Paint posts{"LumberCampPost", Hex("6B4A32")};
    constexpr Paint canvas{"LumberCampCanvas", Hex("A58F6C"), Cover::Canvas};
    constexpr Paint logs{"LumberCampLog", Hex("CFA06C")};
    constexpr Paint iron{"LumberCampIron", Hex("8B9695")};

    AddPart(root, "Work Deck", ModelMeshes::Slab(), deck, {0, 0.04f, 0}, {0.92f, 0.12f, 0.9f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Awning Post", Mesh::Cylinder(), posts, {0.4f * side, 0.46f, -0.02f}, {0.055f, 0.44f, 0.055f});
        AddPart(root, "Awning Post", Mesh::Cylinder(), posts, {0.4f * side, 0.41f, 0.4f}, {0.055f, 0.39f, 0.055f});
    }
    AddSlope(root, "Canvas Awning", canvas, {0, 0.87f, 0.19f}, {0.56f, 0.045f, 0.94f}, 10, 90);

    // The log mesh runs from -1 to 1 in height, so half the length is the right scale; the turn
    // about x lays it along z.
    const auto log = [&](float x, float y, float z, float length) {
        AddPart(root, "Cut Log", ModelMeshes::Log(), logs, {x, y, z}, {0.155f, length / 2, 0.155f}, {90, 0, 0});
    };
    log(-0.33f, 0.175f, -0.1f, 0.68f);
    log(-0.17f, 0.175f, -0.07f, 0.7f);
    log(-0.01f, 0.175f, -0.11f, 0.66f);
    // The upper two lie over the gaps: -0.25 is midway between -0.33 and -0.17, and -0.09 between
    // -0.17 and -0.01.
    log(-0.25f, 0.31f, -0.09f, 0.66f);
    log(-0.09f, 0.31f, -0.08f, 0.67f);

    // A block with an axe in it.
    AddPart(root, "Chopping Block", ModelMeshes::Log(), logs, {0.3f, 0.18f, -0.24f}, {0.2f, 0.1f, 0.2f});
    AddPart(root, "Axe Handle", Mesh::Cylinder(), posts, {0.35f, 0.38f, -0.24f}, {0.026f, 0.14f, 0.026f}, {0, 0, -28});
    // The block's top is at 0.18 + 0.1 = 0.28. The head's centre is only 0.02 above it, so its
    // tilted lower edge sinks into the wood; head and handle need the same tilt of -28 degrees.
    AddPart(root, "Axe Head", Mesh::Cube(), iron, {0.29f, 0.3f, -0.24f}, {0.11f, 0.06f, 0.03f}, {0, 0, -28});
}

void BuildingSystem::CreateQuarry(SceneObject& root)
{
    constexpr Paint pit{"QuarryPit", Hex("3A3F3C")};
    constexpr Paint stone{"QuarryStone", Hex("8B8F88")};
    constexpr Paint timber{"QuarryTimber", Hex("80603F")};
    constexpr Paint rope{"QuarryRope", Hex("C0A577")};
    constexpr Paint rubble{"QuarryRubble", Hex("858B87")};

    AddPart(root, "Cut Stone Pit", ResourceMeshes::AngularStone(), rubble, {0, -0.01f, 0}, {1.1f, 0.13f, 1.24f});
    // Smaller than the rubble and 0.015 higher, so the dark floor shows and the rubble remains as
    // a rim around it.
    AddPart(root, "Cut Stone Pit Floor", ResourceMeshes::AngularStone(), pit, {0, 0.005f, 0}, {0.84f, 0.13f, 0.94f},
            {0, 40, 0});
    const Vector3 blocks[] = {{0.29f, 0.1f, 0.27f}, {0.31f, 0.1f, -0.2f}, {-0.27f, 0.1f, -0.26f}, {-0.3f, 0.1f, 0.24f}};
    for (int i = 0; i < 4; ++i)
        AddPart(root, "Stone Block", Mesh::Cube(), stone, blocks[i], {0.27f, 0.22f, 0.24f},
                {0, 27 * static_cast<float>(i), 0});
    // Rests on the first block: that one's top is at 0.1 + 0.11 = 0.21, and this one's underside
    // at 0.3 - 0.09 = 0.21.
    AddPart(root, "Stone Block", Mesh::Cube(), stone, {0.3f, 0.3f, 0.26f}, {0.2f, 0.18f, 0.19f}, {0, 34, 0});
    // On the rope, a hand above the pit.
    AddPart(root, "Hoisted Stone Block", Mesh::Cube(), stone, {0, 0.46f, 0}, {0.2f, 0.16f, 0.18f}, {0, 20, 0});
    AddPart(root, "Hoist Rope", Mesh::Cylinder(), rope, {0, 0.78f, 0}, {0.022f, 0.25f, 0.022f});
    const Vector3 chips[] = {
        {0.05f, 0.05f, 0.34f}, {-0.04f, 0.04f, -0.36f}, {0.12f, 0.04f, -0.33f}, {-0.14f, 0.05f, 0.3f}};
    // The turn comes from the chip's own x, so 0.05 gives 45 degrees and -0.14 gives -126. Moving
    // a chip sideways turns it, too.
    for (const Vector3& chip : chips)
        AddPart(root, "Stone Rubble", ResourceMeshes::AngularStone(), rubble, chip, Vector3(0.11f, 0.09f, 0.11f),
                {0, chip.x * 900, 0});

    for (const float side : {-1.0f, 1.0f})
    {
        // The sign of side mirrors the tilt: both posts lean inward at the top, and each brace
        // runs from its post up to the beam.
        AddPart(root, "Hoist Post", Mesh::Cylinder(), timber, {0.4f * side, 0.51f, 0}, {0.065f, 0.58f, 0.065f},
                {0, 0, 3 * side});
        AddPart(root, "Hoist Brace", Mesh::Cube(), timber, {0.3f * side, 0.94f, 0}, {0.22f, 0.04f, 0.04f},
                {0, 0, -45 * side});
    }
    AddPart(root, "Hoist Beam", Mesh::Cube(), timber, {0, 1.08f, 0}, {0.94f, 0.08f, 0.09f});
    AddPart(root, "Hoist Wheel", Mesh::Cylinder(), timber, {0, 1.02f, 0}, {0.14f, 0.03f, 0.14f}, {90, 0, 0});
}

void BuildingSystem::CreateWorkshop(SceneObject& root)
{
    constexpr Paint stone{"WorkshopStone", Hex("757770")};
    constexpr Paint walls{"WorkshopWalls", Hex("9B7A5C"), Cover::Boards};
    constexpr Paint roof{"WorkshopMetal", Hex("66716F"), Cover::Shingles};
    constexpr Paint trim{"WorkshopTrim", Hex("5F4635")};
    constexpr Paint door{"WorkshopDoor", Hex("6E5240"), Cover::Boards};
    constexpr Paint bench{"Workbench", Hex("775940")};
    constexpr Paint iron{"WorkshopAnvilIron", Hex("4A5252")};

    AddPart(root, "Workshop Footing", ModelMeshes::StonePlinth(), stone, {0, 0.03f, 0}, {0.9f, 0.18f, 0.82f});
    AddBody(root, "Workshop Body", "Workshop Walls", walls, {0, 0.44f, 0}, {0.86f, 0.68f, 0.78f});
    // The body reaches from 0.1 to 0.78; the gable wall is put at 0.775, a little under that top,
    // so no gap opens between them.
    AddPart(root, "Workshop Gable Wall", ModelMeshes::Gable(), walls, {0, 0.775f, 0}, {0.86f, 0.19f, 0.78f});
    CreateGabledRoof(root, "Workshop", 0.9f, 0.98f, 0.9f, roof, 0);

    // The door takes its place from EntranceOf and not from a number here, so door and frame move
    // with the entrance.
    const Entrance entrance = EntranceOf(BuildingKind::Workshop);
    AddDoor(root, "Workshop Door", door, {entrance.X, entrance.FloorY + 0.25f, -0.395f}, {0.25f, 0.5f, 0.03f});
    // The door's front is at -0.395 - 0.015 = -0.41, the frame's at -0.4025, so the door lies
    // before it and the frame shows only as an edge, 0.035 wide at each side.
    AddPart(root, "Workshop Door Frame", Mesh::Cube(), trim, {entrance.X, entrance.FloorY + 0.26f, -0.39f},
            {0.32f, 0.54f, 0.025f});
    // A window's place lies on the wall's face, 0.43 from the middle sideways or 0.39 in depth,
    // half of the body's size. The angle turns it outward: 0 at the front, 90 on the left, 180 at
    // the rear.
    AddWallWindow(root, "Workshop Window", {0.2f, 0.52f, -0.39f}, {0.22f, 0.2f}, 0, trim);
    AddWallWindow(root, "Workshop Side Window", {-0.43f, 0.5f, 0.04f}, {0.24f, 0.2f}, 90, trim);
    AddWallWindow(root, "Workshop Rear Window", {-0.16f, 0.5f, 0.39f}, {0.24f, 0.2f}, 180, trim);

    AddPart(root, "Workbench", Mesh::Cube(), bench, {0.21f, 0.25f, -0.5f}, {0.44f, 0.045f, 0.17f});
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, "Workbench Leg", Mesh::Cube(), trim, {0.21f + 0.17f * side, 0.11f, -0.5f}, {0.05f, 0.24f, 0.13f});
    // The bench's top is at 0.25 + 0.0225 = 0.2725 and the anvil starts at 0.27, so it sits
    // without a gap; the anvil's face overlaps it by 0.0025 in the same way.
    AddPart(root, "Anvil", Mesh::Cube(), iron, {0.26f, 0.3f, -0.5f}, {0.07f, 0.06f, 0.06f});
    AddPart(root, "Anvil Face", Mesh::Cube(), iron, {0.25f, 0.345f, -0.5f}, {0.17f, 0.035f, 0.075f});

    // The forge stands against the right wall, its pipe on top.
    AddPart(root, "Forge Chimney", Mesh::Cylinder(), iron, {0.27f, 1.22f, 0.2f}, {0.1f, 0.14f, 0.1f});
    // The stack spans 0.73 to 1.13, so its foot is hidden inside the body, which ends at 0.78, and
    // only the upper part stands out.
    AddPart(root, "Forge Chimney Stack", ModelMeshes::StoneStack(), stone, {0.27f, 0.93f, 0.2f}, {0.22f, 0.4f, 0.22f});
}

void BuildingSystem::CreateResearchTable(SceneObject& root)
{
    constexpr Paint top{"ResearchTableTimber", Hex("80583D"), Cover::Boards};
    constexpr Paint dark{"ResearchTableDarkTimber", Hex("4A342B")};
    constexpr Paint parchment{"ResearchParchment", Hex("B8A880")};
    constexpr Paint ink{"ResearchInk", Hex("26313A")};
    constexpr Paint brass{"ResearchBrass", Hex("B9823C")};
    constexpr Paint glow{"ResearchStudyGlow", Hex("F2B34F")};
    constexpr Paint globe{"ResearchGlobe", Hex("4E7F86")};

    AddPart(root, "Research Table Top", ModelMeshes::Slab(), top, {0, 0.57f, 0}, {0.92f, 0.08f, 0.58f});
    for (const float x : {-0.38f, 0.38f})
        for (const float z : {-0.21f, 0.21f})
            AddPart(root, "Research Table Leg", Mesh::Cube(), dark, {x, 0.26f, z}, {0.08f, 0.56f, 0.08f});
    AddPart(root, "Map Shelf", Mesh::Cube(), dark, {0, 0.2f, 0}, {0.74f, 0.05f, 0.4f});

    // The pages are 0.26 wide with centres at -0.17 and 0.09, so they meet at -0.04; the tilt
    // raises their outer edges.
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, side < 0 ? "Open Book Left Page" : "Open Book Right Page", Mesh::Cube(), parchment,
                {0.13f * side - 0.04f, 0.633f, -0.06f}, {0.26f, 0.025f, 0.32f}, {0, 0, 5 * side});
    // The lines follow the left page: 0.0875 is the slope of 5 degrees, and -0.17 the page's
    // middle. At x = -0.25 a line lies 0.007 higher than there, at -0.09 as much lower.
    for (const float x : {-0.25f, -0.17f, -0.09f})
        AddPart(root, "Ink Line", Mesh::Cube(), ink, {x, 0.644f - 0.0875f * (x + 0.17f), -0.06f},
                {0.02f, 0.008f, 0.23f}, {0, 0, -5});
    AddPart(root, "Inkwell", Mesh::Cylinder(), ink, {0.34f, 0.645f, -0.14f}, {0.07f, 0.035f, 0.07f});
    // ResearchTableVisual looks for this exact name, and for Study Glow below, and takes the pose
    // it finds as the rest pose. With either renamed, neither part would move.
    AddPart(root, "Research Quill", Mesh::Cube(), parchment, {0.38f, 0.77f, -0.14f}, {0.02f, 0.28f, 0.05f},
            {12, 0, -28});
    AddPart(root, "Study Lantern Base", Mesh::Cylinder(), brass, {-0.36f, 0.635f, 0.17f}, {0.1f, 0.025f, 0.1f});
    AddPart(root, "Study Glow", Mesh::Sphere(), glow, {-0.36f, 0.72f, 0.17f}, {0.09f, 0.13f, 0.09f});
    AddPart(root, "Research Globe", Mesh::Sphere(), globe, {0.26f, 0.74f, 0.16f}, {0.17f, 0.17f, 0.17f});
    AddPart(root, "Research Globe Stand", Mesh::Cylinder(), brass, {0.26f, 0.63f, 0.16f}, {0.1f, 0.02f, 0.1f});
    for (const float z : {-0.08f, 0.0f, 0.09f})
        AddPart(root, "Rolled Map", Mesh::Cylinder(), parchment, {0.02f * z, 0.255f, z}, {0.06f, 0.3f, 0.06f},
                {0, 0, 90});
}

void BuildingSystem::CreateKitchen(SceneObject& root)
{
    constexpr Paint stone{"KitchenHearth", Hex("7B776E")};
    constexpr Paint walls{"KitchenTimber", Hex("A37C58"), Cover::Boards};
    constexpr Paint posts{"KitchenPost", Hex("6C4B33")};
    constexpr Paint table{"KitchenTable", Hex("7A5A40")};
    constexpr Paint roof{"KitchenRoof", Hex("A8623F"), Cover::Shingles};
    constexpr Paint copper{"KitchenCopper", Hex("C27A48")};
    constexpr Paint stew{"KitchenStew", Hex("8E5A33")};
    constexpr Paint dark{"ShelterDoorway", Hex("241B16")};

    AddPart(root, "Kitchen Foundation", ModelMeshes::StonePlinth(), stone, {0, 0.02f, 0}, {0.96f, 0.18f, 0.92f});
    // The walls stop at z = -0.15 while the foundation goes on to -0.46, which leaves room for the
    // hearth and the table under the canopy.
    AddPart(root, "Kitchen Walls", ModelMeshes::Wall(), walls, {0, 0.42f, 0.14f}, {0.84f, 0.64f, 0.58f});
    // It rises to the front, so that cooks see the sky.
    AddSlope(root, "Serving Canopy", roof, {0, 0.79f, 0.11f}, {0.78f, 0.08f, 1.0f}, 12, 90);
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, "Canopy Post", Mesh::Cylinder(), posts, {0.44f * side, 0.46f, -0.24f}, {0.055f, 0.37f, 0.055f});

    AddPart(root, "Stone Hearth", ModelMeshes::StoneStack(), stone, {-0.27f, 0.26f, -0.31f}, {0.36f, 0.34f, 0.26f});
    AddPart(root, "Copper Cooking Pot", Mesh::Cylinder(), copper, {-0.27f, 0.48f, -0.31f}, {0.2f, 0.06f, 0.2f});
    AddPart(root, "Stew", Mesh::Cylinder(), stew, {-0.27f, 0.535f, -0.31f}, {0.16f, 0.01f, 0.16f});
    AddPart(root, "Serving Table", Mesh::Cube(), table, {0.27f, 0.37f, -0.36f}, {0.38f, 0.045f, 0.2f});
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, "Serving Table Leg", Mesh::Cube(), posts, {0.27f + 0.15f * side, 0.22f, -0.36f},
                {0.045f, 0.28f, 0.14f});

    AddPart(root, "Kitchen Chimney", ModelMeshes::StoneStack(), stone, {-0.26f, 0.94f, 0.28f}, {0.24f, 0.56f, 0.22f});
    AddPart(root, "Kitchen Chimney Cap", Mesh::Cube(), stone, {-0.26f, 1.235f, 0.28f}, {0.27f, 0.04f, 0.25f});
    // Its middle lies level with the cap's top at 1.255, so a dark plate shows 0.006 above it,
    // with the cap as a rim.
    AddPart(root, "Kitchen Chimney Flue", Mesh::Cube(), dark, {-0.26f, 1.255f, 0.28f}, {0.17f, 0.012f, 0.15f});
    AddWallWindow(root, "Kitchen Wall Window", {0.17f, 0.46f, 0.43f}, {0.24f, 0.2f}, 180, posts);
    for (const float side : {-1.0f, 1.0f})
        AddWallWindow(root, "Kitchen Wall Window", {0.42f * side, 0.46f, 0.12f}, {0.22f, 0.2f}, side < 0 ? 90 : 270,
                      posts);
}

void BuildingSystem::CreateClinic(SceneObject& root)
{
    constexpr Paint deck{"ClinicTimber", Hex("8C7760"), Cover::Boards};
    constexpr Paint timber{"ClinicPost", Hex("6A5644")};
    constexpr Paint canvas{"ClinicCanvas", Hex("D2CCB8"), Cover::Canvas};
    constexpr Paint roof{"ClinicRoof", Hex("86A096"), Cover::Shingles};
    constexpr Paint cross{"ClinicCross", Hex("B7564E")};
    constexpr Paint linen{"ClinicLinen", Hex("B4AF9F")};

    AddPart(root, "Clinic Deck", ModelMeshes::Slab(), deck, {0, 0.045f, 0}, {0.95f, 0.13f, 0.92f});
    AddPart(root, "Clinic Canvas Walls", ModelMeshes::Wall(), canvas, {0, 0.43f, 0.08f}, {0.82f, 0.65f, 0.68f});
    AddPart(root, "Clinic Gable Wall", ModelMeshes::Gable(), canvas, {0, 0.745f, 0.08f}, {0.82f, 0.18f, 0.68f});
    // The last number is the z of the walls' middle, 0.08 here and 0 for the workshop; the roof
    // must follow the walls when they move.
    CreateGabledRoof(root, "Clinic", 0.86f, 0.96f, 0.8f, roof, 0.08f);

    const Entrance entrance = EntranceOf(BuildingKind::Clinic);
    AddDoor(root, "Clinic Door", deck, {entrance.X, 0.355f, -0.268f}, {0.22f, 0.49f, 0.025f});
    AddPart(root, "Medical Cross Vertical", Mesh::Cube(), cross, {0.18f, 0.565f, -0.266f}, {0.085f, 0.28f, 0.024f});
    // Thinner and set a little further back than the upright bar: the fronts lie at -0.275 and
    // -0.278, so the two don't share a plane and flicker where they cross.
    AddPart(root, "Medical Cross Horizontal", Mesh::Cube(), cross, {0.18f, 0.565f, -0.265f}, {0.28f, 0.085f, 0.02f});
    // Seen from every side of the town.
    for (const float side : {-1.0f, 1.0f})
    {
        const Vector3 middle(0.245f * side, 0.898f, 0.08f), lean(0, 0, -24 * side);
        // All three plates share a centre, so thickness decides what is seen: the linen at 0.012
        // lies lowest, the bars at 0.024 and 0.022 rise above it, and the difference between the
        // bars keeps them from flickering where they cross.
        AddPart(root, "Clinic Roof Cross", Mesh::Cube(), linen, middle, {0.33f, 0.012f, 0.33f}, lean);
        AddPart(root, "Clinic Roof Cross", Mesh::Cube(), cross, middle, {0.27f, 0.024f, 0.09f}, lean);
        AddPart(root, "Clinic Roof Cross", Mesh::Cube(), cross, middle, {0.09f, 0.022f, 0.27f}, lean);
    }

    AddWallWindow(root, "Clinic Wall Window", {0, 0.44f, 0.42f}, {0.26f, 0.22f}, 180, timber);
    for (const float side : {-1.0f, 1.0f})
        AddWallWindow(root, "Clinic Wall Window", {0.41f * side, 0.44f, 0.1f}, {0.24f, 0.22f}, side < 0 ? 90 : 270,
                      timber);

    AddPart(root, "Clinic Cot", Mesh::Cube(), linen, {0.22f, 0.2f, -0.355f}, {0.36f, 0.06f, 0.17f});
    AddPart(root, "Clinic Cot Frame", Mesh::Cube(), timber, {0.22f, 0.14f, -0.355f}, {0.39f, 0.07f, 0.19f});
    AddPart(root, "Clinic Cot Pillow", Mesh::Cube(), linen, {0.34f, 0.24f, -0.355f}, {0.1f, 0.035f, 0.14f});
    AddPart(root, "Medicine Chest", Mesh::Cube(), timber, {-0.385f, 0.2f, -0.37f}, {0.13f, 0.2f, 0.15f});
}
}
