/*
 * Builds the whole model of a building below the given root: first the shape of its kind, then the
 * threshold, then the signs and details, and for a shelter the repainting. The order matters, as
 * each step looks for parts that earlier ones made. The look of a shelter follows from its id
 * alone, so no choice has to be stored.
 */
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/models/BuildingAmbientVisual.h"
#include "game/buildings/models/ModelParts.h"

#include <iterator>
#include <numeric>

namespace Vantreth
{
namespace
{
// Some families have a roof or a door unlike the usual ones, also after a restart.
void PersonalizeShelter(const std::string& buildingId, SceneObject& root)
{
    constexpr Paint roofs[] = {{"ShelterRoofDark", Hex("794C42"), Cover::Shingles},
                               {"ShelterRoofWarm", Hex("93603F"), Cover::Shingles},
                               {"ShelterRoofWorn", Hex("866055"), Cover::Shingles}};
    constexpr Paint doors[] = {{"ShelterDoorGreen", Hex("4D6350"), Cover::Boards},
                               {"ShelterDoorBlue", Hex("4A6272"), Cover::Boards}};
    // Mixes the letters into one number; unsigned overflow simply wraps. The cast keeps letters
    // beyond 127 from turning negative where char is signed, which would change the result between
    // platforms.
    const unsigned family = std::accumulate(buildingId.begin(), buildingId.end(), 7u, [](unsigned sum, char letter) {
        return (sum ^ static_cast<unsigned char>(letter)) * 2654435761u;
    });
    // A part named here must exist and have a renderer.
    const auto paint = [&](const char* part, const Paint& with) {
        root.Find(part)->Get<MeshRenderer>()->SetMaterial(&MaterialOf(with));
    };
    // One more outcome than there are paints: of the remainders 0 to 3, the last keeps the usual
    // roof. The remainder by 4 rests on bits 16 and 17 alone, while the door is chosen from the
    // top eight, so roof and door vary separately.
    if (const std::size_t roof = (family >> 16) % (std::size(roofs) + 1); roof < std::size(roofs))
        for (const char* slope : {"Roof Left", "Roof Right", "Shelter Entry Canopy"}) paint(slope, roofs[roof]);
    if (const std::size_t door = (family >> 24) % (std::size(doors) + 1); door < std::size(doors))
        paint("Door", doors[door]);
}
}

void BuildingSystem::CreateModel(BuildingKind kind, const std::string& buildingId, SceneObject& root)
{
    switch (kind)
    {
    case BuildingKind::Shelter: CreateShelter(root); break;
    case BuildingKind::Stockpile: CreateStockpile(root); break;
    case BuildingKind::Farm: CreateFarm(root); break;
    case BuildingKind::LumberCamp: CreateLumberCamp(root); break;
    case BuildingKind::Quarry: CreateQuarry(root); break;
    case BuildingKind::Workshop: CreateWorkshop(root); break;
    case BuildingKind::WoodenWall: CreateWoodenWall(root); break;
    case BuildingKind::GuardTower: CreateGuardTower(root); break;
    case BuildingKind::SpikeTrap: CreateSpikeTrap(root); break;
    case BuildingKind::Kitchen: CreateKitchen(root); break;
    case BuildingKind::Clinic: CreateClinic(root); break;
    case BuildingKind::Well: CreateWell(root); break;
    case BuildingKind::Hearth: CreateHearth(root); break;
    case BuildingKind::Bedroll: CreateBedroll(root); break;
    case BuildingKind::DiningTable: CreateDiningTable(root); break;
    case BuildingKind::WoodenGate: CreateWoodenGate(root); break;
    case BuildingKind::ResearchTable: CreateResearchTable(root); break;
    case BuildingKind::ClanTownHall: CreateClanTownHall(root); break;
    }
    if (HasVisibleEntrance(kind)) CreateEntranceThreshold(root, kind);
    // After the shape, because Configure searches it for windows and a chimney. Before the
    // repainting, because it makes the shelter's canopy.
    root.Add<BuildingAmbientVisual>().Configure(kind);
    if (kind == BuildingKind::Shelter) PersonalizeShelter(buildingId, root);
}
}
