#pragma once

#include "game/residents/Activity.h"

#include <string>

// What a resident carries home, and its way there. Made where it is needed and kept nowhere.
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
enum class DeliveryFailureKind : int;
enum class ResourceKind : int;
struct SettlerSaveData;
struct SettlerState;

// Goods in hand, and whether they are on their way. A load that no stockpile takes stays in the hands, and hinders only
// what would put more into them.
bool CarriesLoad(const SettlerAgent& resident);
bool CarriesDeliverableLoad(const SettlerAgent& resident);
// Food goes first.
ResourceKind KindOfLoad(const SettlerAgent& resident);
// Of the food in its hands: "the boar", "turnips".
std::string SourceOfFood(const SettlerAgent& resident);
// Food or water of which there is too little.
bool CarriesWhatIsShort(const SettlerAgent& resident);
// "4 wood"
std::string LoadInWords(const SettlerAgent& resident);
// For an order that needs empty hands.
bool RefuseForLoad(const SettlerAgent& resident, std::string& message);
// For an order that brings something home: "gathering supplies".
bool HasRoomFor(const VantrethGame& game, ResourceKind kind, const char* work, std::string& message);

// ---- Why something finds no place: for a load in hand, as a reason, and as what somebody does who waits
DeliveryFailureKind FailureOfLoad(const SettlerAgent& resident);
const char* StorageReason(DeliveryFailureKind failure);
// Nothing, if a Stockpile has room for it.
DeliveryFailureKind WhyNotStored(const VantrethGame& game, ResourceKind kind);
Saying StorageActivity(DeliveryFailureKind failure, ResourceKind kind);
// No words: the harvest can come in, or nothing is ripe.
Saying HarvestActivity(const VantrethGame& game);
constexpr Saying FullStorageActivity{Doing::LackingRoom, "Storage is full - tap STORAGE"};

struct SettlerLoads
{
    explicit SettlerLoads(SettlerAgent& resident);

    // ---- Wood, stone and water
    bool BeginResourceDelivery();
    void UpdateResourceDelivery();

    // ---- Food: meat and crops
    bool BeginGameDelivery();
    void BeginFarmHarvestDelivery(int food, const std::string& cropName);
    void UpdateGameDelivery();

    // ---- What its carrier holds because no Stockpile took it
    // On its way, if one takes it by now.
    bool TryBring();
    // Here and now, as loose stock of the colony. All of it finds a place so only while every Stockpile takes every
    // load, or if none is to take it.
    void LayDown();

    SettlerAgent& resident;
    SettlerState& state;
    SettlerSaveData& record;
    VantrethGame& game;

private:
    void HandOverResource();
    void HandOverFood();
};
}
