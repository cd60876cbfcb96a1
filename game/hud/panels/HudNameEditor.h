#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <limits>
#include <string>

namespace Engine
{
class TextField;
}

// Where a name becomes part of the colony's record: a resident's one change of name, and the name of a newborn. That
// one opens by itself and stays until the child has a name.
namespace Vantreth
{
class HudNameEditor final : public HudPage
{
public:
    explicit HudNameEditor(VantrethHud& hud) : HudPage(hud, HudOverlay::NameEditor) {}

    void Build(Element& root) override;
    // For the selected resident; nothing happens once the one change has been used.
    void Open() override;
    void Watch() override;
    void Refresh() override;
    void Leave() override { Leave(HudOverlay::ResidentProfile); }

protected:
    bool MayClose() override;
    void OnClosed() override;

private:
    struct Verdict
    {
        std::string Sentence;
        bool IsValid = false;
    };

    void OpenForNewborn();
    void ShowWith(const std::string& name);
    void FocusField();
    Verdict Judge(const std::string& typed) const;
    void RefreshVerdict();
    void Suggest();
    // The next one that nobody has, or this.
    std::string NextSuggestion(const std::string& otherwise);
    void Confirm();
    // On to the page that the player came from, or that the name has opened.
    void Leave(HudOverlay next);

    Label* title = nullptr;
    Label* description = nullptr;
    Label* identity = nullptr;
    TextField* field = nullptr;
    Label* status = nullptr;
    StableButton* suggestion = nullptr;
    StableButton* confirm = nullptr;
    StableButton* cancel = nullptr;

    bool isForNewborn = false;
    // Whose name changes; none for a newborn.
    Handle<SettlerAgent> resident;
    int suggestionOffset = 0;
    double landTouchedAt = -std::numeric_limits<double>::infinity();
};
}
