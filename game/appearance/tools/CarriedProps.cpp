#include "game/appearance/tools/CarriedProps.h"

#include "engine/draw/BillboardLabel.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/MeshRenderer.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/body/BodyParts.h"
#include "game/appearance/tools/PropAttachment.h"
#include "game/look/VantrethPalette.h"

#include <cmath>
#include <numbers>
#include <string>

namespace Vantreth
{
namespace
{
// A tool stands out from the fist, not along the arm.
constexpr float ToolTurn = 80;

Material& Paint(const char* key, const char* color) { return VantrethPalette::Material(key, Hex(color)); }

// A unit wide and nearly flat; it faces whoever looks along +z.
Mesh& HeartMesh()
{
    static Mesh& mesh = []() -> Mesh& {
        constexpr std::uint32_t Sides = 28;
        MeshShape shape;
        shape.Positions.emplace_back(0, 0, -0.08f);
        for (std::uint32_t side = 0; side < Sides; ++side)
        {
            const float t = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / Sides;
            const float height = 13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t);
            shape.Positions.emplace_back(std::pow(std::sin(t), 3.0f) / 2, height / 32, 0);
            shape.Triangles.insert(shape.Triangles.end(), {0, side + 1, (side + 1) % Sides + 1});
        }
        // Never destroyed: figures use it until the very end.
        Mesh& heart = *new Mesh("Vantreth Heart", std::move(shape));
        heart.SetSimpler({});
        return heart;
    }();
    return mesh;
}

SceneObject& CreateTool(const char* name, SceneObject& hand, float tilt)
{
    SceneObject& tool = CreatePivot(name, hand, {0, 0, 0.025f});
    tool.SetLocalRotation(FromEuler(0, 0, tilt) * FromEuler(ToolTurn, 0, 0));
    return tool;
}

SceneObject& CreateWeapon(const char* name, SceneObject& hand, float tilt, const char* path, const char* visual,
                          float length, float grip)
{
    SceneObject& weapon = CreateTool(name, hand, tilt);
    AttachImportedProp(weapon, std::string("Settlers/Tools/ModularWeapons/") + path, visual, length, grip);
    weapon.SetActive(false);
    return weapon;
}

class PropBuilder
{
    using Pivot = SettlerVisualRig::Fields::Pivot;

public:
    PropBuilder(SceneObject& figure, SettlerVisualRig::Fields& fields, const SettlerLook& look, const BodyFrame& frame)
        : figure(figure), fields(fields), model(*fields.modelRoot), hand(*fields.rightHandGrip), H(look.TorsoHeight),
          SW(look.TorsoWidth), D(look.TorsoDepth), Y(frame.Hip), pack(look.Accessory == 2 ? 0.45f * look.TorsoDepth : 0)
    {}

