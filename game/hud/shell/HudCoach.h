#pragma once

#include "engine/core/Handle.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/PlacementPreviewState.h"
#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/society/story/Lesson.h"

#include <optional>
#include <string>

// The card that leads a new player through the lessons: which one it is, what to do now, and one button for the next
// step. It knows the situation, not only the lesson, and steps aside for the journal, close-ups, other placements and
// critical alerts. Where a control of the interface is the lesson it has no button.
namespace Vantreth
{
class SettlerAgent;

class HudCoach final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

    // What its button does.
    void Press();
    // The lesson waits until somebody is sent to a tree, and this resident can go.
    bool AwaitsTree(const SettlerAgent& resident) const;
    // The building of this lesson is being placed: the card describes the footprint, and its button cancels.
    std::optional<BuildingKind> LessonPlacement() const;
    static std::string PlacementText(BuildingKind kind, PlacementPreviewState state, int obstacles, bool isTouching,
                                     const std::string& shortage);

private:
    // All that the card speaks of.
    struct Situation
    {
        Vantreth::Lesson Lesson{};
        int Progress = 0;
        bool IsIntroduced = false;
        bool HasPlan = false;
        bool IsTreeMarked = false;
        const SettlerAgent* Selected = nullptr;
        const SettlerAgent* Woodcutter = nullptr;

        std::optional<BuildingKind> Placing = {};
        PlacementPreviewState Site = {};
        int Obstacles = 0;
        bool IsTouching = false;
        std::string Shortage = {};

        bool operator==(const Situation&) const = default;
    };
    struct Advice
    {
        std::string Title;
        std::string Instruction;
        // Empty without a button.
        std::string Button;
    };

    bool IsWanted() const;
    void Light(bool isShown);
    Situation Look(std::optional<BuildingKind> placing) const;
    Advice Compose(const Situation& now) const;
    Advice ComposeWoodLesson(const Situation& now) const;
    bool HasUnfinishedPlan(BuildingKind kind) const;
    // Whoever is on wood duty, the selected one first.
    SettlerAgent* FindWoodcutter() const;

    void PlaceOrShow(BuildingKind kind);
    void LeadToTree();
    // As long as the lesson waits for it, the selected resident has a tree to be sent to.
    void KeepTreeMarked();
    void MarkTree(SettlerAgent& resident);
    bool IsMarkShown() const;

    Element* panel = nullptr;
    Label* label = nullptr;
    StableButton* button = nullptr;
    HudShown<Situation> shown;

    Handle<SettlerAgent> markedFor;
    // Also while the answer to an order stands in place of its mark.
    Handle<SceneObject> markedTree;
    double nextTreeSearchAt = 0;
    // When the view moves to it: once for each selection.
    std::optional<double> showsTreeAt;
};
}
