#include "game/hud/panels/HudOnlinePages.h"

#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/input/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr const char* PageNames[] = {"OnlinePageAccount", "OnlinePageFriends", "OnlinePageClan", "OnlinePageMarket",
                                     "OnlinePageSupport"};
constexpr const char* TabCaptions[] = {"ACCOUNT", "FRIENDS", "CLAN", "MARKET", "SUPPORT"};
constexpr std::size_t ShownBulletins = 3;

std::vector<std::string> GoodsOf(const VantrethOnlineSystem& online)
{
    std::vector<std::string> ids;
    for (const OnlineStoreOffer& offer : online.StoreOffers()) ids.push_back(offer.offerId);
    for (const OnlineMarketListing& listing : online.MarketListings()) ids.push_back(listing.id);
    return ids;
}
}

const char* HudOnlinePages::OnlinePageElementName(OnlinePage page) { return PageNames[static_cast<int>(page)]; }

VantrethOnlineSystem* HudOnlinePages::Online() const { return hud.Game()->Online; }

// ---- The overlay

void HudOnlinePages::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({24, 20, 24, 18});
    card.Add(CreateLabel("VANTRETH NETWORK", 25, VantrethPalette::Cream, true));
    onlineStatusLabel = &card.Add(CreateLabel("Connecting account...", 14, HudColors::MutedText, false));
    // A long message of the service takes its room from the pages below.
    onlineStatusLabel->SetMargin(Side::Top, 4).SetMinHeight(38);
    onlineCloseButton = &AddCloseButton(card, "CLOSE", 120, 22, 18);

    Element& tabs = card.Add<Element>();
    tabs.SetName("VantrethOnlineTabs").SetRow().SetHeight(48).SetMargin(Side::Top, 7).SetShrink(0);
    for (int i = 0; i < PageCount; ++i)
    {
        const auto page = static_cast<OnlinePage>(i);
        onlinePageTabs[static_cast<std::size_t>(i)] = &AddButton(
            tabs, TabCaptions[i], 174, 44, i + 1 < PageCount ? 9.0f : 0.0f, [this, page] { ShowOnlinePage(page); });
    }
    StackUpright(tabs, 3);

    onlineScroll = &card.Add<ScrollView>();
    onlineScroll->SetName("VantrethOnlineScroll").SetShrink(1).SetMargin(Side::Top, 7).SetClips();
    onlineContent = &onlineScroll->Content();

    if (VantrethOnlineSystem* online = Online()) online->Changed.Subscribe(hud, [this] { HandleOnlineChanged(); });
}

void HudOnlinePages::Reshape() { onlineScroll->SetHeight(IsNarrow() ? 700 : 476); }

void HudOnlinePages::Open()
{
    hud.Close(HudOverlay::Settings);
    if (VantrethOnlineSystem* online = Online()) online->RefreshOnlineData();
    hasNews = true;
    Show(HudClears::Nothing);
}

bool HudOnlinePages::MayClose()
{
    if (!IsGate()) return true;
    hud.ShowToast("A Vantreth account is required before entering the colony.");
    return false;
}

void HudOnlinePages::ShowOnlinePage(OnlinePage page)
{
    if (page != OnlinePage::Account && IsGate())
    {
        hud.ShowToast("Create an account or sign in first.");
        page = OnlinePage::Account;
    }
    if (activeOnlinePage != page) onlineScroll->SetScrollOffset(0);
    activeOnlinePage = page;
    RefreshOnlinePanel();
}

bool HudOnlinePages::IsGate() const { return hud.Find<HudTimeControl>()->IsAccountGateActive(); }

void HudOnlinePages::ShowAsGate()
{
    if (activeOnlinePage != OnlinePage::Account) StopTyping();
    activeOnlinePage = OnlinePage::Account;
    SetDisplay(onlineCloseButton, false);
    if (IsOpen()) return hud.Find<HudPageStack>()->BringToFront(*this);
    Show(HudClears::Nothing);
    // Enter would confirm the name that stands half typed below.
    Layer().Focus();
}

void HudOnlinePages::EndGate()
{
    Close();
    SetDisplay(onlineCloseButton, true);
}