    void Build()
    {
        BuildHauledLoad();
        BuildGame();
        BuildBasket();
        BuildBucket();
        BuildHammer();
        BuildHarvestTools();
        BuildKnife();
        fields.huntingTool =
            &CreateWeapon("Readied Hunting Bow", hand, 2, "Bow_Wooden", "Textured Wooden Hunting Bow", 0.86f, 0.5f);
        BuildWeapons(fields);
        BuildMeal();
        BuildHeart();
        BuildBubble();
    }

private:
    // Before the chest, where both hands meet; poses move it on from there.
    void BuildHauledLoad()
    {
        SceneObject& load = CreatePivot("Hauled Materials", model, {0, Y + 0.24f * H, 0.82f * D});
        fields.hauledMaterials = &load;
        fields.hauledLeftHandGrip = &CreatePivot("Solid Cargo Left Hand Grip", load, {-0.54f * SW, 0.035f, 0.035f});
        fields.hauledRightHandGrip = &CreatePivot("Solid Cargo Right Hand Grip", load, {0.54f * SW, 0.035f, 0.035f});

        SceneObject& wood = CreatePivot("Wood Bundle", load, Vector3(0));
        fields.hauledWood = &wood;
        for (int i = -1; i <= 1; ++i)
        {
            const float row = static_cast<float>(i);
            CreatePart("Carried Plank", wood, Mesh::Cube(), {0.02f * row, 0.062f * row, 0.012f * row},
                       {1.12f * SW, 0.055f, 0.12f}, Paint("ResidentConstructionTimber", "825A39"), {0, 3 * row, 0});
        }

        SceneObject& stone = CreatePivot("Stone Bundle", load, Vector3(0));
        fields.hauledStone = &stone;
        Material& rock = Paint("ResidentConstructionStone", "777A72");
        CreatePart("Carried Stone", stone, Mesh::Sphere(), {-0.13f * SW, 0.15f, 0.01f}, {0.12f, 0.1f, 0.1f}, rock,
                   {0, 20, 12});
        CreatePart("Carried Stone", stone, Mesh::Sphere(), {0.14f * SW, 0.145f, 0.015f}, {0.1f, 0.09f, 0.105f}, rock,
                   {10, -30, 0});
        CreatePart("Bundle Rope", wood, Mesh::Cube(), {0, 0, 0.006f}, {0.035f, 0.2f, 0.135f},
                   Paint("ResidentConstructionRope", "C4A56E"));
        load.SetActive(false);
    }

    void BuildGame()
    {
        SceneObject& game = CreatePivot("Carried Fresh Game", model, {0, Y + 0.44f * H, -0.74f * D - pack});
        fields.carriedGame = &game;
        Material& fur = Paint("ResidentCarriedGame", "8B6248");
        CreatePart("Game Bundle", game, Mesh::Capsule(), Vector3(0), {0.44f * SW, 0.36f * H, 0.38f * SW}, fur,
                   {0, 0, 90});
        for (const float side : {-1.0f, 1.0f})
            CreatePart("Tied Game Leg", game, Mesh::Capsule(), {0.31f * side * SW, 0.03f * H, 0},
                       {0.09f * SW, 0.25f * H, 0.09f * SW}, fur, {0, 0, 55 * side});
        CreatePart("Game Sling", game, BodyMeshes::FittedWaistband(), Vector3(0), {0.46f * SW, 0.04f, 0.4f * SW},
                   Paint("ResidentGameWrap", "C3A873"), {0, 0, 90});
        game.SetActive(false);
    }

    void BuildBasket()
    {
        SceneObject& basket = CreatePivot("Carried Harvest Basket", model, {0, Y + 0.42f * H, -0.77f * D - pack});
        fields.carriedCrop = &basket;
        // The hem of a tunic upside down.
        CreatePart("Woven Basket", basket, BodyMeshes::TunicHem(), Vector3(0), {0.62f * SW, 0.42f * H, 0.48f * SW},
                   Paint("ResidentHarvestBasket", "9A6A3F"), {180, 0, 0});
        CreatePart("Basket Rim", basket, BodyMeshes::FittedWaistband(), {0, 0.2f * H, 0},
                   {0.68f * SW, 0.07f * H, 0.53f * SW}, Paint("ResidentGameWrap", "C3A873"));
        // A backpack has its own.
        if (pack == 0)
            CreateShoulderStraps(basket, {0, 0.25f * H, 0.77f * D}, {SW, H, D}, Paint("ResidentGameWrap", "C3A873"));
        for (int j = 0; j < 5; ++j)
        {
            const bool isRoot = j % 2 == 0;
            CreatePart("Harvest Crop " + std::to_string(j + 1), basket, Mesh::Sphere(),
                       {static_cast<float>(j % 3 - 1) * 0.17f * SW, (isRoot ? 0.24f : 0.27f) * H,
                        (j < 3 ? -0.09f : 0.11f) * SW},
                       {0.22f * SW, 0.16f * H, 0.2f * SW},
                       isRoot ? Paint("ResidentHarvestRoots", "D87845") : Paint("ResidentHarvestLeaves", "668B4F"));
        }
        basket.SetActive(false);
    }

