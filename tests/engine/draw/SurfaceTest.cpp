/*
 * Checks that the built-in meshes have the right size, volume and winding, that merged meshes keep
 * them, and that materials, overrides and cameras answer as expected. Vectors are compared by
 * their distance, and the signed volume of a mesh reveals triangles that face inward. The material
 * and camera tests put objects into the shared current scene and clear it at their end, so that
 * nothing of theirs is left for the next test.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/BillboardLabel.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/input/Screen.h"
#include "engine/math/Rotation.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
void ExpectNear(const Vector3& actual, const Vector3& expected, float tolerance = 1e-4f)
{
    EXPECT_LT(glm::length(actual - expected), tolerance)
        << actual.x << " " << actual.y << " " << actual.z << " instead of " << expected.x << " " << expected.y << " "
        << expected.z;
}

// Six times the volume inside, positive when every triangle shows its front outward.
float Volume(const Mesh& mesh)
{
    // Each triangle forms a tetrahedron with the origin, whose signed volume is a sixth of this
    // product. Over a closed mesh the parts outside cancel out, so the position of the origin does
    // not matter.
    float volume = 0;
    for (std::size_t i = 0; i < mesh.Triangles().size(); i += 3)
        volume +=
            glm::dot(mesh.Positions()[mesh.Triangles()[i]],
                     glm::cross(mesh.Positions()[mesh.Triangles()[i + 1]], mesh.Positions()[mesh.Triangles()[i + 2]]));
    return volume / 6;
}
}

TEST(MeshTest, PrimitivesHaveTheirSizeAndShowTheirOutside)
{
    // Extents are half sizes. The capsule, for example, is a cylinder of radius 0.5 and height 1
    // (0.7854) plus a whole sphere (0.5236), which makes 1.309.
    const struct
    {
        Mesh& Shape;
        Vector3 Extents;
        float Volume;
    } cases[] = {{Mesh::Cube(), {0.5f, 0.5f, 0.5f}, 1},
                 {Mesh::Sphere(), {0.5f, 0.5f, 0.5f}, 0.5236f},
                 {Mesh::Cylinder(), {0.5f, 1, 0.5f}, 1.5708f},
                 {Mesh::Capsule(), {0.5f, 1, 0.5f}, 1.309f}};
    for (const auto& [shape, extents, volume] : cases)
    {
        // Flat triangles only approximate a round shape, hence the wide tolerances.
        ExpectNear(shape.Bounds().Extents(), extents, 0.03f);
        EXPECT_NEAR(Volume(shape), volume, volume * 0.12f) << shape.Name();
        for (std::size_t i = 0; i < shape.Positions().size(); ++i)
            EXPECT_GT(glm::dot(shape.Positions()[i], shape.Normals()[i]), 0) << shape.Name();
    }
    // Turned by +90 degrees about x, the quad lies face up.
    ExpectNear(FromEuler(90, 0, 0) * Mesh::Quad().Normals()[0], {0, 1, 0});
}

TEST(MeshTest, PartsMergeWithTheirOutsideOut)
{
    // Doubles x, mirrors it and shifts it by 5, so this cube reaches from x = 4 to 6 and has a
    // volume of 2.
    const Affine mirrored{{-2, 0, 0}, {0, 1, 0}, {0, 0, 1}, {5, 0, 0}};
    const Affine root = Affine::From({1, 0, 0}, FromEuler(0, 90, 0), {1, 1, 1});
    const auto merged = Mesh::Combine("Both", {{&Mesh::Cube(), Affine()}, {&Mesh::Cube(), mirrored}}, root);
    EXPECT_EQ(merged->VertexCount(), 48);
    // A mirror reverses the winding. Unless the merge turns those triangles round again, the
    // second cube counts as -2 and the sum is -1 instead of 1 + 2.
    EXPECT_NEAR(Volume(*merged), 3, 0.001f);
    // The result is expressed in the space of the root: x from -0.5 to 6 becomes -1.5 to 5 after
    // subtracting the root's position, and undoing its quarter turn lays that range along z.
    ExpectNear(merged->Bounds().Least, {-0.5f, -0.5f, -1.5f});
    ExpectNear(merged->Bounds().Greatest, {0.5f, 0.5f, 5.0f});
}

TEST(MeshTest, ASmallPartWithoutASimplerShapeIsMergedAsItIs)
{
    Mesh part("part", {Mesh::Cube().Positions(), Mesh::Cube().Triangles(), {}, {}, {}});
    part.SetSimpler({});
    const Affine small = Affine::From(Vector3(0), Quaternion(1, 0, 0, 0), Vector3(0.01f));
    EXPECT_EQ(Mesh::Combine("merged", {{&part, small}})->TriangleCount(), part.TriangleCount());
}

TEST(MaterialTest, ShadersKnowTheirPropertiesAndOverridesKeepWhatIsNotChanged)
{
    Material rock("Rock", Shader::LowPoly, Color(0.5f, 0.4f, 0.3f));
    rock.SetFloat("_RimStrength", 0.2f);
    // A property that the shader does not have is ignored, not added.
    rock.SetFloat("_Unknown", 1);
    EXPECT_TRUE(rock.Has("_Exposure"));
    EXPECT_FALSE(rock.Has("_Unknown"));
    EXPECT_EQ(rock.GetFloat("_Exposure"), 1);
    EXPECT_EQ(rock.GetColor("_Color"), rock.MainColor());

    Material shadow("Shadow", Shader::SoftShadow, Color(0, 0, 0, 0.3f));
    EXPECT_FALSE(shadow.Has("_RimStrength"));
    EXPECT_EQ(shadow.MainColor().A, 0.3f);

    MeshRenderer& renderer = MeshRenderer::Create("Part", nullptr, Mesh::Cube(), rock);
    MaterialOverrides look = renderer.Overrides();
    look.SetFloat("_Exposure", 1.2f);
    renderer.SetOverrides(look);
    // Setting the colour must join the exposure set before, not replace it, and neither may reach
    // the material itself.
    renderer.SetColor(Color(1, 0, 0));
    EXPECT_EQ(renderer.Overrides().GetFloat("_Exposure"), 1.2f);
    EXPECT_EQ(renderer.Overrides().GetColor("_Color"), Color(1, 0, 0));
    EXPECT_EQ(rock.GetFloat("_Exposure"), 1);
    renderer.ClearOverrides();
    EXPECT_TRUE(renderer.Overrides().IsEmpty());
    Scene::Current().Clear();
}

TEST(CameraTest, PointsComeBackFromTheScreenAndLabelsFaceTheViewer)
{
    Screen::SetSize(800, 400);
    SceneObject& object = SceneObject::Create("Eye");
    object.SetLocal({0, 10, -10}, FromEuler(45, 0, 0), {1, 1, 1});
    Camera& camera = object.Add<Camera>();
    camera.Size = 2;
    EXPECT_EQ(Camera::Main(), nullptr);
    object.SetTag(Camera::MainTag);
    EXPECT_EQ(Camera::Main(), &camera);

    ExpectNear(camera.ToViewport({0, 0, 0}), {0.5f, 0.5f, std::sqrt(200.0f)});
    // Size is half the visible height: 4 units fill 400 pixels, so one unit to the right of the
    // centre is 100 pixels, from 400 to 500.
    ExpectNear(camera.ToScreen({1, 0, 0}), {500, 200, std::sqrt(200.0f)}, 0.01f);
    const Ray ray = camera.ScreenRay({500, 200});
    // The ray starts at the near plane, so that distance is taken off the depth.
    ExpectNear(ray.At(std::sqrt(200.0f) - camera.Near), {1, 0, 0});

    const View view = camera.View();
    // The view is 8 units wide and ends at x = 4. This box begins at 3.9 and the next one at 4.1,
    // while the third lies behind the camera.
    EXPECT_TRUE(view.Meets(Bounds::Around({4.4f, 0, 0}, Vector3(0.5f))));
    EXPECT_FALSE(view.Meets(Bounds::Around({4.6f, 0, 0}, Vector3(0.5f))));
    EXPECT_FALSE(view.Meets(Bounds::Around({0, 20, -20}, Vector3(0.5f))));

    SceneObject& label = SceneObject::Create("Label");
    label.Add<BillboardLabel>();
    Application::RunFrame();
    ExpectNear(label.Forward(), camera.Object().Forward());

    object.SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
    Scene::Current().Clear();
    Screen::SetSize(1280, 720);
}