// A hidden field would keep the keys of the camera.
void HudOnlinePages::OnClosed() { StopTyping(); }

TextField* HudOnlinePages::FieldInUse() const { return HudTypedTexts::FindFocused(*onlineContent); }

void HudOnlinePages::StopTyping()
{
    if (TextField* field = FieldInUse()) field->Blur();
}

void HudOnlinePages::HandleOnlineChanged()
{
    hud.Find<HudTimeControl>()->UpdateRequiredAccountGate();
    hasNews = true;
}

void HudOnlinePages::Refresh()
{
    if (hud.IsTimeForTexts() && HasClanHall() != showsClanHall) hasNews = true;
    // A rebuilt page would swallow the tap that has just begun on it, and answers come by the dozen.
    if (!hasNews || VantrethHud::IsFingerDown()) return;
    // Nor can a new field go on with a word that an input method is still composing in the old one.
    const TextField* field = FieldInUse();
    if (!field || !field->IsComposing()) RefreshOnlinePanel();
}

HudOnlinePages::Answered HudOnlinePages::Completion(HudTypedTexts sent)
{
    // The answer may come when the interface is gone.
    return [this, owner = Handle<VantrethHud>(&hud), sent = std::move(sent)](bool success, const std::string& message) {
        if (!owner) return;
        hud.ShowToast(message);
        if (success) typed.Forget(sent, *onlineContent);
        hasNews = true;
    };
}

// ---- Orders

StableButton& HudOnlinePages::AddOrder(Element& row, std::string_view caption, float width, float height,
                                       OrderState state, const std::vector<TextField*>& fields,
                                       std::function<void(Answered)> send)
{
    const auto give = [this, fields, send = std::move(send)] {
        // What it takes from a field can't be sent twice: the first answer empties it.
        if (fields.empty() && Time::Unscaled() < changedAt + SecondsToNotice) return;
        isOrderUnderWay = true;
        RefreshOrders();
        send([this, owner = Handle<VantrethHud>(&hud), needsNoText = fields.empty(),
              tell = Completion(HudTypedTexts::Sent(fields))](bool success, const std::string& message) {
            if (!owner) return;
            isOrderUnderWay = false;
            if (needsNoText) changedAt = Time::Unscaled();
            tell(success, message);
            RefreshOrders();
            // What was refused has mostly changed since it was read, as when somebody else has bought the settler.
            if (!success && Online()->IsOnline()) Online()->RefreshOnlineData();
        });
    };
    // Nor does the second half of a double tap send the empty field, or take what the answer has brought there.
    StableButton& button = AddButton(row, caption, width, height, 0, Once(give));
    // Whatever stands beside it makes room.
    button.SetShrink(0);
    EnsurePrimaryTouchTarget(&button, width, height);
    for (TextField* field : fields)
    {
        field->OnTextChanged([this](const std::string&) { RefreshOrders(); });
        field->OnEntered([&button] { button.Click(); });
    }
    orders.push_back({&button, state, fields});
    return button;
}

void HudOnlinePages::RefreshOrders()
{
    const auto isFilledIn = [](const TextField* field) { return !IsBlank(field->Text()); };
    for (const auto& [button, state, fields] : orders)
    {
        if (state == OrderState::Closed)
        {
            SetButtonLocked(button);
            continue;
        }
        const bool isEnabled = !isOrderUnderWay;
        const bool isGolden = isEnabled && state == OrderState::Ready && std::ranges::all_of(fields, isFilledIn);
        const Color& waiting = isEnabled ? VantrethPalette::Cream : HudColors::MutedText;
        SetEnabledIfChanged(button, isEnabled);
        SetButtonColors(button, isGolden ? VantrethPalette::Gold : HudColors::ButtonColor,
                        isGolden ? VantrethPalette::Ink : waiting);
    }
}

// ---- Building the pages