    // Its place is that of its handle, so that it hangs from wherever the hand is.
    void BuildBucket()
    {
        SceneObject& bucket = CreatePivot("Carried Water Bucket", model, {0.5f * SW, Y + 0.16f * H, 0});
        fields.carriedBucket = &bucket;
        Material& band = Paint("ResidentWaterBucketBand", "4E5554");
        CreatePart("Bucket", bucket, BodyMeshes::TunicHem(), {0, -0.32f * H, 0}, {0.42f * SW, 0.34f * H, 0.42f * SW},
                   Paint("ResidentWaterBucket", "76543A"), {180, 0, 0});
        CreatePart("Bucket Inside", bucket, BodyMeshes::FittedWaistband(), {0, -0.157f * H, 0},
                   {0.36f * SW, 0.014f, 0.36f * SW}, Paint("ResidentBucketInside", "2E221A"));
        // What stands in the well. That lies in the shade.
        fields.bucketWater = &CreatePart("Bucket Water", bucket, BodyMeshes::FittedWaistband(), {0, -0.152f * H, 0},
                                         {0.34f * SW, 0.014f, 0.34f * SW}, Paint("WellWater", "3E7C90"));
        fields.bucketWater->Get<MeshRenderer>()->SetColor(Hex("37555F"));
        CreatePart("Bucket Handle", bucket, Mesh::Cube(), Vector3(0), {0.2f * SW, 0.018f, 0.022f}, band);
        for (const float side : {-1.0f, 1.0f})
            CreatePart("Bucket Bail", bucket, Mesh::Cube(), {0.145f * side * SW, -0.085f * H, 0},
                       {0.014f, 0.2f * H, 0.018f}, band, {0, 0, 26 * side});
        bucket.SetActive(false);
    }

    void BuildHammer()
    {
        SceneObject& hammer = CreateTool("Builder Hammer", hand, 12);
        fields.constructionTool = &hammer;
        fields.constructionSecondHandGrip = &CreatePivot("Hammer Second Hand Grip", hammer, {0, 0.115f, 0});
        CreatePart("Hammer Handle", hammer, BodyMeshes::Limb(), {0, 0.07f, 0}, {0.044f, 0.4f, 0.044f},
                   Paint("ResidentConstructionTimber", "825A39"));
        // It looks where it strikes.
        CreatePart("Hammer Head", hammer, Mesh::Cube(), {0, 0.28f, 0.01f}, {0.085f, 0.1f, 0.21f},
                   Paint("ResidentConstructionMetal", "4D5755"));
        hammer.SetActive(false);
    }

    void BuildHarvestTools()
    {
        const auto tool = [&](const char* name, float tilt, const char* grip, float gripHeight, const char* path,
                              const char* visual, float length, auto& prop, auto& secondGrip, Quaternion& rest) {
            SceneObject& root = CreateTool(name, hand, tilt);
            prop = &root;
            secondGrip = &CreatePivot(grip, root, {0, gripHeight, 0});
            AttachImportedWorkTool(root, std::string("Settlers/Tools/FantasyProps/") + path, visual, length);
            rest = root.LocalRotation();
            root.SetActive(false);
        };
        tool("Forester Axe", -6, "Axe Second Hand Grip", 0.16f, "Axe_Bronze", "Textured Forester Axe", 0.84f,
             fields.axeTool, fields.axeSecondHandGrip, fields.axeToolRestRotation);
        tool("Stone Pick", 5, "Pickaxe Second Hand Grip", 0.17f, "Pickaxe_Bronze", "Textured Stone Pickaxe", 0.88f,
             fields.pickaxeTool, fields.pickaxeSecondHandGrip, fields.pickaxeToolRestRotation);
    }

