#include "game/buildings/models/BuildingAmbientVisual.h"

#include "engine/core/Time.h"
#include "engine/math/Rotation.h"
#include "game/buildings/models/Entrances.h"
#include "game/buildings/models/MobileAtmosphericVfx.h"
#include "game/buildings/models/ModelParts.h"
#include "game/root/VantrethGame.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/ResourceMeshes.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace Vantreth
{
namespace
{
constexpr double LightingRefreshSeconds = 0.65;

constexpr Paint DayWindow{"BuildingWindowDay", Hex("79A9B2")};
constexpr Paint NightWindow{"BuildingWindowWarm", Hex("F2B64B")};

constexpr const char* WindowWord = "window";
constexpr const char* ChimneyWord = "chimney";
}

void BuildingAmbientVisual::Configure(BuildingKind kind)
{
    const SceneObject* building = Object().Parent() ? Object().Parent() : &Object();
    animationOffset = static_cast<float>(std::abs(building->InstanceId() % 1000)) * 0.013f;

    // The porch has a lantern that is lit with the windows; the planter below the window is none.
    if (kind == BuildingKind::Shelter) CreateShelterPorchIdentity();
    for (MeshRenderer* part : Object().GetAll<MeshRenderer>(true))
        if (part->Object().LowerName().find(WindowWord) != std::string::npos) windows.push_back(part);
    if (const SceneObject* chimney = Object().FindContaining(ChimneyWord))
        if (const MeshRenderer* part = chimney->Get<MeshRenderer>()) CreateSmoke(*part);

    CreateCraftedBuildingIdentity(kind);
    isLit = false;
    RefreshLighting();
    SetUpdating(banner || !windows.empty());
}

void BuildingAmbientVisual::CreateCraftedBuildingIdentity(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::WoodenWall:
    case BuildingKind::SpikeTrap: return;
    case BuildingKind::Stockpile: CreateStockpileMarker(); break;
    case BuildingKind::Farm: CreateFarmDetails(); break;
    case BuildingKind::GuardTower: CreateWatchBanner(); break;
    case BuildingKind::Clinic: CreateClinicLanterns(); break;
    default: break;
    }
    CreateFrontierReadability(kind);
    CreateArchitecturalTrim(kind);
    if (kind == BuildingKind::Shelter) CreateShelterWindowPlanter();
    if (kind == BuildingKind::Workshop) CreateWorkshopRoofHardware();
    if (kind == BuildingKind::Kitchen) CreateKitchenServingDetails();
    if (kind == BuildingKind::Clinic) CreateClinicRoofCraftsmanship();
}

// ---- In play

// From the upper end of the chimney.
void BuildingAmbientVisual::CreateSmoke(const MeshRenderer& chimney)
{
    const Engine::Bounds& shape = chimney.Mesh()->Bounds();
    const Vector3 top = chimney.Object().PointToWorld({0, shape.Greatest.y, 0});
    MobileAtmosphericVfx::CreateSmokePlume(Object(), "Continuous Chimney Smoke", Object().PointToLocal(top), true);
}

void BuildingAmbientVisual::RefreshLighting()
{
    nextLightingRefresh = Time::Scaled() + LightingRefreshSeconds;
    const VantrethGame* game = VantrethGame::Instance();
    const bool isNight = game && game->Atmosphere && game->Atmosphere->IsNight();
    if (isNight == isLit) return;
    isLit = isNight;
    Engine::Material& light = MaterialOf(isNight ? NightWindow : DayWindow);
    for (MeshRenderer* window : windows) window->SetMaterial(&light);
}

void BuildingAmbientVisual::OnUpdate()
{
    if (banner)
    {
        const double time = Time::Scaled() + animationOffset;
        banner->SetLocalRotation(
            FromEuler(0, 7 * static_cast<float>(std::sin(1.4 * time)), 3 * static_cast<float>(std::sin(2.2 * time))));
    }
    if (Time::Scaled() >= nextLightingRefresh) RefreshLighting();
}

