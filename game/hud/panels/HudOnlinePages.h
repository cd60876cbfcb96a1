#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudTypedTexts.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
class ScrollView;
}

namespace Vantreth
{
class VantrethOnlineSystem;
struct OnlineClanDetailsResponse;

// The colony's window onto the online service: account and cloud copy, bulletins, and the pages that need an account,
// for friends, clan, market and support. It is also the face of the account gate, which closes every way out of the
// account page until the account is in order. The pages hold no data; each refresh builds them anew from what the
// client knows. What the player is typing outlives that.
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
    void Reshape() override;

    // The gate: the account page without a way to close it, above everything else.
    void ShowAsGate();
    void EndGate();

private:
    using Answered = std::function<void(bool success, const std::string& sentence)>;

    bool MayClose() override;
    void OnClosed() override;
    bool IsGate() const;
    void HandleOnlineChanged();
    void ShowOnlinePage(OnlinePage page);
    void RefreshOnlinePanel();
    static const char* OnlinePageElementName(OnlinePage page);

    VantrethOnlineSystem* Online() const;
    bool HasClanHall() const;
    void ApplyOnlinePageVisibility();
    // None while nobody types on these pages.
    TextField* FieldInUse() const;
    void StopTyping();

    void BuildAccountCard(VantrethOnlineSystem& online);
    void BuildSignedInAccount(Element& card, VantrethOnlineSystem& online);
    StableButton& AddSignOut(Element& row);
    void BuildSignInForm(Element& card, VantrethOnlineSystem& online);
    void BuildReturnForm(Element& card, VantrethOnlineSystem& online);
    void BuildProviders(Element& card, VantrethOnlineSystem& online);
    void BuildBulletins(VantrethOnlineSystem& online);
    void BuildAccountRequired();

    // ---- Friends, clan, market and support
    void BuildFriends(VantrethOnlineSystem& online);
    void BuildClan(VantrethOnlineSystem& online);
    void BuildClanLife(Element& card, VantrethOnlineSystem& online, const OnlineClanDetailsResponse& clan);
    void BuildDailySettlers(VantrethOnlineSystem& online);
    void BuildMarket(VantrethOnlineSystem& online);
    void BuildNextToList(Element& card, VantrethOnlineSystem& online);
    void BuildSupport(VantrethOnlineSystem& online);

    // ---- The blocks of all pages
    Element& CreateOnlineCard(OnlinePage page, std::string_view title, std::string_view description);
    // A line of a list, with some air around it.
    static void AddNote(Element& card, std::string_view text, const Color& color = HudColors::MutedText,
                        bool isBold = false);
    static Label& AddLine(Element& parent, std::string_view text, const Color& color, bool isBold);
    TextField& CreateOnlineInput(Element& parent, std::string_view placeholder, bool isMasked);
    static TextField& CreateInlineOnlineInput(Element& parent, std::string_view placeholder, float width);
    Element& CreateOnlineActionRow(Element& parent);
    StableButton& AddButton(Element& row, std::string_view caption, float width, float height, float marginRight,
                            std::function<void()> action);

    // The answer of an operation that the player has started: a toast, and the pages anew. What it sent is emptied when
    // it has succeeded.
    Answered Completion(HudTypedTexts sent = {});

    // ---- Orders, each of which may cost gold. From the tap until the answer all their buttons rest, also when the
    // pages are built anew meanwhile: a double tap would buy twice. Nor does BUY sell what has just come up under the
    // finger: the next row after a trade, or one that somebody has listed.
    enum class OrderState
    {
        // The service will say whether it can be done.
        Open,
        // Stands out as soon as its fields are filled in: nothing else is in the way.
        Ready,
        Closed
    };
    // The fields are those whose texts it sends.
    StableButton& AddOrder(Element& row, std::string_view caption, float width, float height, OrderState state,
                           const std::vector<TextField*>& fields, std::function<void(Answered)> send);
    void RefreshOrders();

    Label* onlineStatusLabel = nullptr;
    StableButton* onlineCloseButton = nullptr;
    std::array<StableButton*, PageCount> onlinePageTabs{};
    ScrollView* onlineScroll = nullptr;
    Element* onlineContent = nullptr;
    OnlinePage activeOnlinePage = OnlinePage::Account;
    bool hasNews = true;
    bool showsClanHall = false;

    HudTypedTexts typed;
    bool keepsTexts = false;

    struct OrderButton
    {
        StableButton* Button;
        OrderState State;
        std::vector<TextField*> Fields;
    };
    std::vector<OrderButton> orders;
    bool isOrderUnderWay = false;
    // All that BUY stands beside, from above.
    std::vector<std::string> goods;
    double changedAt = 0;
};
}