    void BuildKnife()
    {
        SceneObject& knife = CreateTool("Field Dressing Knife", hand, -24);
        fields.fieldDressingKnife = &knife;
        // It cuts what lies below the hand.
        knife.SetLocalRotation(FromEuler(0, 0, -14) * FromEuler(ToolTurn + 45, 0, 0));
        CreatePart("Knife Handle", knife, BodyMeshes::Limb(), {0, 0.02f, 0}, {0.044f, 0.16f, 0.044f},
                   Paint("ResidentConstructionTimber", "825A39"));
        CreatePart("Knife Blade", knife, Mesh::Cube(), {0, 0.18f, 0.004f}, {0.018f, 0.17f, 0.05f},
                   Paint("ResidentKnifeBlade", "C7D0D0"));
        CreatePart("Knife Tip", knife, Mesh::Cube(), {0, 0.275f, -0.002f}, {0.014f, 0.05f, 0.034f},
                   Paint("ResidentKnifeEdge", "E0E6E4"), {-24, 0, 0});
        knife.SetActive(false);
    }

    void BuildMeal()
    {
        SceneObject& meal = CreatePivot("Meal Bowl", model, {0, Y + 0.58f * H, 1.8f * D});
        fields.mealProp = &meal;
        CreatePart("Wooden Bowl", meal, BodyMeshes::TunicHem(), Vector3(0), {0.17f, 0.09f, 0.17f},
                   Paint("ResidentConstructionTimber", "825A39"), {180, 0, 0});
        CreatePart("Prepared Meal", meal, Mesh::Sphere(), {0, 0.035f, 0}, {0.145f, 0.06f, 0.145f},
                   Paint("ResidentPreparedMeal", "B7793F"));
        SceneObject& steam = CreatePivot("Meal Steam", meal, Vector3(0));
        fields.mealSteam = &steam;
        for (int j = -1; j <= 1; ++j)
        {
            const float x = static_cast<float>(j);
            CreatePart("Steam Puff", steam, Mesh::Sphere(), {0.045f * x, 0.045f * (x + 1), 0},
                       Vector3(0.022f + 0.004f * (x + 1)), Paint("ResidentMealSteam", "E8E1D3"));
        }
        meal.SetActive(false);
    }

    // Both markers keep their size on every body and stand beside the head, wherever one looks from.
    SceneObject& CreateMarker(const char* name, float side, Pivot& marker)
    {
        marker = &CreatePivot(name, figure, {0, fields.worldHeight, 0});
        marker->Add<BillboardLabel>();
        marker->SetActive(false);
        return CreatePivot("Beside The Head", *marker, {side, 0.1f, 0});
    }

    void BuildHeart()
    {
        SceneObject& heart = CreateMarker("Favorite Meal Marker", -0.2f, fields.mealDelightMarker);
        AddHeart(heart, Vector3(0), 1);
    }

    static void AddHeart(SceneObject& parent, const Vector3& position, float size)
    {
        SceneObject& heart = CreatePivot("Heart", parent, position);
        heart.SetLocalScale(Vector3(size, size, 1));
        CreatePart("Heart Shape", heart, HeartMesh(), Vector3(0), Vector3(0.17f), Paint("FavoriteMealHeart", "E78573"));
    }