// ---- Signs and stones for all

namespace
{
Color FamilyColor(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::Shelter: return Hex("D5A347");
    case BuildingKind::Stockpile:
    case BuildingKind::Farm:
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
    case BuildingKind::Well: return Hex("66805D");
    case BuildingKind::GuardTower: return Hex("B95545");
    default: return Hex("547B86");
    }
}

const char* FamilyKey(BuildingKind kind)
{
    const Color color = FamilyColor(kind);
    return color == Hex("D5A347")   ? "FrontierWayfinding_Gold"
           : color == Hex("66805D") ? "FrontierWayfinding_Green"
           : color == Hex("B95545") ? "FrontierWayfinding_Red"
                                    : "FrontierWayfinding_Blue";
}

// At the front left corner, beside what stands there.
Vector3 SignPlace(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::WoodenGate: return {-0.57f, 0, -0.13f};
    case BuildingKind::GuardTower: return {-0.5f, 0, -0.46f};
    case BuildingKind::ClanTownHall: return {-0.6f, 0, -0.58f};
    case BuildingKind::Hearth: return {-0.56f, 0, -0.5f};
    default: return {-0.49f, 0, -0.52f};
    }
}

// Half the width and depth of the floor, and where its middle lies.
struct Floor
{
    float X;
    float Z;
    float Middle = 0;
};

const Floor* FloorWithCorners(BuildingKind kind)
{
    static constexpr Floor shelter{0.43f, 0.41f}, workshop{0.43f, 0.39f}, deck{0.45f, 0.43f}, tower{0.34f, 0.34f},
        hall{0.59f, 0.47f, 0.02f}, other{0.39f, 0.37f};
    switch (kind)
    {
    case BuildingKind::Shelter: return &shelter;
    case BuildingKind::Workshop: return &workshop;
    case BuildingKind::Kitchen:
    case BuildingKind::Clinic: return &deck;
    case BuildingKind::GuardTower: return &tower;
    case BuildingKind::ClanTownHall: return &hall;
    case BuildingKind::Stockpile:
    case BuildingKind::Farm:
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
    case BuildingKind::Well:
    case BuildingKind::Hearth:
    case BuildingKind::Bedroll:
    case BuildingKind::DiningTable:
    case BuildingKind::ResearchTable:
    case BuildingKind::WoodenGate:
    case BuildingKind::WoodenWall:
    case BuildingKind::SpikeTrap: return nullptr;
    }
    return &other;
}
}

void BuildingAmbientVisual::CreateFoundationCorners(BuildingKind kind)
{
    constexpr Paint stone{"FrontierFoundationStone", Hex("7A7B73")};
    const Floor* floor = FloorWithCorners(kind);
    if (!floor) return;
    for (const float x : {-1.0f, 1.0f})
        for (const float z : {-1.0f, 1.0f})
            AddPart(Object(), "Foundation Corner", ResourceMeshes::AngularStone(), stone,
                    {floor->X * x, 0.07f, floor->Middle + floor->Z * z}, {0.2f, 0.21f, 0.21f},
                    {0, 8 * (x + z) + 70 * x, 0});
}

