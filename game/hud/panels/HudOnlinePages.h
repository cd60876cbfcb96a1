#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudTypedTexts.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <string>
#include <string_view>

namespace Vantreth
{
class VantrethOnlineSystem;

// The colony's window onto the online service: account and cloud copy, bulletins, and the pages that need an account.
// It is also the face of the account gate, which closes every way out of the account page until the account is in
// order. The pages hold no data; each refresh builds them anew from what the client knows.
class HudOnlinePages final : public HudPage
{
public:
    enum class OnlinePage
    {
        Account,
        Friends,
        Clan,
        Market,
        Support
    };
    static constexpr int PageCount = 5;

    explicit HudOnlinePages(VantrethHud& hud) : HudPage(hud, HudOverlay::Online) {}

    void Build(Element& root) override;
    void Open() override;
    // The pages anew if the client has told something, but never under a finger.
    void Refresh() override;

    // The gate: the account page without a way to close it, above everything else.
    void ShowAsGate();
    void EndGate();

private:
    bool MayClose() override;
    bool IsGate() const;
    void HandleOnlineChanged();
    void ShowOnlinePage(OnlinePage page);
    void RefreshOnlinePanel();
    static const char* OnlinePageElementName(OnlinePage page);

    VantrethOnlineSystem* Online() const;
    void ApplyOnlinePageVisibility();

    void BuildAccountCard(VantrethOnlineSystem& online);
    void BuildSignedInAccount(Element& card, VantrethOnlineSystem& online);
    void BuildSignInForm(Element& card, VantrethOnlineSystem& online);
    void BuildBulletins(VantrethOnlineSystem& online);
    void BuildAccountRequired();

    Element& CreateOnlineCard(OnlinePage page, std::string_view title, std::string_view description);
    TextField& CreateOnlineInput(Element& parent, std::string_view placeholder, bool isMasked);
    Element& CreateOnlineActionRow(Element& parent);
    StableButton& AddButton(Element& row, std::string_view caption, float width, float height, float marginRight,
                            std::function<void()> action);

    // The answer of an operation that the player has started: a toast, and the pages anew. What it sent is emptied when
    // it has succeeded.
    std::function<void(bool, const std::string&)> Completion(HudTypedTexts sent = {});

    Label* onlineStatusLabel = nullptr;
    StableButton* onlineCloseButton = nullptr;
    std::array<StableButton*, PageCount> onlinePageTabs{};
    Element* onlineContent = nullptr;
    OnlinePage activeOnlinePage = OnlinePage::Account;
    bool hasNews = true;
};
}
