#include "game/buildings/BuildingSystem.h"
#include "game/buildings/models/BuildingAmbientVisual.h"

namespace Vantreth
{
void BuildingSystem::CreateModel(BuildingKind kind, SceneObject& root)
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
    root.Add<BuildingAmbientVisual>().Configure(kind);
}
}
