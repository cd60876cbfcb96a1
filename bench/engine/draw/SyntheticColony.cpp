/*
 * Builds a large scene by plain arithmetic, so that its layout is the same in every run. The
 * constructor first makes the meshes and materials, then the still things and two sorts of figures
 * that pick from them by number, and last the camera and the sun. From then on each figure's
 * Walker sets its place and its limbs anew in every update.
 */
#include "bench/engine/draw/SyntheticColony.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Light.h"
#include "engine/math/Rotation.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
// Walks on a circle and swings its limbs.
class Walker final : public Component
{
public:
    std::vector<SceneObject*> Pivots;
    Vector3 Home;

    void OnUpdate() override
    {
        // The id shifts the clock of each figure, so they are not all at the same point of their
        // circles. The factor 57.3 below turns radians into degrees, and the limbs swing up to 30
        // degrees either way about once a second.
        const float time = static_cast<float>(Time::Unscaled()) + static_cast<float>(Object().InstanceId());
        Object().SetLocal(Home + Vector3(std::sin(time), 0, std::cos(time)), FromEuler(0, time * 57.3f, 0), Vector3(1));
        const glm::quat swing = FromEuler(std::sin(time * 6) * 30, 0, 0);
        for (SceneObject* pivot : Pivots) pivot->SetLocalRotation(swing);
    }
};

Vector3 PlaceOf(int number)
{
    // The remainders scatter the numbers in steps of 0.1: number 20 gives 140 and 250, thus x -16
    // and z -4.5.
    return {static_cast<float>(number * 37 % 600) / 10 - 30, 0, static_cast<float>(number * 101 % 590) / 10 - 29.5f};
}
}

SyntheticColony::SyntheticColony() : Root(SceneObject::Create("Colony"))
{
    // Each mesh is an object of its own, although all have the shape of one cube. Meshes and
    // materials must exist before anything is added, since AnyMesh and AnyMaterial take a
    // remainder by their number.
    for (int i = 0; i < 20; ++i) meshes.push_back(Mesh::Combine("Mesh", {{&Mesh::Cube(), Affine()}}));
    for (int i = 0; i < 165; ++i)
        materials.push_back(
            std::make_unique<Material>("Paint", Shader::LowPoly, Color(static_cast<float>(i) / 165, 0.6f, 0.4f)));
    AddThings();
    AddFigures(30, 178, 65, 20);
    AddFigures(75, 70, 40, 12);

    SceneObject& eye = SceneObject::Create("Camera", &Root);
    eye.SetTag(Engine::Camera::MainTag);
    eye.SetLocalRotation(FromEuler(52, 45, 0));
    // Forward follows from the rotation, which therefore has to be set first. From 32 units back
    // along it, the camera looks at the origin.
    eye.SetLocalPosition(eye.Forward() * -32.0f);
    Camera = &eye.Add<Engine::Camera>();
    Camera->Far = 200;
    SceneObject::Create("Sun", &Root).Add<Light>().Kind = LightKind::Sun;
}

// 1,000 groups of 30 objects: 16 drawn, 8 hidden, the others without anything to show.
void SyntheticColony::AddThings()
{
    for (int i = 0; i < 1000; ++i)
    {
        SceneObject& thing = SceneObject::Create("Thing", &Root);
        thing.SetLocal(PlaceOf(i), FromEuler(0, static_cast<float>(i * 13), 0), Vector3(1));
        SceneObject& hidden = SceneObject::Create("Hidden", &thing);
        hidden.SetActive(false);
        for (int part = 0; part < 28; ++part)
        {
            SceneObject& object = SceneObject::Create("Part", part < 20 ? &thing : &hidden);
            object.SetLocal(Vector3(0, 0.05f * static_cast<float>(part), 0), glm::quat(1, 0, 0, 0), Vector3(0.3f));
            // Parts 16 to 19 stay empty. Those from 20 on hang under the inactive object and do
            // get a renderer, but are left out of Static.
            if (part >= 16 && part < 20) continue;
            MeshRenderer& renderer = object.Add<MeshRenderer>();
            renderer.SetMesh(&AnyMesh(part));
            renderer.SetMaterial(&AnyMaterial(i + part * 7));
            if (part < 16) Static.push_back(&renderer);
        }
    }
}

void SyntheticColony::AddFigures(int count, int objects, int drawn, int pivots)
{
    for (int i = 0; i < count; ++i)
    {
        SceneObject& figure = SceneObject::Create("Figure", &Root);
        Walker& walker = figure.Add<Walker>();
        walker.Home = PlaceOf(i * 7 + objects);
        SceneObject* joint = nullptr;
        for (int part = 0; part < objects; ++part)
        {
            // With 178 objects and 20 pivots, every eighth part is a pivot: 0, 8 and so on up to
            // 152, where the count ends it. Part 0 is one, so joint is set before another part
            // needs it. Fewer objects than pivots would make the step 0 and the remainder
            // undefined.
            const bool isPivot = part % (objects / pivots) == 0 && static_cast<int>(walker.Pivots.size()) < pivots;
            SceneObject& object = SceneObject::Create("Part", isPivot ? &figure : joint);
            object.SetLocal(Vector3(0, 0.01f * static_cast<float>(part), 0), glm::quat(1, 0, 0, 0), Vector3(0.8f));
            if (isPivot)
            {
                walker.Pivots.push_back(&object);
                joint = &object;
                continue;
            }
            // Of the renderers that are not drawn, most are switched off, like clothes that are not worn.
            MeshRenderer& renderer = object.Add<MeshRenderer>();
            renderer.SetMesh(&AnyMesh(part % 9));
            renderer.SetMaterial(&AnyMaterial(part));
            // A renderer stays on only where the quotient grows, which spreads the drawn ones
            // evenly. With 40 of 70, part 1 goes from 0 to 1 and is drawn, while part 2 stays at 1
            // and is switched off.
            if (part * drawn / objects == (part + 1) * drawn / objects) renderer.SetEnabled(false);
        }
    }
}

// Members are destroyed after this body, so the renderers go while their meshes and materials
// still exist.
SyntheticColony::~SyntheticColony() { Scene::Current().Clear(); }
}
