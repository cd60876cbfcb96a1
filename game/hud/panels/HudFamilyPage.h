#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

// The founders' family, from their bond to the grown child: how the child does, and what an adult can do for it now.
namespace Vantreth
{
class FamilySystem;
enum class ChildCareAction : int;

class HudFamilyPage final : public HudPage
{
public:
    explicit HudFamilyPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Family) {}

    void Build(Element& root) override;
    // A selected resident is the one who cares.
    void Open() override;
    void Refresh() override;

private:
    enum Measure
    {
        Growth,
        Development,
        Nutrition,
        Comfort,
        Learning,
        Bond,
        MeasureCount
    };
    struct Meter
    {
        Label* Caption = nullptr;
        Element* Fill = nullptr;
    };

    void BuildGrowth(Element& column);
    void BuildCare(Element& column);
    static Meter AddMeter(Element& column, std::string_view caption, const Color& color);

    void RefreshMeters(const FamilySystem& family) const;
    void RefreshCare(const FamilySystem& family);
    std::string StoryLine(const FamilySystem& family) const;
    std::string History(const FamilySystem& family) const;

    // None while nobody lives in the colony.
    SettlerAgent* Caregiver();
    void ChooseNextCaregiver();
    void Care(ChildCareAction action);
    void ViewChild();

    Label* summary = nullptr;
    Label* guidance = nullptr;
    Label* history = nullptr;
    std::array<Meter, MeasureCount> meters;
    StableButton* viewChild = nullptr;
    StableButton* caregiver = nullptr;
    // In the order of ChildCareAction.
    std::array<StableButton*, 4> careButtons{};
    // Among the colony's residents.
    std::size_t caregiverIndex = 0;
};
}
