#include "engine/draw/Display.h"
#include "engine/math/Numbers.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/SettlerVisualFields.h"
#include "game/appearance/tools/CarriedProps.h"
#include "game/camera/VantrethCameraController.h"
#include "game/residents/SettlerAgent.h"
#include "game/world/WorldGrid.h"
#include "tests/support/ShownWorld.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <algorithm>
#include <cmath>
#include <vector>

using namespace Vantreth;

namespace
{
constexpr float Pitch = VantrethCameraController::ResidentInspectionPitch;
constexpr float Yaw = 45;
// A picture of 1080 lines in the close-up, and so every size below is that which a player sees.
constexpr float PixelsPerUnit = 540 / VantrethCameraController::ResidentInspectionZoom;

enum class Mood
{
    Calm,
    Cheerful,
    Worried
};

// The place where people stand to be looked at. Right runs along the picture.
class Studio
{
public:
    explicit Studio(int seed) : shown(seed), middle(shown.World().GetStandingPosition({30, 30})) {}

    // Turned by so many degrees from facing the viewer.
    SettlerVisualRig& Place(int seed, FamilyLifeStage stage, float right, float turn = 0, bool isResident = false)
    {
        SceneObject& object = SceneObject::Create("Figure");
        object.SetLocal(middle + Right() * right, FromEuler(0, Yaw + 180 + turn, 0), Vector3(1));
        SettlerVisualRig& rig = object.Add<SettlerVisualRig>();
        rig.Configure(isResident ? &object.Add<SettlerAgent>() : nullptr, seed, stage);
        people.push_back(&object);
        return rig;
    }

    void Clear()
    {
        for (const Handle<SceneObject>& person : people)
            if (person) person->Destroy();
        people.clear();
    }

    // So many pixels for each that a player sees, around a point above the middle.
    Picture Take(int width, int height, float above, float enlarged = 1)
    {
        Display::Resize(width, height);
        const Vector3 forward = FromEuler(Pitch, Yaw, 0) * Vector3(0, 0, 1);
        const Vector3 focus = middle + Vector3(0, above, 0);
        const Vector3 ground = focus - forward * (focus.y / forward.y);
        shown.LookAt(ground.x, ground.z, static_cast<float>(height) / 2 / PixelsPerUnit / enlarged, Yaw, Pitch);
        shown.RunFrame(0.01);
        return shown.Take(0.01);
    }

private:
    static Vector3 Right() { return FromEuler(0, Yaw, 0) * Vector3(1, 0, 0); }