void BuildingAmbientVisual::CreateFrontierReadability(BuildingKind kind)
{
    constexpr Paint postPaint{"FrontierWayfindingPost", Hex("6B4932")};
    constexpr Paint boardPaint{"FrontierWayfindingBoard", Hex("C7A67C")};
    const Paint mark{FamilyKey(kind), FamilyColor(kind)};
    CreateFoundationCorners(kind);

    SceneObject& sign = SceneObject::Create("Frontier Wayfinding Sign", &Object());
    sign.SetLocalPosition(SignPlace(kind));
    AddPart(sign, "Sign Post", Mesh::Cylinder(), postPaint, {0, 0.2f, 0.005f}, {0.035f, 0.24f, 0.035f});
    AddPart(sign, "Painted Sign Board", Mesh::Cube(), boardPaint, {0, 0.4f, -0.015f}, {0.24f, 0.16f, 0.05f}, {0, 0, 2});
    // They reach through the board, so that its back tells as much.
    const auto add = [&](const char* name, float x, float depth, const Vector2& size, float turn) {
        AddPart(sign, name, Mesh::Cube(), mark, {x, 0.4f, -0.015f}, {size, depth}, {0, 0, turn});
    };
    constexpr float front = 0.064f;
    switch (kind)
    {
    case BuildingKind::GuardTower: add("Defense Mark", 0, front, {0.075f, 0.075f}, 45); break;
    case BuildingKind::Shelter:
        add("Shelter Mark", -0.036f, front, {0.1f, 0.028f}, 32);
        add("Shelter Mark", 0.036f, front + 0.002f, {0.1f, 0.028f}, -32);
        break;
    case BuildingKind::Stockpile:
    case BuildingKind::Farm:
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
    case BuildingKind::Well:
        for (const float x : {-0.035f, 0.035f}) add("Resource Mark", x, front, {0.035f, 0.12f}, 0);
        break;
    default:
        add("Service Mark Vertical", 0, front, {0.035f, 0.12f}, 0);
        add("Service Mark Horizontal", 0, front + 0.002f, {0.12f, 0.035f}, 0);
    }
}

// Step, corner posts and a beam across the front.
void BuildingAmbientVisual::CreateArchitecturalTrim(BuildingKind kind)
{
    struct Frame
    {
        float HalfWidth;
        float FrontZ;
        float RearZ;
        float Below;
        float Above;
    };
    Frame frame{};
    switch (kind)
    {
    case BuildingKind::Shelter: frame = {0.415f, -0.395f, 0.395f, 0.12f, 0.72f}; break;
    case BuildingKind::Workshop: frame = {0.435f, -0.395f, 0.395f, 0.1f, 0.74f}; break;
    case BuildingKind::Kitchen: frame = {0.425f, -0.155f, 0.435f, 0.1f, 0.68f}; break;
    case BuildingKind::Clinic: frame = {0.415f, -0.265f, 0.425f, 0.1f, 0.71f}; break;
    default: return;
    }
    constexpr Paint stone{"BuildingFacadeStone", Hex("7C807A")};
    constexpr Paint timber{"BuildingFacadeTimber", Hex("6D4C34")};
    const Entrance entrance = EntranceOf(kind);
    AddPart(Object(), "Front Step", Mesh::Cube(), stone, {entrance.X, 0.025f, entrance.EdgeZ - 0.07f},
            {0.42f, 0.11f, 0.17f});
    const float middle = (frame.Below + frame.Above) / 2, height = frame.Above - frame.Below;
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(Object(), "Front Corner Post", Mesh::Cube(), timber, {frame.HalfWidth * side, middle, frame.FrontZ},
                {0.06f, height, 0.06f});
        AddPart(Object(), "Rear Corner Post", Mesh::Cube(), timber, {frame.HalfWidth * side, middle, frame.RearZ},
                {0.06f, height, 0.06f});
    }
    AddPart(Object(), "Front Cross Beam", Mesh::Cube(), timber, {0, frame.Above + 0.015f, frame.FrontZ - 0.005f},
            {frame.HalfWidth * 2 + 0.02f, 0.055f, 0.055f});
    AddPart(Object(), "Rear Cross Beam", Mesh::Cube(), timber, {0, frame.Above + 0.015f, frame.RearZ + 0.005f},
            {frame.HalfWidth * 2 + 0.02f, 0.055f, 0.055f});
}

// ---- The details of each kind

void BuildingAmbientVisual::CreateShelterPorchIdentity()
{
    constexpr Paint mat{"ShelterWelcomeMat", Hex("A0654C")};
    constexpr Paint iron{"ShelterLanternIron", Hex("343D39")};
    constexpr Paint roof{"ShelterCanopyRoof", Hex("7C4C3E"), Cover::Shingles};
    constexpr Paint timber{"ShelterCanopyTimber", Hex("5D402D")};
    const Entrance entrance = EntranceOf(BuildingKind::Shelter);

    AddPart(Object(), "Shelter Welcome Mat", Mesh::Cube(), mat, {entrance.X, 0.085f, entrance.EdgeZ - 0.075f},
            {0.3f, 0.016f, 0.12f});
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
    AddPart(Object(), "Window Porch Lantern Glow", Mesh::Sphere(), DayWindow, lantern, {0.065f, 0.09f, 0.065f});
}