    void BuildBubble()
    {
        SceneObject& bubble = CreateMarker("Conversation Marker", 0.21f, fields.socialMarker);
        Material& paper = Paint("ConversationBubble", "E9DEC8");
        Material& ink = Paint("ConversationInk", "53665E");
        CreatePart("Conversation Bubble", bubble, Mesh::Sphere(), Vector3(0), {0.19f, 0.13f, 0.035f}, paper);
        CreatePart("Conversation Tail", bubble, Mesh::Cube(), {-0.05f, -0.052f, 0}, {0.05f, 0.05f, 0.02f}, paper,
                   {0, 0, 32});

        constexpr float Front = -0.025f;
        const auto sign = [&](const char* name, Pivot& field) -> SceneObject& {
            field = &CreatePivot(name, bubble, {0, 0, Front});
            return *field;
        };
        SceneObject& chat = sign("Chat Sign", fields.chatSign);
        for (int j = -1; j <= 1; ++j)
            CreatePart("Conversation Dot", chat, Mesh::Sphere(), {0.05f * static_cast<float>(j), 0, 0}, Vector3(0.024f),
                       ink);

        SceneObject& help = sign("Help Sign", fields.helpSign);
        for (const float turn : {0.0f, 90.0f})
            CreatePart("Help Cross", help, Mesh::Cube(), Vector3(0), {0.085f, 0.028f, 0.01f},
                       Paint("ConversationHelp", "3F8F6B"), {0, 0, turn});

        SceneObject& celebration = sign("Celebration Sign", fields.celebrationSign);
        for (const float turn : {0.0f, 60.0f, 120.0f})
            CreatePart("Celebration Ray", celebration, Mesh::Sphere(), Vector3(0), {0.11f, 0.026f, 0.012f},
                       Paint("ConversationJoy", "D9912B"), {0, 0, turn + 30});

        AddHeart(sign("Amends Sign", fields.amendsSign), Vector3(0), 0.62f);

        // Covers the bubble: its edges are as sharp as the words.
        SceneObject& quarrel = sign("Quarrel Sign", fields.quarrelSign);
        Material& anger = Paint("ConversationAnger", "C9402F");
        for (const float turn : {0.0f, 30.0f, 60.0f})
            CreatePart("Quarrel Edge", quarrel, Mesh::Cube(), Vector3(0), {0.17f, 0.17f, 0.02f}, anger, {0, 0, turn});
        CreatePart("Quarrel Stroke", quarrel, Mesh::Cube(), {0, 0.022f, -0.012f}, {0.028f, 0.08f, 0.01f}, paper);
        CreatePart("Quarrel Point", quarrel, Mesh::Cube(), {0, -0.046f, -0.012f}, {0.028f, 0.026f, 0.01f}, paper);
    }

    SceneObject& figure;
    SettlerVisualRig::Fields& fields;
    SceneObject &model, &hand;
    const float H, SW, D, Y;
    // What a backpack takes of the room behind the back.
    const float pack;
};
}

void BuildWeapons(SettlerVisualRig::Fields& fields)
{
    SceneObject& hand = *fields.rightHandGrip;
    fields.swordTool = &CreateWeapon("Readied Iron Sword", hand, -8, "Sword", "Textured Forged Sword", 0.78f, 0.12f);
    fields.spearTool = &CreateWeapon("Readied Raider Spear", hand, -5, "Spear", "Textured Raider Spear", 1.12f, 0.38f);

    // Strapped to the forearm, it looks away from the body.
    SceneObject& shield = CreatePivot("Readied Round Shield", *fields.leftHandGrip, {-0.085f, 0.1f, 0.02f});
    fields.shieldTool = &shield;
    shield.SetLocalRotation(FromEuler(0, -78, 0));
    AttachImportedProp(shield, "Settlers/Tools/ModularWeapons/Shield_Round", "Textured Round Shield", 0.48f, 0.5f);
    shield.SetActive(false);
}

void BuildConstructionProps(SceneObject& figure, SettlerVisualRig::Fields& fields, const SettlerLook& look,
                            const BodyFrame& frame)
{
    PropBuilder(figure, fields, look, frame).Build();
}

void ShowHauledLoad(const SettlerVisualRig::Fields& fields, bool showsWood, bool showsStone)
{
    SceneObject *wood = fields.hauledWood, *stone = fields.hauledStone;
    if (fields.hauledMaterials) fields.hauledMaterials->SetActive(showsWood || showsStone);
    if (wood) wood->SetActive(showsWood);
    if (!stone) return;
    stone->SetActive(showsStone);
    // On planks they lie on top; alone they fill the arms.
    const float size = showsWood ? 1.0f : 2.0f;
    stone->SetLocalScale(Vector3(size));
    stone->SetLocalPosition({0, showsWood ? 0 : -0.15f * size, 0});
}
}
