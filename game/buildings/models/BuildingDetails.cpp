/*
 * Adds the extras of single kinds as parts at fixed places in the model's own space, where the
 * front lies towards negative z. BuildingAmbientVisual::Configure calls the shelter's porch before
 * it gathers the windows and the other methods afterwards, so the porch lantern changes with the
 * windows and nothing else made here does. Most parts are made and then left alone. The exceptions
 * are the lantern's glow, the watch banner, which OnUpdate turns, and the shelter's canopy, which
 * may be repainted by its name.
 */
#include "engine/math/Rotation.h"
#include "game/buildings/models/BuildingAmbientVisual.h"
#include "game/buildings/models/Entrances.h"
#include "game/buildings/models/ModelParts.h"

// What single kinds have beside their model: a porch, tools, lanterns, a scarecrow, a banner.
namespace Vantreth
{
// The mat and the canopy take their x from the entrance, so they follow the door when it moves;
// the lantern has a fixed place. PersonalizeShelter later looks for "Shelter Entry Canopy", so
// that name must stay the same in both places.
void BuildingAmbientVisual::CreateShelterPorchIdentity()
{
    constexpr Paint mat{"ShelterWelcomeMat", Hex("A0654C")};
    constexpr Paint iron{"ShelterLanternIron", Hex("343D39")};
    constexpr Paint roof{"ShelterCanopyRoof", Hex("7C4C3E"), Cover::Shingles};
    constexpr Paint timber{"ShelterCanopyTimber", Hex("5D402D")};
    const Entrance entrance = EntranceOf(BuildingKind::Shelter);

    AddPart(Object(), "Shelter Welcome Mat", Mesh::Cube(), mat, {entrance.X, 0.085f, entrance.EdgeZ - 0.075f},
            {0.3f, 0.016f, 0.12f});
    // The quarter turn lays the 0.5 along the front and lets the 0.3 reach outwards. The posts,
    // 0.21 to each side of the door, therefore stand below its ends.
    AddPart(Object(), "Shelter Entry Canopy", ModelMeshes::SmallSlab(), roof, {entrance.X, 0.71f, -0.52f},
            {0.3f, 0.05f, 0.5f}, {0, -90, 14});
    for (const float side : {-1.0f, 1.0f})
        AddPart(Object(), "Shelter Canopy Post", Mesh::Cube(), timber, {entrance.X + 0.21f * side, 0.33f, -0.63f},
                {0.045f, 0.68f, 0.045f});
    // On the corner post, which always stands.
    const Vector3 lantern(0.415f, 0.52f, -0.51f);
    AddPart(Object(), "Shelter Lantern Bracket", Mesh::Cube(), iron, lantern + Vector3(0, 0.07f, 0.04f),
            {0.022f, 0.022f, 0.13f});
    AddPart(Object(), "Shelter Lantern Frame", Mesh::Cylinder(), iron, lantern + Vector3(0, 0.05f, 0),
            {0.07f, 0.012f, 0.07f});
    // The word "Window" in the name is what gets this part gathered and lit at night. Bracket and
    // frame must not have it, or the iron would glow too.
    AddPart(Object(), "Window Porch Lantern Glow", Mesh::Sphere(), DayWindow, lantern, {0.065f, 0.09f, 0.065f});
}

void BuildingAmbientVisual::CreateShelterWindowPlanter()
{
    constexpr Paint timber{"ShelterPlanterTimber", Hex("795039")};
    constexpr Paint soil{"ShelterPlanterSoil", Hex("49372D")};
    constexpr Paint leaf{"ShelterPlanterLeaf", Hex("5F8156")};
    constexpr Paint blossom{"ShelterPlanterBlossom", Hex("D9A063")};
    const Vector3 place(0.235f, 0.27f, -0.455f);
    // The box spans the heights 0.23 to 0.31. The legs, 0.31 long around a middle of 0.15, reach
    // from just below the ground to 0.305 and so end inside it.
    AddPart(Object(), "Shelter Window Planter", Mesh::Cube(), timber, place, {0.27f, 0.08f, 0.09f});
    // It carries the soil also while the box makes way with the window.
    for (const float x : {-0.1f, 0.1f})
        AddPart(Object(), "Shelter Planter Leg", Mesh::Cube(), timber, place + Vector3(x, -0.12f, 0),
                {0.03f, 0.31f, 0.05f});
    AddPart(Object(), "Shelter Planter Soil", Mesh::Cube(), soil, place + Vector3(0, 0.036f, 0),
            {0.24f, 0.018f, 0.065f});
    for (const float x : {-0.08f, 0.0f, 0.08f})
    {
        AddPart(Object(), "Shelter Planter Leaves", Mesh::Sphere(), leaf, place + Vector3(x, 0.065f, 0),
                {0.09f, 0.075f, 0.07f});
        // Blossoms stand on the two outer bunches. Comparing with zero is exact here, since the
        // list holds a literal 0.
        if (x != 0)
            AddPart(Object(), "Shelter Planter Blossom", Mesh::Sphere(), blossom, place + Vector3(x, 0.1f, -0.01f),
                    Vector3(0.04f));
    }
}

void BuildingAmbientVisual::CreateWorkshopRoofHardware()
{
    constexpr Paint iron{"WorkshopRoofHardware", Hex("434F4E")};
    constexpr Paint copper{"WorkshopVentCopper", Hex("A76542")};
    AddPart(Object(), "Workshop Roof Ridge Cap", Mesh::Cube(), iron, {0, 1.045f, 0}, {0.09f, 0.065f, 0.94f});
    // The sign of the side mirrors the tilt as well as the place, so that both edges fall away
    // from the ridge.
    for (const float side : {-1.0f, 1.0f})
        AddPart(Object(), "Workshop Crafted Roof Edge", Mesh::Cube(), iron, {0.475f * side, 0.787f, 0},
                {0.05f, 0.06f, 0.93f}, {0, 0, -24 * side});
    // From the forge up through the roof.
    AddPart(Object(), "Workshop Vent Pipe", Mesh::Cylinder(), iron, {-0.22f, 0.62f, 0.12f}, {0.05f, 0.52f, 0.05f});
    // Pipe, vent and cap share x -0.22 and z 0.12 and are stacked by height alone; moving one
    // means moving all three.
    AddPart(Object(), "Workshop Capped Roof Vent", Mesh::Cylinder(), copper, {-0.22f, 1.02f, 0.12f},
            {0.085f, 0.12f, 0.085f});
    AddPart(Object(), "Workshop Vent Cap", Mesh::Cylinder(), iron, {-0.22f, 1.15f, 0.12f}, {0.13f, 0.018f, 0.13f});
}

void BuildingAmbientVisual::CreateKitchenServingDetails()
{
    constexpr Paint timber{"KitchenServingTrim", Hex("5B4030")};
    constexpr Paint copper{"KitchenHangingCopper", Hex("C17848")};
    AddPart(Object(), "Kitchen Canopy Fascia", Mesh::Cube(), timber, {0, 0.85f, -0.285f}, {1.02f, 0.07f, 0.04f});
    // The rail runs from x 0 to 0.4. The three utensils at 0.09, 0.2 and 0.31 hang within it, each
    // with its handle below the rail and its bowl below the handle, so their x, y and z must
    // follow the rail's.
    AddPart(Object(), "Kitchen Utensil Rail", Mesh::Cube(), timber, {0.2f, 0.68f, -0.2f}, {0.4f, 0.035f, 0.03f});
    for (const float x : {0.09f, 0.2f, 0.31f})
    {
        AddPart(Object(), "Kitchen Hanging Utensil", Mesh::Cylinder(), copper, {x, 0.61f, -0.2f},
                {0.02f, 0.06f, 0.02f});
        AddPart(Object(), "Kitchen Utensil Bowl", Mesh::Sphere(), copper, {x, 0.53f, -0.2f}, {0.07f, 0.065f, 0.03f});
    }
}

void BuildingAmbientVisual::CreateClinicRoofCraftsmanship()
{
    constexpr Paint trim{"ClinicCraftedRoofTrim", Hex("66807A")};
    constexpr Paint seam{"ClinicCanvasSeam", Hex("AAA795")};
    // The roof is centred on z 0.08, not 0, because the clinic's corner posts stand at -0.265 and
    // 0.425, whose middle is 0.08.
    AddPart(Object(), "Clinic Roof Ridge Cap", Mesh::Cube(), trim, {0, 1.0f, 0.08f}, {0.09f, 0.06f, 0.84f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(Object(), "Clinic Bound Roof Edge", Mesh::Cube(), trim, {0.465f * side, 0.75f, 0.08f},
                {0.045f, 0.055f, 0.83f}, {0, 0, -24 * side});
        AddPart(Object(), "Clinic Canvas Seam", Mesh::Cube(), seam, {0.34f * side, 0.42f, -0.263f},
                {0.02f, 0.58f, 0.014f});
    }
}

// These glow by day and night alike: they are made after the windows were gathered, and their
// names lack the word as well. Their x of 0.415 is the half width of the clinic's corner posts.
// The hooks run from z -0.345 to -0.275 and so enter the posts, whose front face is at -0.295.
void BuildingAmbientVisual::CreateClinicLanterns()
{
    constexpr Paint glow{"ClinicLanternGlow", Hex("EEC46A")};
    constexpr Paint iron{"ShelterLanternIron", Hex("343D39")};
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(Object(), "Clinic Lantern", Mesh::Sphere(), glow, {0.415f * side, 0.6f, -0.33f}, Vector3(0.075f));
        AddPart(Object(), "Clinic Lantern Hook", Mesh::Cube(), iron, {0.415f * side, 0.645f, -0.31f},
                {0.02f, 0.02f, 0.07f});
    }
}

void BuildingAmbientVisual::CreateStockpileMarker()
{
    constexpr Paint post{"StockpileSignPost", Hex("6F4A31")};
    constexpr Paint board{"StockpileSignBoard", Hex("B0845A")};
    // At the front right corner, since the family's sign already stands at the front left. The
    // board lies 0.025 before the middle of the post.
    AddPart(Object(), "Stockpile Sign Post", Mesh::Cylinder(), post, {0.47f, 0.37f, -0.49f}, {0.04f, 0.4f, 0.04f});
    AddPart(Object(), "Stockpile Sign", Mesh::Cube(), board, {0.47f, 0.66f, -0.515f}, {0.32f, 0.18f, 0.03f},
            {0, 0, -3});
}

void BuildingAmbientVisual::CreateFarmDetails()
{
    constexpr Paint timber{"FarmScarecrowTimber", Hex("765037")};
    constexpr Paint cloth{"FarmScarecrowCloth", Hex("B56F45")};
    constexpr Paint straw{"FarmScarecrowHead", Hex("C8A66E")};
    constexpr Paint hat{"FarmScarecrowHat", Hex("8C6B3F")};
    // An object of its own lets the whole figure be placed and turned by -12 degrees at once,
    // while its parts are measured from the foot of its post.
    SceneObject& scarecrow = SceneObject::Create("Farm Scarecrow", &Object());
    scarecrow.SetLocal({0.24f, 0, 0.4f}, FromEuler(0, -12, 0), {1, 1, 1});
    AddPart(scarecrow, "Scarecrow Post", Mesh::Cylinder(), timber, {0, 0.36f, 0}, {0.035f, 0.4f, 0.035f});
    AddPart(scarecrow, "Scarecrow Arms", Mesh::Cube(), timber, {0, 0.58f, 0}, {0.46f, 0.035f, 0.035f}, {0, 0, 4});
    AddPart(scarecrow, "Scarecrow Coat", Mesh::Cube(), cloth, {0, 0.5f, 0}, {0.22f, 0.27f, 0.09f});
    AddPart(scarecrow, "Scarecrow Head", Mesh::Sphere(), straw, {0, 0.72f, 0}, Vector3(0.14f));
    // Brim and crown are two cylinders with the same tilt; change both together, or the hat comes
    // apart.
    AddPart(scarecrow, "Scarecrow Hat", Mesh::Cylinder(), hat, {0, 0.77f, 0}, {0.24f, 0.01f, 0.24f}, {6, 0, 5});
    AddPart(scarecrow, "Scarecrow Hat", Mesh::Cylinder(), hat, {0, 0.81f, 0}, {0.12f, 0.04f, 0.12f}, {6, 0, 5});
}

void BuildingAmbientVisual::CreateWatchBanner()
{
    constexpr Paint mast{"WatchBannerMast", Hex("6E4B32")};
    constexpr Paint cloth{"WatchBannerCloth", Hex("C4873B")};
    constexpr Paint mark{"WatchBannerMark", Hex("F0D28A")};
    // Up through the roof, from the platform on which it stands.
    AddPart(Object(), "Watch Banner Mast", Mesh::Cylinder(), mast, {0, 1.66f, 0}, {0.035f, 0.63f, 0.035f});
    // Beside the mast, whose own stretch would bend it.
    banner = &SceneObject::Create("Watch Banner", &Object());
    // This is the point around which OnUpdate turns the cloth. The pennant is centred at x 0.18
    // and 0.34 long, so it starts 0.01 from the mast and swings by that end instead of its middle.
    banner->SetLocalPosition({0, 2.15f, 0});
    AddPart(*banner, "Beacon Pennant", Mesh::Cube(), cloth, {0.18f, 0, 0}, {0.34f, 0.2f, 0.02f});
    // Deeper than the cloth, 0.03 against 0.02, so the mark shows on both sides.
    AddPart(*banner, "Pennant Mark", Mesh::Cube(), mark, {0.16f, 0, 0}, {0.055f, 0.12f, 0.03f});
}
}