void HudOnlinePages::RefreshOnlinePanel()
{
    hasNews = false;
    VantrethOnlineSystem* online = Online();
    SetTextIfChanged(onlineStatusLabel, online ? online->AccountSummary() + "\n" + online->StatusMessage()
                                               : "The Vantreth account service is unavailable.");

    // Signed out the form starts empty each time; what is typed on the other pages survives the rebuild.
    if (keepsTexts) typed.Note(*onlineContent);
    keepsTexts = online && online->HasAccount();
    orders.clear();
    onlineContent->Clear();
    if (!online) return;

    if (std::vector<std::string> now = GoodsOf(*online); now != goods)
    {
        goods = std::move(now);
        changedAt = Time::Unscaled();
    }
    showsClanHall = HasClanHall();
    BuildAccountCard(*online);
    if (!online->Announcements().empty()) BuildBulletins(*online);
    if (keepsTexts)
    {
        BuildFriends(*online);
        BuildClan(*online);
        BuildDailySettlers(*online);
        BuildMarket(*online);
        BuildSupport(*online);
    }
    else if (activeOnlinePage != OnlinePage::Account) BuildAccountRequired();
    ApplyOnlinePageVisibility();
    if (keepsTexts) typed.GiveBack(*onlineContent);
    RefreshOrders();
}

bool HudOnlinePages::HasClanHall() const
{
    const BuildingSystem* buildings = hud.Game()->Buildings;
    return buildings && buildings->HasBuilding(BuildingKind::ClanTownHall);
}

void HudOnlinePages::ApplyOnlinePageVisibility()
{
    for (int i = 0; i < PageCount; ++i)
    {
        const auto page = static_cast<OnlinePage>(i);
        SetTabState(onlinePageTabs[static_cast<std::size_t>(i)], page == activeOnlinePage,
                    IsGate() && page != OnlinePage::Account);
    }
    const std::string_view active = OnlinePageElementName(activeOnlinePage);
    for (const auto& card : onlineContent->Children()) card->SetDisplayed(card->Name() == active);
}

void HudOnlinePages::BuildAccountCard(VantrethOnlineSystem& online)
{
    const bool isKnown = online.HasAccount();
    const bool mustSignInAgain = isKnown && online.HasSessionExpired() && !online.UpdateRequired();
    const std::string name = isKnown ? online.Account()->username : "";
    std::string description = "Create an account or sign in to begin. This same account opens your website profile and "
                              "protects your colony in cloud saving.";
    if (mustSignInAgain)
        description =
            Fill("This is the colony of {0}. To play another one, or after a forgotten password, tap SIGN OUT.", name);
    else if (isKnown)
        description = Fill("Signed in as {0}. Server gold is separate from ordinary colony resources and cannot be "
                           "edited through a save file.",
                           name);
    Element& card = CreateOnlineCard(OnlinePage::Account, "PLAYER ACCOUNT & CLOUD SAVE", description);
    if (mustSignInAgain) BuildReturnForm(card, online);
    else if (isKnown) BuildSignedInAccount(card, online);
    else BuildSignInForm(card, online);
    // The options, which have it as well, can't be reached then.
    if (IsGate() && !Device::Current().IsMobile)
        AddButton(CreateOnlineActionRow(card), "QUIT GAME", 135, 44, 0, [] { Application::RequestQuit(); });
}

