#pragma once

#include "engine/math/SeededRandom.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/SeededWorld.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

// Makes the full colony, subject by subject in the order of FullColony.cpp. A subject fills its own fields and draws
// its own numbers, so completing one changes no other. Every value must be one that play could have led to.
namespace Vantreth
{
enum class BuildingKind : int;

struct FullColonyMaker
{
    // From the centre, along the longer axis.
    static constexpr int WallRadius = 10;
    // Where lakes leave a gap in the wall, a second line is longer.
    static constexpr int SecondWallRadius = 20;
    // Fields and houses keep the ground around them free: nothing grows back.
    static constexpr int ProtectedRadius = SecondWallRadius;
    // The whole region.
    static constexpr int SecuredRadius = SeededWorld::Center - 1;

    FullColonyMaker(int seed, std::int64_t utc, int daysOfGrowth);

    // ---- FullColonyTown.cpp: where things stand
    void BuildTown();
    void BuildRoofs();
    void ClearAndRegrow();

    // ---- FullColonyPeople.cpp
    void RaiseFamily();
    void SettleResidents();
    void GiveMemories();
    void Acquaint();

    // ---- FullColonyWork.cpp: what the colony has and makes
    void FillStockpiles();
    void WorkTheFields();
    void WorkTheSites();
    void RunWorkshopAndResearch();
    void CookAndCare();
    void VisitStore();

    // ---- FullColonyFrontier.cpp: who lives and comes from outside
    void ReleaseAnimals(bool isRaid);
    void RememberRaids();
    void SendRaiders();
    void JoinGuild();
    void OpenGate();

    // ---- FullColonyStory.cpp
    void CountDeeds();
    void SetClocks();
    void SetTasks();
    void TellStory();

    // ---- What several subjects ask
    SeededRandom Numbers(int subject) const { return SeededRandom(Record.Seed ^ subject); }
    TerrainKind TerrainAt(GridPosition tile) const;
    // Without water, building, tree or stone.
    bool IsOpen(GridPosition tile) const;
    // All open tiles so far from the centre, along the longer axis.
    std::vector<GridPosition> OpenTiles(int nearest, int farthest) const;
    Vector3 StandingPosition(GridPosition tile) const;
    std::vector<BuildingSaveData*> BuildingsOf(BuildingKind kind) const;
    // A resident with this duty who has no work yet; nobody if all have.
    std::string TakeWorker(SettlerWorkFocus duty);
    // Whoever comes to the gate next.
    SettlerSaveData NextVisitor();
    const SettlerSaveData& AnyResident(SeededRandom& random) const;

    VantrethSaveData Record;
    const std::int64_t Utc;
    // So long somebody has recruited whoever the store offers, and built for them.
    const int DaysOfGrowth;

private:
    void BuildSuburbs(SeededRandom& random);
    void Place(BuildingKind kind, GridPosition tile, bool isFinished, SeededRandom& random);
    bool IsDry(BuildingKind kind, GridPosition tile) const;
    bool CanCarryRoof(GridPosition tile) const;
    void AlignWalls();
    // The nearest free ground, of this kind if there is any.
    GridPosition FindLot(BuildingKind kind, GridPosition wanted, std::optional<TerrainKind> ground = {},
                         int farthest = SecondWallRadius - 2) const;
    // Of a tree or stone that grew there.
    bool IsInTheWay(GridPosition tile, ResourceKind wild) const;
    bool IsTaken(const std::string& name) const;
    void HireSpecialists(SeededRandom& random);
    void RecruitEveryDay();
    void Employ(const OwnedStoreSettlerSaveData& specialist);
    void Live(SettlerSaveData& resident, int number, SeededRandom& random) const;

    const SeededWorld::Terrain terrain;
    std::array<bool, SeededWorld::TileCount> hasBuilding{};
    std::array<bool, SeededWorld::TileCount> hasWildNode{};
    std::vector<std::string> busy;
};

// Takes one out at random.
template <class Value>
Value Draw(std::vector<Value>& values, SeededRandom& random)
{
    const int chosen = random.Next(static_cast<int>(values.size()));
    const Value value = values[chosen];
    values.erase(values.begin() + chosen);
    return value;
}
}
