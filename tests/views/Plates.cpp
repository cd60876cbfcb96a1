#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/residents/ColonyResidents.h"
#include "game/world/WorldGrid.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"
#include "tests/views/Studio.h"

#include <iterator>

using namespace Vantreth;

// People with their names above them, as the colony is seen in play: every name must be readable.
namespace
{
using enum Doing;
struct Person
{
    const char* Name;
    float X, Z;
    Act Does;
};

// A group around a meal, two pairs, and some on their own.
constexpr Person People[] = {
    {"Ada", -0.2f, 0.3f, {{Eating, "Eating root stew"}}},
    {"Rowan", 0.6f, -0.1f, {{Chatting, "Chatting about weather"}}},
    {"Maren", 0.9f, 0.8f, {{Chatting, "Chatting about weather"}}},
    {"Tobias", 0.1f, 1.1f, {{Recreation, "Recreation time"}}},
    {"Wilhelmina", -0.7f, 1.0f, {{Drinking, "Drinking clean water"}}},
    {"Ivo", 3.1f, 2.4f, {{Chopping, "Chopping timber at camp 20%"}}},
    {"Anne-Sophie Berg", 3.7f, 2.0f, {{Waiting, "Waiting for storage"}}},
    {"Kestrel", -3.2f, 2.2f, {{Building, "Building roof  20%"}}},
    {"Old Tom", -3.0f, 3.0f, {{Hauling, "Hauling supplies to Shelter", true}}},
    {
        "Brannoc",
        2.2f,
        -2.6f,
        {{Mining, "Mining stone at quarry 20%"}},
    },
    {"Saoirse", -2.0f, -2.2f, {{Farming, "Planting seed rows"}}},
    {"Elin", 4.6f, -0.4f, {{Ready, "Waiting"}}},
};
constexpr std::size_t Selected = 1;

void SettleCrowd(VantrethGame& game, int seed)
{
    const std::vector<int> looks = VariedSeeds(static_cast<int>(std::size(People)), seed + 5000);
    for (std::size_t i = 0; i < std::size(People); ++i)
    {
        const Person& person = People[i];
        SettlerSaveData record;
        record.Id = record.DisplayName = person.Name;
        record.AppearanceSeed = looks[i];
        // Some are hurt, and one is ill.
        record.Health = i % 4 == 3 ? 52.0f : 100.0f;
        if (i == 10) record.Illness = IllnessKind::Fever, record.IllnessSeverity = 40;
        record.HasHuntingBow = i % 3 == 0;
        record.HasIronSword = i % 3 == 1;
        record.HasPaddedArmor = i % 4 == 1;
        const GridPosition tile = WorldGrid::WorldToGrid({person.X, 0, person.Z});
        const float height = game.World->GetStandingPosition(tile).y;
        SettlerAgent& resident = game.Residents->AddResident(record, {person.X, height, person.Z});
        resident.Object().SetRotation(FromEuler(0, static_cast<float>(i) * 77, 0));
        Perform(resident, person.Does);
    }
    game.Settlers()[Selected]->SetSelected(true);
}

void TakePlates(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    SettleCrowd(shown.Game(), seed);
    constexpr struct
    {
        const char* Name;
        int Width, Height;
    } Screens[] = {{"small", 1280, 720}, {"phone", 2400, 1080}};
    constexpr Moment Moments[] = {{"meadow-noon", SeasonKind::Summer, Noon},
                                  {"meadow-night", SeasonKind::Summer, 0.85f},
                                  {"snow-noon", SeasonKind::Winter, Noon},
                                  {"snow-night", SeasonKind::Winter, 0.85f}};
    for (const Moment& moment : Moments)
        for (const auto& screen : Screens)
            for (const float zoom : {6.25f, 7.15f})
            {
                Display::Resize(screen.Width, screen.Height);
                shown.LookAt(0.5f, 0.5f, zoom);
                Show(shown, moment);
                for (int i = 0; i < 60; ++i) shown.RunFrame(1 / 60.0);
                const std::string name = std::string("plates-") + moment.Name + "-" + screen.Name;
                Save(shown.Take(), folder / (name + (zoom < 7 ? "-near.png" : ".png")));
            }
}

// Bow, sword and armour on their owners, from all sides and over all clothes.
void TakeEquipment(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    VantrethGame& game = shown.Game();
    constexpr int Columns = 6, Rows = 4;
    const std::vector<int> looks = VariedSeeds(Columns, seed + 6000);
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column)
        {
            SettlerSaveData record;
            record.AppearanceSeed = looks[static_cast<std::size_t>(column)];
            record.HasHuntingBow = column % 2 == 0;
            record.HasIronSword = column % 3 != 1;
            record.HasPaddedArmor = column % 3 != 2;
            const Vector3 place = FromEuler(0, 45, 0) * Vector3(0.62f * column - 1.55f, 0, 1.05f * row - 1.6f);
            SettlerAgent& resident = game.Residents->AddResident(record, place + Vector3(0, 0.08f, 0));
            resident.Object().SetRotation(FromEuler(0, 45 + 90.0f * static_cast<float>(row), 0));
        }
    Display::Resize(1920, 1500);
    shown.LookAt(0, 0, 1.7f, 45, 30);
    for (int i = 0; i < 30; ++i) shown.RunFrame(1 / 60.0);
    Save(shown.Take(), folder / "equipment.png");
}

constexpr Sheet Rows[] = {{"equipment", "what people own, on their backs and around them", TakeEquipment},
                          {"plates", "twelve people with their names, in play", TakePlates}};
const TablePart<Sheet> plates("Plates", Rows);
}
