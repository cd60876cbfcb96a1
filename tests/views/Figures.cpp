/*
 * Takes pictures of generated people in the studio: faces in three moods, and whole bodies at four
 * ages from three sides. Each person is placed several times side by side, taken in one picture
 * and cleared away before the next. The people follow from the seed.
 */
#include "engine/draw/Display.h"
#include "game/residents/SettlerAgent.h"
#include "tests/views/Sheet.h"
#include "tests/views/Studio.h"

#include <vector>

using namespace Vantreth;

// Who people are; what they do is in Poses.cpp.
namespace
{
using enum Doing;
constexpr int FaceCount = 24;
constexpr float FaceSpace = 0.32f;

// The pose is the same and only the happiness differs, so what changes between the three faces
// comes from the mood. They stand in this order: calm, cheerful, worried.
constexpr Act Moods[] = {{{Ready}, 0, [](SettlerSaveData& resident) { resident.Happiness = 60; }},
                         {{Ready}, 0, [](SettlerSaveData& resident) { resident.Happiness = 90; }},
                         {{Ready}, 0, [](SettlerSaveData& resident) { resident.Happiness = 20; }}};

void TakeFaces(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Width = 480, Height = 190;
    ContactSheet sheet(FaceCount, Width, Height), large(FaceCount, 2 * Width, 2 * Height);
    for (const int person : VariedSeeds(FaceCount, seed))
    {
        // The three stand at -0.32, 0 and 0.32, which centres the calm one's neighbours around the
        // second.
        float top = 0, right = -FaceSpace;
        for (const Act& mood : Moods)
        {
            SettlerVisualRig& rig = studio.PlaceResident(person, right, 0, mood);
            rig.BeginFocusedInspection(60);
            // Taken from the person's own height, so that the view follows both short and tall
            // people to the face.
            top = rig.WorldHeight();
            right += FaceSpace;
        }
        // Until the eyes are open.
        studio.Play(1.5);
        sheet.Add(studio.Take(Width, Height, top - 0.16f));
        large.Add(studio.Take(2 * Width, 2 * Height, top - 0.16f, 2));
        studio.Clear();
    }
    Save(sheet.All(), folder / "sheet-faces.png");
    Save(large.All(), folder / "sheet-faces-large.png");
}

void TakeBodies(int seed, const std::filesystem::path& folder)
{
    Studio studio(seed);
    constexpr int Count = 6, Width = 2000, Height = 560;
    int number = 0;
    // Another seed than for the faces, so that the choice does not start from the same one.
    for (const int person : VariedSeeds(Count, seed + 1000))
    {
        // Twelve figures 0.355 apart reach from -1.95 to about 1.95, so the row is centred. The
        // four ages stand together for each turn.
        float right = -1.95f;
        for (const float turn : {0.0f, 90.0f, 180.0f})
            for (const FamilyLifeStage stage :
                 {FamilyLifeStage::Toddler, FamilyLifeStage::Child, FamilyLifeStage::Teen, FamilyLifeStage::Adult})
            {
                studio.Place(person, stage, right, turn);
                right += 0.355f;
            }
        Save(studio.Take(Width, Height, 0.45f), folder / ("bodies-" + std::to_string(++number) + ".png"));
        studio.Clear();
    }
}

constexpr Sheet Rows[] = {
    {"faces", "24 people in the close-up, calm, cheerful and worried", TakeFaces},
    {"bodies", "six people at all four ages from three sides", TakeBodies},
};
const TablePart<Sheet> figures("Figures", Rows);
}