    ShownWorld shown;
    Vector3 middle;
    std::vector<Handle<SceneObject>> people;
};

// As in the portrait: the head looks up into the camera.
void Show(const SettlerVisualRig& rig, Mood mood)
{
    const SettlerVisualRig::Fields& fields = rig.Inside();
    fields.head->SetLocalRotation(FromEuler(-18, 0, 0));
    const float mouth = 1.6f * (mood == Mood::Worried ? -13.0f : mood == Mood::Cheerful ? 13.0f : 1.5f);
    const float brow = mood == Mood::Worried ? 15.0f : mood == Mood::Cheerful ? -5.0f : 0.0f;
    fields.leftMouth->SetLocalRotation(FromEuler(0, 0, -mouth));
    fields.rightMouth->SetLocalRotation(FromEuler(0, 0, mouth));
    fields.leftBrow->SetLocalRotation(FromEuler(0, 0, brow));
    fields.rightBrow->SetLocalRotation(FromEuler(0, 0, -brow));
}

// People who between them have every hair style, face detail and accessory.
std::vector<int> VariedSeeds(int count, int first)
{
    std::vector<int> seeds;
    std::array<int, 10> hair{};
    std::array<int, 7> details{};
    std::array<int, 6> accessories{};
    std::array<int, 7> skins{};
    for (int limit = 1; static_cast<int>(seeds.size()) < count; ++limit)
        for (int i = 0; i < 400 && static_cast<int>(seeds.size()) < count; ++i)
        {
            // Neighbouring seeds wear the same clothes.
            const int seed = first + i * 37;
            if (std::find(seeds.begin(), seeds.end(), seed) != seeds.end()) continue;
            const SettlerLook look = SettlerLook::Of(seed, FamilyLifeStage::Adult);
            int& style = hair[static_cast<std::size_t>(look.HairStyle)];
            int& detail = details[static_cast<std::size_t>(look.Detail)];
            int& accessory = accessories[static_cast<std::size_t>(look.Accessory)];
            int& skin = skins[static_cast<std::size_t>(look.Traits.Skin)];
            if (style >= limit || detail >= 2 * limit || accessory >= 2 * limit || skin >= 2 * limit) continue;
            ++style, ++detail, ++accessory, ++skin;
            seeds.push_back(seed);
        }
    return seeds;
}

constexpr int FaceCount = 24;
constexpr float FaceSpace = 0.32f;

void TakeFaces(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Width = 480, Height = 190;
    ContactSheet sheet(FaceCount, Width, Height), large(FaceCount, 2 * Width, 2 * Height);
    for (const int person : VariedSeeds(FaceCount, seed))
    {
        float top = 0;
        for (const Mood mood : {Mood::Calm, Mood::Cheerful, Mood::Worried})
        {
            const float right = (static_cast<float>(mood) - 1) * FaceSpace;
            const SettlerVisualRig& rig = studio.Place(person, FamilyLifeStage::Adult, right);
            Show(rig, mood);
            top = rig.WorldHeight();
        }
        sheet.Add(studio.Take(Width, Height, top - 0.16f));
        large.Add(studio.Take(2 * Width, 2 * Height, top - 0.16f, 2));
        studio.Clear();
    }
    Save(sheet.All(), folder / "sheet-faces.png");
    Save(large.All(), folder / "sheet-faces-large.png");
}

void TakeBodies(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Count = 6, Width = 2000, Height = 560;
    int number = 0;
    for (const int person : VariedSeeds(Count, seed + 1000))
    {
        float right = -1.95f;
        for (const float turn : {0.0f, 90.0f, 180.0f})
            for (const FamilyLifeStage stage :
                 {FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen, FamilyLifeStage::Adult})
            {
                studio.Place(person, stage, right, turn);
                right += 0.355f;
            }
        Save(studio.Take(Width, Height, 0.45f), folder / ("bodies-" + std::to_string(++number) + ".png"));
        studio.Clear();
    }
}

// ---- What people hold, each at one moment of its use

using Fields = SettlerVisualRig::Fields;

struct Hold
{
    const char* Name;
    void (*Show)(const Fields& fields);
    Vector3 LeftArm, RightArm;
    Vector3 LeftElbow{0}, RightElbow{0};
};

template <Handle<SceneObject> Fields::*Prop>
void Only(const Fields& fields)
{
    (fields.*Prop)->SetActive(true);
}

// Of -1, the top of a swing, to 1, the hit.
template <int Swing, bool IsMining>
void Harvest(const Fields& fields)
{
    SceneObject& tool = IsMining ? *fields.pickaxeTool : *fields.axeTool;
    tool.SetActive(true);
    tool.SetLocalRotation((IsMining ? fields.pickaxeToolRestRotation : fields.axeToolRestRotation) *
                          FromEuler(Swing * (IsMining ? 76 : 68) / 5.0f, 0, 0));
}

template <bool HasWood, bool HasStone>
void Load(const Fields& fields)
{
    ShowHauledLoad(fields, HasWood, HasStone);
}

constexpr Vector3 HarvestLeftElbow(-12, 0, -10), HarvestRightElbow(-18, 0, 7);

const Hold Holds[] = {
    {"axe-up", Harvest<-1, false>, {-88, 0, 18}, {-96, 0, -18}, HarvestLeftElbow, HarvestRightElbow},
    {"axe-down", Harvest<1, false>, {32, 0, 18}, {24, 0, -18}, HarvestLeftElbow, HarvestRightElbow},
    {"axe-half", Harvest<0, false>, {-28, 0, 18}, {-36, 0, -18}, HarvestLeftElbow, HarvestRightElbow},
    {"pick-up", Harvest<-1, true>, {-86, 0, 18}, {-94, 0, -18}, HarvestLeftElbow, HarvestRightElbow},
    {"pick-half", Harvest<0, true>, {-34, 0, 18}, {-42, 0, -18}, HarvestLeftElbow, HarvestRightElbow},
    {"hammer-up", Only<&Fields::constructionTool>, {-70, 0, -7}, {-70, 0, 7}},
    {"hammer-down", Only<&Fields::constructionTool>, {14, 0, -7}, {14, 0, 7}},
    {"bow", Only<&Fields::huntingTool>, {-58, -8, -7}, {-72, 8, 7}},
    {"sword", Only<&Fields::swordTool>, {-58, -8, -7}, {-72, 8, 7}},
    {"knife", Only<&Fields::fieldDressingKnife>, {-48, 0, -7}, {-48, 0, 7}},
    {"planks", Load<true, false>, {-54, 0, -4}, {-54, 0, 4}},
    {"stones", Load<false, true>, {-54, 0, -4}, {-54, 0, 4}},
    {"both", Load<true, true>, {-54, 0, -4}, {-54, 0, 4}},
    {"game", Only<&Fields::carriedGame>, {20, 0, -4}, {-20, 0, 4}},
    {"crops", Only<&Fields::carriedCrop>, {20, 0, -4}, {-20, 0, 4}},
    {"water", Only<&Fields::carriedWater>, {20, 0, -4}, {-12, 0, 4}},
    {"meal", Only<&Fields::mealProp>, {-62, 0, 10}, {-62, 0, -10}},
    {"guard",
     [](const Fields& fields) { fields.swordTool->SetActive(true), fields.shieldTool->SetActive(true); },
     {-20, 0, -4},
     {20, 0, 4}},
    {"strike",
     [](const Fields& fields) { fields.swordTool->SetActive(true), fields.shieldTool->SetActive(true); },
     {40, 0, -4},
     {-72, 0, 4}},
    {"spear", Only<&Fields::spearTool>, {20, 0, -4}, {-20, 0, 4}},
};

// Loads stand midway between the hands, and a bucket hangs from its hand.
void Pose(const Fields& fields, const Hold& hold)
{
    fields.leftArm->SetLocalRotation(FromEuler(hold.LeftArm));
    fields.rightArm->SetLocalRotation(FromEuler(hold.RightArm));
    fields.leftElbow->SetLocalRotation(FromEuler(hold.LeftElbow));
    fields.rightElbow->SetLocalRotation(FromEuler(hold.RightElbow));
    hold.Show(fields);
    const Vector3 left = fields.modelRoot->PointToLocal(fields.leftHandGrip->Position());
    const Vector3 right = fields.modelRoot->PointToLocal(fields.rightHandGrip->Position());
    fields.hauledMaterials->SetLocalPosition((left + right) * 0.5f);
    fields.mealProp->SetLocalPosition((left + right) * 0.5f);
    fields.carriedWater->SetLocalPosition(right);
}

void TakeProps(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Width = 640, Height = 560;
    ContactSheet sheet(static_cast<int>(std::size(Holds)), Width, Height);
    const std::vector<int> people = VariedSeeds(static_cast<int>(std::size(Holds)), seed + 2000);
    for (std::size_t i = 0; i < std::size(Holds); ++i)
    {
        float right = -0.45f;
        for (const float turn : {-30.0f, 90.0f})
        {
            Pose(studio.Place(people[i], FamilyLifeStage::Adult, right, turn, true).Inside(), Holds[i]);
            right += 0.85f;
        }
        sheet.Add(studio.Take(Width, Height, 0.5f));
        studio.Clear();
    }
    Save(sheet.All(), folder / "sheet-props.png");
}

// As the colony is seen in play, from above: who is who, and what do they do?
void TakeCrowd(int seed, const std::filesystem::path& folder)
{
    constexpr float Zoom = VantrethCameraController::FirstHourWorldZoom;
    ShownWorld shown(seed);
    const std::vector<int> people = VariedSeeds(static_cast<int>(std::size(Holds)), seed + 3000);
    for (std::size_t i = 0; i < people.size(); ++i)
    {
        const GridPosition tile{28 + static_cast<int>(i % 5), 28 + static_cast<int>(i / 5)};
        SceneObject& object = SceneObject::Create("Figure");
        object.SetLocal(shown.World().GetStandingPosition(tile), FromEuler(0, static_cast<float>(i) * 77, 0),
                        Vector3(1));
        SettlerVisualRig& rig = object.Add<SettlerVisualRig>();
        rig.Configure(&object.Add<SettlerAgent>(), people[i]);
        Pose(rig.Inside(), Holds[i]);
    }
    const struct
    {
        const char* Name;
        int Width, Height;
        Moment At;
    } views[] = {{"crowd-phone-noon.png", 2400, 1080, {"", SeasonKind::Summer, Noon}},
                 {"crowd-small-noon.png", 1280, 720, {"", SeasonKind::Summer, Noon}},
                 {"crowd-phone-snow.png", 2400, 1080, {"", SeasonKind::Winter, Noon}},
                 {"crowd-phone-night.png", 2400, 1080, {"", SeasonKind::Summer, 0.85f}}};
    for (const auto& view : views)
    {
        Display::Resize(view.Width, view.Height);
        shown.LookAt(0.5f, 0.5f, Zoom);
        Show(shown, view.At);
        Save(shown.Take(), folder / view.Name);
    }
}

constexpr Sheet Rows[] = {
    {"faces", "24 people in the close-up, calm, cheerful and worried", TakeFaces},
    {"bodies", "six people at all four ages from three sides", TakeBodies},
    {"props", "tools, weapons and loads from two sides", TakeProps},
    {"crowd", "twenty people at work as they are seen in play", TakeCrowd},
};
const TablePart<Sheet> figures("Figures", Rows);
}
