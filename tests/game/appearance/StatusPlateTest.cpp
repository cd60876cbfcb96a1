/*
 * Checks in a running scene what residents show above their heads: which pieces are visible, how
 * large the writing is, and whether plates, name tags and health bars keep clear of one another on
 * screen. A test settles residents through the fixture, changes their state or the camera, lets
 * frames pass where the layout needs them, then looks up pieces by name or projects their boxes to
 * pixels. Residents placed by hand have their own updating switched off. Time scale and screen
 * size are global, so a test that changes one puts it back at its end.
 */
#include "game/appearance/plates/StatusPlate.h"

#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/input/Screen.h"
#include "engine/math/SeededRandom.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/NameTag.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/appearance/plates/StandingName.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/raiders/RaiderVisual.h"
#include "game/frontier/wildlife/WildlifeVisual.h"
#include "game/hud/shell/HudLayout.h"
#include "game/look/VantrethPalette.h"
#include "tests/game/residents/ResidentFixture.h"

#include <cmath>

using namespace Vantreth;

namespace
{
struct StatusPlateTest : ResidentTest
{
    static ResidentStatusLabel& LabelOf(const SettlerAgent& resident) { return *StateOf(resident).StatusLabel; }
    // Hidden pieces must be found too, because Shows asks for them and reads their active flag.
    // Shows dereferences the result at once, so the name has to be that of a piece that exists,
    // visible or not.
    static SceneObject* Piece(const SettlerAgent& resident, const char* name) { return resident.Object().Find(name); }
    static bool Shows(const SettlerAgent& resident, const char* name) { return Piece(resident, name)->IsActive(); }

    SettlerAgent& SettleAt(const std::string& name, int seed, const Vector3& aside)
    {
        // The seed goes into the save record through the callback, so that each caller can choose
        // a fixed appearance and get the same one on every run.
        SettlerAgent& resident = Settle(name, [&](SettlerSaveData& record) { record.AppearanceSeed = seed; });
        // Without this the resident's own update could walk it away from the place given below. A
        // test that needs the resident to act switches updating on again.
        resident.SetUpdating(false);
        resident.Object().SetPosition(Game.World->GetStandingPosition({30, 30}) + aside);
        return resident;
    }

    // Left, bottom, right, top in pixels.
    Vector4 OnScreen(const SettlerAgent& resident) const
    {
        // The extent is in the label's local space and symmetric only sideways, so bottom and top
        // are used as they are. Two opposite corners are enough for the pixel box as long as the
        // label faces the camera.
        const StatusPlate::Extent& size = LabelOf(resident).Plate.Size();
        const SceneObject& label = LabelOf(resident).Object();
        const Vector3 low = View->ToScreen(label.PointToWorld({-size.HalfWidth, size.Bottom, 0}));
        const Vector3 high = View->ToScreen(label.PointToWorld({size.HalfWidth, size.Top, 0}));
        return {low.x, low.y, high.x, high.y};
    }
};
}

TEST_F(StatusPlateTest, SaysWhoIsHurtIllOrSelected)
{
    SettlerAgent& ada = Settle("Ada");
    ada.SetUpdating(false);
    StateOf(ada).Does(Doing::Chopping, "Chopping wood 40%");
    EXPECT_TRUE(Shows(ada, "Name"));
    EXPECT_FALSE(Shows(ada, "Resident Health Bar") || Shows(ada, "Health Warning") ||
                 Shows(ada, "Selected Name Backdrop") || Shows(ada, "Selected Activity"));

    // The expected width is 0.51 times the health share: 60.5 gives 0.51 * 0.605 = 0.30855. At 0 a
    // sliver of 0.012 remains instead of nothing. The rows at 60.5 and 60 pin the first colour
    // change, with 60 itself already in the second colour, and 30 already has the third.
    const struct
    {
        float Health;
        const char* Color;
        float Width;
    } Wounds[] = {{60.5f, "67B77A", 0.30855f}, {60, "E5B451", 0.306f}, {30, "D96058", 0.153f}, {0, "D96058", 0.012f}};
    const auto* const fill = Piece(ada, "Health Bar Fill")->Get<MeshRenderer>();
    for (const auto& wound : Wounds)
    {
        ada.Record.Health = wound.Health;
        // Writing the record alone notifies nobody, and no frame runs here. This call is what
        // brings the label up to date before the checks.
        ada.SetSelected(false);
        EXPECT_TRUE(Shows(ada, "Resident Health Bar"));
        EXPECT_EQ(fill->Material()->GetColor("_EmissionColor"), Hex(wound.Color)) << wound.Health;
        EXPECT_NEAR(fill->Object().LocalScale().x, wound.Width, 0.0005f) << wound.Health;
    }

    ada.StartIllness(IllnessKind::Fever, 40, false);
    EXPECT_TRUE(Shows(ada, "Health Warning"));

    ada.SetSelected(true);
    EXPECT_FALSE(Shows(ada, "Health Warning")) << "its plate has the bar";
    EXPECT_TRUE(Shows(ada, "Selected Name Backdrop"));
    EXPECT_EQ(Piece(ada, "Name")->Get<WorldText>()->Color, VantrethPalette::Gold);
    // The plate shows the activity in capitals and without its progress: "Chopping wood 40%"
    // becomes "CHOPPING WOOD".
    EXPECT_EQ(Piece(ada, "Selected Activity")->Get<WorldText>()->Text, "CHOPPING WOOD");

    ASSERT_TRUE(ada.TryRename("Wilhelmina", message)) << message;
    EXPECT_EQ(Piece(ada, "Name")->Get<WorldText>()->Text, "Wilhelmina");
}