void HudOnlinePages::BuildSignedInAccount(Element& card, VantrethOnlineSystem& online)
{
    if (online.RequiresEmailVerification())
    {
        AddLine(card, Fill("VERIFY {0} BEFORE ENTERING THE COLONY", ToUpper(online.Account()->email)),
                VantrethPalette::Gold, true);
        Element& verification = CreateOnlineActionRow(card);
        StableButton& check = AddButton(verification, "CHECK VERIFICATION", 220, 44, 8,
                                        [this, &online] { online.CheckAccountVerification(Completion()); });
        SetButtonColors(&check, VantrethPalette::Gold, VantrethPalette::Ink);
        AddButton(verification, "RESEND EMAIL", 180, 44, 0,
                  [this, &online] { online.ResendAccountVerification(Completion()); });
    }
    AddLine(card,
            Fill("Cloud revision {0}  •  {1} account settler{1:|s}  •  {2} friend{2:|s}",
                 online.Cloud() ? online.Cloud()->revision : 0, online.OwnedSettlers().size(), online.Friends().size()),
            HudColors::MutedText, true)
        .SetMargin(Side::Top, 8);
    Element& row = CreateOnlineActionRow(card);
    if (online.UpdateRequired())
    {
        StableButton& update =
            AddButton(row, "DOWNLOAD THE LATEST VANTRETH", 330, 44, 8, [&online] { online.OpenRequiredUpdatePage(); });
        SetButtonColors(&update, VantrethPalette::Gold, VantrethPalette::Ink);
        // The service may have taken it back.
        AddButton(row, "RECONNECT", 145, 44, 0, [&online] { online.RefreshOnlineData(); });
        return;
    }
    const bool isCutOff = online.RequiresAccountGate() && !online.RequiresEmailVerification();
    StableButton& refresh =
        AddButton(row, isCutOff ? "RECONNECT" : "REFRESH", 145, 44, 8, [&online] { online.RefreshOnlineData(); });
    StableButton& signOut = AddSignOut(row);
    // Only closing the program leads on then, as the status says.
    if (online.IsRestartPending())
    {
        SetButtonLocked(&refresh);
        SetButtonLocked(&signOut);
    }
    else if (isCutOff) SetButtonColors(&refresh, VantrethPalette::Gold, VantrethPalette::Ink);
}

StableButton& HudOnlinePages::AddSignOut(Element& row)
{
    return AddButton(row, "SIGN OUT", 135, 44, 0, Once([this] { hud.Find<HudTimeControl>()->SignOut(); }));
}

void HudOnlinePages::BuildSignInForm(Element& card, VantrethOnlineSystem& online)
{
    TextField& username = CreateOnlineInput(card, "Username or verified email", false);
    TextField& password = CreateOnlineInput(card, "Password (12+ characters to create)", true);
    TextField& email = CreateOnlineInput(card, "Email (required when creating an account)", false);

    Element& row = CreateOnlineActionRow(card);
    StableButton& create = AddButton(row, "CREATE ACCOUNT", 220, 46, 10, [this, &online, &username, &password, &email] {
        online.CreateAccount(username.Text(), password.Text(), email.Text(), username.Text(), Completion());
    });
    StableButton& signIn = AddButton(row, "SIGN IN", 180, 46, 0, [this, &online, &username, &password] {
        online.SignIn(username.Text(), password.Text(), Completion());
    });
    for (TextField* field : {&username, &password}) field->OnEntered([&signIn] { signIn.Click(); });
    email.OnEntered([&create] { create.Click(); });
    BuildProviders(card, online);
}

// The service knows the sign-in no more, and the open colony waits for its own player.
void HudOnlinePages::BuildReturnForm(Element& card, VantrethOnlineSystem& online)
{
    TextField& username = CreateOnlineInput(card, "Username or verified email", false);
    TextField& password = CreateOnlineInput(card, "Password", true);
    username.SetTextSilently(online.Account()->username);
    const auto enter = [this, &online, &username, &password] {
        // Whoever chose not to stay signed in has not changed their mind.
        online.SignIn(username.Text(), password.Text(), online.RememberLoginByDefault(), Completion());
    };
    Element& row = CreateOnlineActionRow(card);
    StableButton& signIn = AddButton(row, "SIGN IN", 180, 44, 10, Once(enter));
    SetButtonColors(&signIn, VantrethPalette::Gold, VantrethPalette::Ink);
    for (TextField* field : {&username, &password}) field->OnEntered([&signIn] { signIn.Click(); });
    AddSignOut(row);
    BuildProviders(card, online);
}

void HudOnlinePages::BuildProviders(Element& card, VantrethOnlineSystem& online)
{
    const auto& configuration = online.ProviderConfiguration();
    if (!configuration || !(configuration->providers.google || configuration->providers.apple)) return;
    Element& providers = CreateOnlineActionRow(card);
    AddButton(providers, configuration->providers.apple ? "CONTINUE WITH GOOGLE / APPLE" : "CONTINUE WITH GOOGLE", 300,
              46, 0, [this, &online] { online.BeginBrowserProviderSignIn(Completion()); });
    AddLine(card, "A secure Vantreth page opens in your browser, then returns this same shared account to the game.",
            HudColors::MutedText, false)
        .SetMargin(Side::Top, 5);
}

