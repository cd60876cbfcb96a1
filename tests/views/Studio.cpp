/*
 * Stands figures in front of a fixed camera angle, plays their movement and takes their picture at
 * a known scale. Place and PlaceResident put each figure through Add into the list of actors,
 * which Play moves and Clear empties. Take works out the camera from the size of the picture, so
 * people keep their scale whatever that size is. Perform and VariedSeeds stand apart from the
 * Studio and also serve other code.
 */
#include "tests/views/Studio.h"

#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/appearance/SettlerLook.h"
#include "game/camera/VantrethCameraController.h"
#include "game/residents/SettlerState.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <array>

namespace Vantreth
{
namespace
{
constexpr float Pitch = VantrethCameraController::ResidentInspectionPitch;
constexpr float Yaw = 45;
// Half of 1080 lines over the zoom of the close-up. Take reverses this: a height of 1080 gives
// back that zoom, a height of 540 half of it, and enlarged divides it further.
constexpr float PixelsPerUnit = 540 / VantrethCameraController::ResidentInspectionZoom;
}

Studio::Studio(int seed) : shown(seed), middle(shown.World().GetStandingPosition({30, 30}))
{
    shown.SetWeather(WeatherKind::Clear);
}

SceneObject& Studio::Add(float right, float turn, float speed)
{
    SceneObject& object = SceneObject::Create("Figure");
    const Vector3 place = middle + FromEuler(0, Yaw, 0) * Vector3(right, 0, 0);
    object.SetLocal(place, FromEuler(0, Yaw + 180 + turn, 0), Vector3(1));
    actors.push_back({&object, place, speed});
    return object;
}

SettlerVisualRig& Studio::Place(int seed, FamilyLifeStage stage, float right, float turn)
{
    SettlerVisualRig& rig = Add(right, turn, 0).Add<SettlerVisualRig>();
    rig.Configure(nullptr, seed, stage);
    return rig;
}

SettlerVisualRig& Studio::PlaceResident(int seed, float right, float turn, const Act& act)
{
    SceneObject& object = Add(right, turn, act.Speed);
    SettlerAgent& resident = object.Add<SettlerAgent>();
    SettlerVisualRig& rig = object.Add<SettlerVisualRig>();
    rig.Configure(&resident, seed);
    Perform(resident, act);
    return rig;
}

void Studio::Clear()
{
    // A figure may be gone before this is called, so the handle is tested first.
    for (const Actor& actor : actors)
        if (actor.Figure) actor.Figure->Destroy();
    actors.clear();
}

void Studio::Play(double seconds)
{
    constexpr double Step = 1 / 60.0;
    // Each walks up to its place, and nobody walks back to where it begins.
    const auto place = [this](double left) {
        for (const Actor& actor : actors)
            if (actor.Speed > 0)
                actor.Figure->SetPosition(actor.Place -
                                          actor.Figure->Forward() * (actor.Speed * static_cast<float>(left)));
    };
    constexpr double Elsewhere = 100, Instant = 1e-5;
    // Walkers jump 100 seconds' walk away and then to their start, each within a frame too short
    // to count. The real walk then begins from behind: at speed 1 over 1 second they go from 100
    // to 1 unit behind, and 60 frames bring them to 0.
    place(Elsewhere);
    shown.RunFrame(Instant);
    place(seconds);
    shown.RunFrame(Instant);
    for (double left = seconds - Step; left > -Step / 2; left -= Step)
    {
        place(left);
        shown.RunFrame(Step);
    }
}

Picture Studio::Take(int width, int height, float above, float enlarged)
{
    Display::Resize(width, height);
    const Vector3 forward = FromEuler(Pitch, Yaw, 0) * Vector3(0, 0, 1);
    const Vector3 focus = middle + Vector3(0, above, 0);
    const Vector3 ground = focus - forward * (focus.y / forward.y);
    shown.LookAt(ground.x, ground.z, static_cast<float>(height) / 2 / PixelsPerUnit / enlarged, Yaw, Pitch);
    shown.RunFrame(0.001);
    return shown.Take(0.001);
}

void Perform(SettlerAgent& resident, const Act& act)
{
    SettlerState::Of(resident).Does(act.Does);
    if (act.Prepare) act.Prepare(resident.Record);
}

std::vector<int> VariedSeeds(int count, int first)
{
    std::vector<int> seeds;
    // One counter for each value, indexed by the value itself, so each array needs at least as
    // many places as its kind has values.
    std::array<int, 10> hair{};
    std::array<int, 7> details{};
    std::array<int, 6> accessories{};
    std::array<int, 7> skins{};
    // Each round goes through the same 400 candidates with a looser limit. In the first, a hair
    // style may occur once and the other features twice; in the second, twice and four times. This
    // spreads the looks before any repeats. Count must not exceed 400, since there are no more
    // candidates to end the loop.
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
}
