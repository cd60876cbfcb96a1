#include "engine/core/Scene.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/pick/Collider.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/SettlerVisualFields.h"
#include "game/appearance/body/BodyMeshes.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
constexpr FamilyLifeStage Stages[] = {FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen,
                                      FamilyLifeStage::Adult};

struct FigureBodyTest : testing::Test
{
    ~FigureBodyTest() override { Scene::Current().Clear(); }

    static SettlerVisualRig& Build(int seed, FamilyLifeStage stage)
    {
        SettlerVisualRig& rig = SceneObject::Create("Figure").Add<SettlerVisualRig>();
        rig.Configure(nullptr, seed, stage);
        return rig;
    }

    static Bounds BoundsOf(const SceneObject& object)
    {
        Bounds bounds;
        for (const Renderer* renderer : object.GetAll<Renderer>(true)) bounds.Include(renderer->Bounds());
        return bounds;
    }
};
}

// Small balls are simplified to double cones: irises were lozenges.
TEST(BodyMeshesTest, EyesAreRoundAtEverySize)
{
    for (const float pixels : {100.0f, 30.0f, 15.0f, 5.0f, 1.0f})
    {
        const auto& corners = BodyMeshes::FaceLens().ForRadius(pixels).Positions();
        const auto isOnRim = [](const Vector3& corner) {
            return std::abs(std::hypot(corner.x, corner.y) - 0.5f) < 1e-4f;
        };
        EXPECT_GE(std::ranges::count_if(corners, isOnRim), 10) << pixels;
    }
}

// A surface that faces inwards is lit from the wrong side, in one figure or in all.
TEST(BodyMeshesTest, AllShapesFaceOutwards)
{
    Mesh* const shapes[] = {
        &BodyMeshes::HumanPelvis(), &BodyMeshes::HumanTorso(),       &BodyMeshes::FittedWaistband(),
        &BodyMeshes::Limb(),        &BodyMeshes::Sleeve(),           &BodyMeshes::Pack(),
        &BodyMeshes::TunicHem(),    &BodyMeshes::SoftWrap(),         &BodyMeshes::HairDetail(),
        &BodyMeshes::TaperedHead(), &BodyMeshes::WorkBoot(),         &BodyMeshes::ContinuousBraid(),
        &BodyMeshes::HairCap(),     &BodyMeshes::HairLock(),         &BodyMeshes::JawBeard(),
        &BodyMeshes::Strap(),       &BodyMeshes::DetailedHand(true), &BodyMeshes::DetailedHand(false)};
    for (Mesh* shape : shapes)
        for (const float pixels : {100.0f, 30.0f, 15.0f, 5.0f})
        {
            const Mesh& mesh = shape->ForRadius(pixels);
            float volume = 0;
            for (std::size_t i = 0; i < mesh.Triangles().size(); i += 3)
            {
                const auto corner = [&](std::size_t j) { return mesh.Positions()[mesh.Triangles()[i + j]]; };
                volume += glm::dot(corner(0), glm::cross(corner(1), corner(2)));
            }
            EXPECT_GT(volume, 0) << mesh.Name() << " at " << pixels;
            // From afar it keeps its size.
            EXPECT_LT(glm::length(mesh.Bounds().Extents() - shape->Bounds().Extents()), 0.15f) << mesh.Name();
        }
    const Mesh &left = BodyMeshes::DetailedHand(true), &right = BodyMeshes::DetailedHand(false);
    EXPECT_LT(left.Bounds().Center().x, 0);
    EXPECT_NEAR(left.Bounds().Center().x, -right.Bounds().Center().x, 1e-5f);
}

TEST_F(FigureBodyTest, PeopleStandOnTheGroundAtEveryAge)
{
    for (int seed = -5; seed < 25; ++seed)
        for (const FamilyLifeStage stage : Stages)
        {
            const SettlerVisualRig& rig = Build(seed, stage);
            const SettlerVisualRig::Fields& fields = rig.Inside();
            EXPECT_NEAR(BoundsOf(*fields.modelRoot).Least.y, -0.067f, 0.002f) << seed;
            // The height counts from the soles; toddlers have large heads.
            EXPECT_NEAR(rig.Object().Find("Head")->Get<Renderer>()->Bounds().Greatest.y, rig.WorldHeight() - 0.067f,
                        0.2f);
            EXPECT_EQ(rig.FocusedPortraitRendererCount(),
                      static_cast<int>(fields.modelRoot->GetAll<Renderer>(true).size()));
            EXPECT_TRUE(fields.leftElbow && fields.rightKnee && fields.leftIris && fields.rightBrow &&
                        fields.leftMouth && fields.rightHandGrip && fields.leftHandGrip);
            // Only the figure as a whole answers to a tap.
            EXPECT_EQ(rig.Object().GetAll<Collider>(true).size(), 1u);
            EXPECT_FALSE(fields.selectionRing->IsActive());
        }
}

TEST_F(FigureBodyTest, AChildThatGrowsUpKeepsItsColours)
{
    const auto colorOf = [](const SettlerVisualRig& rig, const char* part) {
        return rig.Object().Find(part)->Get<MeshRenderer>()->Material()->MainColor();
    };
    for (int seed = 40; seed < 80; ++seed)
    {
        const SettlerVisualRig &child = Build(seed, FamilyLifeStage::Child),
                               &adult = Build(seed, FamilyLifeStage::Adult);
        for (const char* part : {"Head", "HairCap", "LeftIris", "Thigh", "One Piece Work Boot"})
            EXPECT_EQ(colorOf(child, part), colorOf(adult, part)) << part;
        const SettlerLook look = SettlerLook::Of(seed, FamilyLifeStage::Adult);
        const char* const accents[] = {"Readable Chest Band", "Readable Neck Wrap", "Readable Cross Body Trim"};
        EXPECT_EQ(colorOf(adult, accents[look.AccentStyle]), look.Accent);
    }
}
