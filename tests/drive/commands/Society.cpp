/*
 * Tells where the colony's story stands, as rows of text taken from four systems in a fixed order:
 * task, family, quarrels, chronicle. It only reads, and a system that the game does not have
 * simply adds no rows.
 */
#include "engine/text/Format.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/QuestSystem.h"
#include "tests/drive/Commands.h"

#include <algorithm>

using namespace Engine;
using namespace Vantreth;

namespace
{
// Signed, because std::min below needs the same type on both sides and std::ssize gives a signed
// count.
constexpr std::ptrdiff_t ToldEntries = 8;

Answer TellStory(Play&)
{
    const VantrethGame& game = OpenColony();
    Answer answer;
    if (const QuestSystem* quests = game.Quests)
        answer.Rows.push_back(Fill("Task {0}: {1}, {2} of {3}", quests->CurrentNumber(), quests->Title(),
                                   quests->Progress(), quests->Target()));
    if (const FamilySystem* family = game.Family) answer.Rows.push_back(family->StatusText());
    // Pairs without an open conflict are left out, so a peaceful colony gets no row here.
    if (const ResidentRelationshipSystem* bonds = game.Relationships)
        for (const ResidentRelationshipOverview& pair : bonds->GetOverview())
            if (pair.UnresolvedConflict)
                answer.Rows.push_back(
                    Fill("Quarrel: {0} and {1}, {2}", pair.FirstName, pair.SecondName, pair.LastMoment));
    if (const ColonyChronicleSystem* chronicle = game.Chronicle)
    {
        const auto& entries = chronicle->Entries();
        // Only the tail is told, oldest first: of 11 entries the loop starts at index 3 and tells
        // 8, of 3 it tells all, and an empty chronicle gives a count of 0 and no rows.
        const auto count = std::min(std::ssize(entries), ToldEntries);
        for (auto entry = entries.end() - count; entry != entries.end(); ++entry)
            answer.Rows.push_back(Fill("{0}  {1}  {2}: {3}", ColonyChronicleSystem::DateLabel(entry->Unix),
                                       ColonyChronicleSystem::CategoryName(entry->Category), entry->Title,
                                       AsRow(entry->Detail)));
    }
    return answer;
}

constexpr Command Rows[] = {
    {"story", "", "tells the current task, how the family stands, open quarrels and the newest of the chronicle",
     TellStory},
};
const TablePart<Command> society("Society", Rows);
}
