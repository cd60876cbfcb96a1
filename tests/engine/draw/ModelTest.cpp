/*
 * Checks how long a model's meshes live and how an OBJ file becomes nodes. The first test
 * registers a model made in code and watches one of its meshes through a handle; the second writes
 * a small file with its materials and reads it back.
 */
#include "engine/draw/Model.h"
#include "engine/core/Scene.h"
#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"
#include "tests/engine/data/FolderFixture.h"

#include <fstream>

using namespace Engine;
using ModelFileTest = FolderFixture;

TEST(ModelTest, AModelLivesAsLongAsWhatShowsIt)
{
    Assets<Model>::Register("Test/Axe", [] {
        auto axe = std::make_shared<Model>();
        Mesh* blade = axe->Meshes.emplace_back(Mesh::Combine("Blade", {{&Mesh::Cube(), Affine()}})).get();
        axe->Nodes.push_back({.Name = "Shaft", .Position = {0, 1, 0}, .Mesh = &Mesh::Cylinder()});
        axe->Nodes.push_back({.Name = "Blade", .Parent = 0, .Position = {0, 1, 0}, .Mesh = blade});
        return axe;
    });
    EXPECT_EQ(FindModel("Test/Nothing"), nullptr);
    // The test keeps no pointer to the model, so only the objects in the scene hold it, and
    // clearing the scene must free its meshes.
    SceneObject& axe = Model::Create(FindModel("Test/Axe"), "Axe", nullptr);
    const Handle<Mesh> blade = axe.Find("Blade")->Get<MeshRenderer>()->Mesh();
    EXPECT_EQ(axe.Find("Blade")->Position(), Vector3(0, 2, 0));
    EXPECT_EQ(FindModel("Test/Axe")->Meshes[0].get(), blade.Get());
    Scene::Current().Clear();
    EXPECT_EQ(blade.Get(), nullptr);
}

TEST_F(ModelFileTest, ReadsGroupsAndColoursFromAFile)
{
    std::ofstream(folder + "/stool.mtl") << "newmtl wood\nKd 0.5 0.25 0.125\n";
    std::ofstream(folder + "/stool.obj") << "mtllib stool.mtl\nv 1 0 0\nv 0 0 1\nv 0 0 0\nv 1 0 1\n"
                                            "o Seat\nusemtl wood\nf 1 3 2 4\nf 1 9 2\no Leg\nf -1 -2 -3\n";
    // The face with corner 9 is left out, as there are four points, so Seat keeps the two
    // triangles of its square. Negative corners count back from the last point. The x axis is
    // mirrored, which turns 1 into -1.
    const std::shared_ptr<Model> stool = ReadModel(folder + "/stool.obj");
    ASSERT_TRUE(stool);
    ASSERT_EQ(stool->Nodes.size(), 2u);
    EXPECT_EQ(stool->Nodes[0].Name, "Seat");
    EXPECT_EQ(stool->Nodes[0].Material->MainColor(), Color(0.5f, 0.25f, 0.125f));
    EXPECT_EQ(stool->Nodes[0].Mesh->TriangleCount(), 2);
    EXPECT_EQ(stool->Nodes[0].Mesh->Bounds().Least, Vector3(-1, 0, 0));
    // Seen from above in the file, seen from above here.
    EXPECT_GT(stool->Nodes[0].Mesh->Normals()[0].y, 0.9f);
    EXPECT_EQ(stool->Nodes[1].Mesh->TriangleCount(), 1);
}