void HudOnlinePages::BuildBulletins(VantrethOnlineSystem& online)
{
    Element& card = CreateOnlineCard(OnlinePage::Account, "COLONY NETWORK BULLETINS",
                                     "Official service notices and community updates published by the Vantreth team.");
    const auto& bulletins = online.Announcements();
    for (std::size_t i = 0; i < std::min(bulletins.size(), ShownBulletins); ++i)
    {
        const auto& bulletin = bulletins[i];
        const Color color = bulletin.severity == "important"     ? VantrethPalette::Gold
                            : bulletin.severity == "maintenance" ? Color(0.93f, 0.56f, 0.31f)
                                                                 : HudColors::MutedText;
        AddLine(card, ToUpper(bulletin.severity) + "  •  " + bulletin.title, color, true);
        AddLine(card, bulletin.body, VantrethPalette::Cream, false).SetMargin(Side::Bottom, 8);
    }
}

void HudOnlinePages::BuildAccountRequired()
{
    Element& card =
        CreateOnlineCard(activeOnlinePage, "ACCOUNT REQUIRED",
                         "Sign in on the Account page before using friends, clans, the market, or player support.");
    AddButton(card, "OPEN ACCOUNT PAGE", 230, 46, 0, [this] {
        ShowOnlinePage(OnlinePage::Account);
    }).SetMargin(Side::Top, 10);
}

// ---- The blocks of all pages

Element& HudOnlinePages::CreateOnlineCard(OnlinePage page, std::string_view title, std::string_view description)
{
    Element& card = ApplyCardStyle(onlineContent->Add<Element>());
    card.SetName(OnlinePageElementName(page)).SetPaddings({18, 14, 18, 14}).SetMargin(Side::Bottom, 12);
    card.Add(CreateLabel(title, 15, VantrethPalette::Gold, true));
    AddLine(card, description, HudColors::MutedText, false).SetMargin(Side::Top, 4).SetMargin(Side::Bottom, 6);
    return card;
}

Label& HudOnlinePages::AddLine(Element& parent, std::string_view text, const Color& color, bool isBold)
{
    return parent.Add(CreateLabel(text, 14, color, isBold));
}

void HudOnlinePages::AddNote(Element& card, std::string_view text, const Color& color, bool isBold)
{
    AddLine(card, text, color, isBold).SetMargin(Side::Top, 3).SetMargin(Side::Bottom, 3);
}

TextField& HudOnlinePages::CreateOnlineInput(Element& parent, std::string_view placeholder, bool isMasked)
{
    TextField& field = parent.Add<TextField>();
    field.SetMasked(isMasked);
    field.SetCornerRadius(7);
    field.SetName(Replace(placeholder, " ", "")).SetSize(620, 42).SetMargin(Side::Top, 7);
    Label& name = AddLine(parent, placeholder, HudColors::MutedText, false);
    name.SetMargin(Side::Top, 2).SetPickable(true).OnClick([&field] { field.Focus(); });
    return field;
}

TextField& HudOnlinePages::CreateInlineOnlineInput(Element& parent, std::string_view placeholder, float width)
{
    TextField& field = parent.Add<TextField>();
    field.SetCornerRadius(7);
    field.SetTooltip(placeholder).SetSize(width, 42).SetMargin(Side::Right, 9);
    return field;
}

Element& HudOnlinePages::CreateOnlineActionRow(Element& parent)
{
    Element& row = parent.Add<Element>();
    row.SetRow().SetAlignItems(Align::Center).SetMargin(Side::Top, 8).SetMinHeight(44);
    return row;
}

StableButton& HudOnlinePages::AddButton(Element& row, std::string_view caption, float width, float height,
                                        float marginRight, std::function<void()> action)
{
    StableButton& button = row.Add(CreateButton(caption, width, height));
    button.SetMargin(Side::Right, marginRight);
    button.Clicked.Subscribe(hud, std::move(action));
    return button;
}
}