void BuildingAmbientVisual::CreateShelterWindowPlanter()
{
    constexpr Paint timber{"ShelterPlanterTimber", Hex("795039")};
    constexpr Paint soil{"ShelterPlanterSoil", Hex("49372D")};
    constexpr Paint leaf{"ShelterPlanterLeaf", Hex("5F8156")};
    constexpr Paint blossom{"ShelterPlanterBlossom", Hex("D9A063")};
    const Vector3 place(0.235f, 0.27f, -0.455f);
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
    for (const float side : {-1.0f, 1.0f})
        AddPart(Object(), "Workshop Crafted Roof Edge", Mesh::Cube(), iron, {0.475f * side, 0.787f, 0},
                {0.05f, 0.06f, 0.93f}, {0, 0, -24 * side});
    AddPart(Object(), "Workshop Capped Roof Vent", Mesh::Cylinder(), copper, {-0.22f, 1.02f, 0.12f},
            {0.085f, 0.12f, 0.085f});
    AddPart(Object(), "Workshop Roof Vent Cap", Mesh::Cylinder(), iron, {-0.22f, 1.15f, 0.12f}, {0.13f, 0.018f, 0.13f});
}

void BuildingAmbientVisual::CreateKitchenServingDetails()
{
    constexpr Paint timber{"KitchenServingTrim", Hex("5B4030")};
    constexpr Paint copper{"KitchenHangingCopper", Hex("C17848")};
    AddPart(Object(), "Kitchen Canopy Fascia", Mesh::Cube(), timber, {0, 0.85f, -0.285f}, {1.02f, 0.07f, 0.04f});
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
    AddPart(Object(), "Clinic Roof Ridge Cap", Mesh::Cube(), trim, {0, 1.0f, 0.08f}, {0.09f, 0.06f, 0.84f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(Object(), "Clinic Bound Roof Edge", Mesh::Cube(), trim, {0.465f * side, 0.75f, 0.08f},
                {0.045f, 0.055f, 0.83f}, {0, 0, -24 * side});
        AddPart(Object(), "Clinic Canvas Seam", Mesh::Cube(), seam, {0.34f * side, 0.42f, -0.263f},
                {0.02f, 0.58f, 0.014f});
    }
}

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
    SceneObject& scarecrow = SceneObject::Create("Farm Scarecrow", &Object());
    scarecrow.SetLocal({0.24f, 0, 0.4f}, FromEuler(0, -12, 0), {1, 1, 1});
    AddPart(scarecrow, "Scarecrow Post", Mesh::Cylinder(), timber, {0, 0.36f, 0}, {0.035f, 0.4f, 0.035f});
    AddPart(scarecrow, "Scarecrow Arms", Mesh::Cube(), timber, {0, 0.58f, 0}, {0.46f, 0.035f, 0.035f}, {0, 0, 4});
    AddPart(scarecrow, "Scarecrow Coat", Mesh::Cube(), cloth, {0, 0.5f, 0}, {0.22f, 0.27f, 0.09f});
    AddPart(scarecrow, "Scarecrow Head", Mesh::Sphere(), straw, {0, 0.72f, 0}, Vector3(0.14f));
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
    banner->SetLocalPosition({0, 2.15f, 0});
    AddPart(*banner, "Beacon Pennant", Mesh::Cube(), cloth, {0.18f, 0, 0}, {0.34f, 0.2f, 0.02f});
    AddPart(*banner, "Pennant Mark", Mesh::Cube(), mark, {0.16f, 0, 0}, {0.055f, 0.12f, 0.03f});
}
}