// "WAITING FOR YOUR WOOD ORDER", which every new player meets, once had letters of five pixels.
TEST_F(StatusPlateTest, GrowsWithWhatSomebodyDoes)
{
    SettlerAgent& ada = SettleAt("Ada", 1, {0, 0, 0});
    ada.SetSelected(true);
    StatusPlate& plate = LabelOf(ada).Plate;
    const auto* const words = Piece(ada, "Selected Activity")->Get<WorldText>();
    for (const char* text : {"READY", "WAITING FOR YOUR WOOD ORDER", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"})
    {
        plate.ShowActivity(text);
        // Measure writes the letter size it arrived at into em. If that equals EmSize, the text
        // was not shrunk to fit, so a long text must have widened the plate instead.
        float em = 0;
        EXPECT_LT(words->Measure(em).x, 2 * plate.Size().HalfWidth) << text;
        EXPECT_FLOAT_EQ(em, words->EmSize()) << text;
    }
}

TEST_F(StatusPlateTest, NeverLiesOnAnotherOne)
{
    constexpr const char* Names[] = {"Ada", "Rowan", "Wilhelmina", "Ivo", "Old Tom", "Maren"};
    std::vector<SettlerAgent*> crowd;
    // The integer division makes two rows of three: i = 4 stands at 0.17 sideways and 0.21 back.
    // The steps are far smaller than a plate, so the plates would cover each other if nothing
    // moved them apart.
    for (int i = 0; i < 6; ++i)
        crowd.push_back(&SettleAt(Names[i], 10 * i, {0.17f * static_cast<float>(i % 3), 0, 0.21f * (i / 3)}));
    crowd[2]->SetSelected(true);
    SceneObject& stranger = SceneObject::Create("Stranger");
    // The stranger stands exactly where the fifth resident does, so a name tag has to make room
    // among the plates as well.
    stranger.SetPosition(crowd[4]->Object().Position());
    const SceneObject& tag =
        NameTag::Create(stranger, "Tag", "Mara's Road Cart", {VantrethPalette::Gold, 0.06f, 1.3f}).Object();

    // In a pause, too.
    Time::SetScale(0);
    Play(1.5);
    const Vector2 half = tag.Get<StandingName>()->HalfSize();
    const Vector3 low = View->ToScreen(tag.Position() - tag.Right() * half.x - tag.Up() * half.y);
    const Vector3 high = View->ToScreen(tag.Position() + tag.Right() * half.x + tag.Up() * half.y);
    for (const SettlerAgent* one : crowd)
    {
        const Vector4 a = OnScreen(*one);
        // Two boxes overlap only if their ranges cross both sideways and in height. The
        // comparisons are strict, so edges that merely meet pass: 10 to 20 beside 20 to 30 is no
        // overlap.
        EXPECT_FALSE(a.x < high.x && low.x < a.z && a.y < high.y && low.y < a.w) << one->DisplayName();
        const Vector3 head = View->ToScreen(one->Object().Position() + Vector3(0, one->VisualRig()->WorldHeight(), 0));
        EXPECT_GT(a.y, head.y) << one->DisplayName() << " has it in the face";
        for (const SettlerAgent* other : crowd)
        {
            if (one == other) continue;
            const Vector4 b = OnScreen(*other);
            EXPECT_FALSE(a.x < b.z && b.x < a.z && a.y < b.w && b.y < a.w)
                << one->DisplayName() << " and " << other->DisplayName();
        }
    }
    const auto lift = [&](const SettlerAgent& resident) {
        // Lift is the distance in pixels from the resident's feet to the lower edge of the plate.
        // Measuring from the feet takes out the height that standing further up the picture gives
        // by itself.
        return OnScreen(resident).y - View->ToScreen(resident.Object().Position()).y;
    };
    EXPECT_GT(lift(*crowd[5]), lift(*crowd[0]) + 5) << "who stands further up has the higher plate";
    Time::SetScale(1);
}

TEST_F(StatusPlateTest, NoNameLiesOnTheBarOfARaiderOrAnimal)
{
    std::vector<Vector4> bars, names;
    std::vector<const SceneObject*> raiders;
    const Vector3 place = Game.World->GetStandingPosition({30, 30});
    for (int i = 0; i < 6; ++i)
    {
        SceneObject& raider = SceneObject::Create("Raider");
        // Remainders by 3 and by 2 give six different places: i = 3 stands at (0, 0.35) and i = 4
        // at (0.3, 0).
        raider.SetPosition(place + Vector3(0.3f * static_cast<float>(i % 3), 0, 0.35f * static_cast<float>(i % 2)));
        RaiderVisual& visual = raider.Add<RaiderVisual>();
        visual.Configure(Game.World, RaiderFactionKind::IronDominion, i);
        visual.Show({.ShowsName = i % 2 == 0});
        raiders.push_back(&raider);
    }
    // Ada stands among the raiders. Rowan is well away from them and has the boar beside him, so
    // both kinds of bar get a resident's name nearby.
    const SettlerAgent &ada = SettleAt("Ada", 1, {0.2f, 0, -0.3f}), &rowan = SettleAt("Rowan", 2, {3, 0, 3});
    SceneObject& boar = SceneObject::Create("Boar");
    boar.SetPosition(rowan.Object().Position() + Vector3(0.35f, 0, 0.35f));
    SeededRandom random(1);
    WildlifeVisual& hurt = boar.Add<WildlifeVisual>();
    hurt.Configure(Game.World, WildlifeKind::Boar, 1, random);
    hurt.Show({.Health = 0.5f});
    Play(2);

    const auto boxOf = [this](const SceneObject& sign, const Vector2& half) {
        // The box is spread along the camera's own axes, which suits signs that face the camera.
        const Vector3 aside = View->Object().Right() * half.x + View->Object().Up() * half.y;
        const Vector3 low = View->ToScreen(sign.Position() - aside), high = View->ToScreen(sign.Position() + aside);
        return Vector4(low.x, low.y, high.x, high.y);
    };
    const auto addBar = [&](const SceneObject& owner) {
        const SceneObject& bar = *owner.Find("Health Back");
        // On failure this leaves only the lambda, not the test. Such an assertion also requires
        // that the lambda returns nothing.
        ASSERT_TRUE(bar.IsActive());
        bars.push_back(boxOf(bar, Vector2(bar.LocalScale()) * 0.5f));
    };
    names = {OnScreen(ada), OnScreen(rowan)};
    addBar(boar);
    for (const SceneObject* raider : raiders)
    {
        addBar(*raider);
        const SceneObject& name = *raider->Find("Faction Label");
        if (name.IsActive()) names.push_back(boxOf(name, name.Get<StandingName>()->HalfSize()));
    }
    // Two residents and the raiders 0, 2 and 4. The count shows that no name was left out of the
    // comparison because it was hidden.
    EXPECT_EQ(names.size(), 5u);
    // Up to half a pixel of overlap in height is allowed: a name starting at 100 and a bar ending
    // at 100.4 still pass.
    constexpr float Touching = 0.5f;
    for (const Vector4& name : names)
        for (const Vector4& bar : bars)
            EXPECT_FALSE(name.x < bar.z && bar.x < name.z && name.y + Touching < bar.w && bar.y + Touching < name.w);
}

// From near, and on a high screen, names once were two to three times as large as all other writing, and from afar
// nobody could read them.
TEST_F(StatusPlateTest, IsAsLargeAsTheInterfacesWriting)
{
    SceneObject& stranger = SceneObject::Create("Stranger");
    const SceneObject& tag = NameTag::Create(stranger, "Tag", "Mara", {VantrethPalette::Gold, 0.06f, 1.3f}).Object();
    SettlerAgent& ada = SettleAt("Ada", 1, {0, 0, 0});
    // The controller must stand still, or it could replace the zoom that is set below.
    Game.CameraController->SetUpdating(false);
    const int width = Screen::Width(), height = Screen::Height();
    for (const auto& [wide, high] : {std::pair{1280, 720}, std::pair{2340, 1080}, std::pair{1080, 2400}})
        for (const float zoom : {VantrethCameraController::MinimumZoom, 6.2f, 17.0f})
        {
            Screen::SetSize(wide, high);
            View->Size = zoom;
            Play(1);
            const float pixels = View->View().PixelsPerUnit;
            const float unit = HudLayout::ResponsiveSafePanelScale(wide, high, Screen::SafeArea());
            float em = 0;
            // The measured height is in the text's own units. The scale of the plate's parent
            // turns it into world units, and the camera's pixels per unit into pixels.
            const float name = Piece(ada, "Name")->Get<WorldText>()->Measure(em).y *
                               ada.Object().Find("Plate")->Parent()->LocalScale().y * pixels;
            const float strangers = 2 * tag.Get<StandingName>()->HalfSize().y * pixels;
            // The limits follow the interface scale. At a unit of 1 a name of 15 pixels passes,
            // and the stranger's must then lie between 13.5 and 16.5.
            EXPECT_LT(name, 20 * unit) << wide << " at " << zoom;
            EXPECT_GT(name, 10 * unit) << wide << " at " << zoom;
            EXPECT_NEAR(strangers, name, 0.1f * name) << wide << " at " << zoom;
        }
    Screen::SetSize(width, height);
}

TEST_F(StatusPlateTest, PeoplePassEachOtherWithReadableNames)
{
    // Across the picture, and up it behind somebody else.
    for (const Vector3& way : {Vector3(1, 0, -1), Vector3(1, 0, 0.9f)})
    {
        SettlerAgent& rowan = SettleAt("Rowan", 1, {0, 0, 0});
        SettlerAgent& ada = SettleAt("Ada", 2, way * -1.5f);
        int overlapping = 0;
        for (int frame = 0; frame < 60; ++frame)
        {
            // Sixty steps of 0.05 carry Ada from -1.5 to +1.5 times the way, through the very spot
            // where Rowan stands about halfway. Overlap is counted after every single frame, so
            // plates get no time to settle.
            ada.Object().SetPosition(ada.Object().Position() + way * 0.05f);
            Frame();
            const Vector4 a = OnScreen(ada), b = OnScreen(rowan);
            if (a.x < b.z && b.x < a.z && a.y < b.w && b.y < a.w) ++overlapping;
        }
        EXPECT_EQ(overlapping, 0);
        // The next round settles a new pair at the same place, so this one is moved out of its
        // way.
        ada.Object().SetPosition({0, 0, 0});
        rowan.Object().SetPosition({0, 0, 0});
    }
}

TEST_F(StatusPlateTest, LeavesSleepersPortraitsAndTheNearView)
{
    SettlerAgent& ada = SettleAt("Ada", 1, {0, 0, 0});
    SettlerAgent& rowan = SettleAt("Rowan", 2, {1, 0, 0});
    rowan.SetUpdating(true);
    const auto isSeen = [](const SettlerAgent& resident) { return Shows(resident, "Name"); };

    // The duration is so long that the sleep cannot run out during the test.
    StateOf(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    Frame();
    EXPECT_FALSE(isSeen(ada));
    ada.SetSelected(true);
    Frame();
    EXPECT_TRUE(isSeen(ada));
    // No frame passes around the inspection, so beginning and ending it must hide and restore the
    // name at once.
    ada.BeginVisualInspection(9);
    EXPECT_FALSE(isSeen(ada));
    ada.EndVisualInspection();
    EXPECT_TRUE(isSeen(ada));

    View->Size = 4.3f;
    Frame();
    EXPECT_TRUE(isSeen(rowan));
    Game.CameraController->SetUpdating(false);
    View->Size = 4.2f;
    Frame();
    EXPECT_FALSE(isSeen(rowan));
    rowan.StartIllness(IllnessKind::Fever, 40, false);
    Frame();
    EXPECT_TRUE(isSeen(rowan)) << "somebody in need is always seen";
}

TEST_F(StatusPlateTest, EquipmentHangsOnTheBodyUntilItIsUsed)
{
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& record) {
        record.HasHuntingBow = true;
        record.HasPaddedArmor = true;
    });
    EXPECT_TRUE(Shows(ada, "Hunting Bow") && Shows(ada, "Padded Armor"));
    EXPECT_FALSE(Shows(ada, "Iron Sword"));
    ada.SetWeaponReadiedPresentation(true);
    // The bow leaves the body once the weapon is readied, while armour stays on.
    EXPECT_FALSE(Shows(ada, "Hunting Bow"));
    EXPECT_TRUE(Shows(ada, "Padded Armor"));

    // Whoever lies down takes them along.
    const SceneObject* const model = ada.VisualRig()->ModelRoot();
    // The search starts at the model, so the pieces must hang below it and follow its pose. The
    // sword is found although Ada has none, because it exists there as a hidden piece.
    for (const char* name : {"Hunting Bow", "Iron Sword", "Padded Armor"}) EXPECT_TRUE(model->Find(name)) << name;
}
