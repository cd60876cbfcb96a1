#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/online/AccountForm.h"

#include <functional>
#include <memory>
#include <string>

// The account gateway between the opening and the colony: sign-in, new account, lost password, e-mail to be verified,
// update to be installed, and then the colony being prepared. It holds the form and nothing else; every account action
// is a call on the online client, whose state it shows. It lives on an object of its own, from the end of the opening
// to the end of the root's boot.
namespace Vantreth
{
class AccountScreenLook;
class VantrethOnlineSystem;

class VantrethStartupAccountScreen : public Component
{
public:
    static constexpr double FadeSeconds = 0.36;

    VantrethStartupAccountScreen();
    ~VantrethStartupAccountScreen() override;

    static VantrethStartupAccountScreen* Create(VantrethOnlineSystem* onlineSystem);

    // The root has begun to load the colony: the page stays and shows this line.
    void ShowColonyLoading(const std::string& message);
    // Fades and removes itself.
    void Finish();

    void OnCreated() override;
    void OnUpdate() override;
    void OnGui() override;

private:
    enum class Page
    {
        Update,
        Verification,
        Loading,
        Recovery,
        SignIn
    };
    // The place of the next element; positions below are in units of the scale.
    struct Column;

    Page CurrentPage() const;
    float PageHeight(Page page) const;
    void DrawPanel(Page page);
    void DrawUpdatePage(Column column);
    void DrawVerificationPage(Column column);
    void DrawLoadingPage(Column column);
    void DrawRecoveryPage(Column column);
    void DrawSignInPage(Column column);
    void DrawProviders(const Column& column, bool isBusy);
    void DismissKeyboardWhenDone();

    bool HasRunningRequest() const;
    std::string ClientStatus() const;
    void SwitchForm();
    void SubmitAccount();
    // Hands the outcome on, as long as this screen lives.
    std::function<void(bool success, const std::string& message)>
    Answer(void (VantrethStartupAccountScreen::*handler)(bool success, const std::string& message));
    void SetResult(bool success, const std::string& message);
    void SetRecoveryResult(bool success, const std::string& message);

    Handle<VantrethOnlineSystem> online;
    std::unique_ptr<AccountScreenLook> look;
    AccountForm form;
    // What this screen has to say itself; while it is blank, the client's status shows.
    std::string localStatus;
    bool createMode = false;
    bool recoveryMode = false;
    bool buildingColony = false;
    // Without a keyring, each start asks for the password.
    bool canStaySignedIn = false;
    // Real time since the start; -1 for never.
    double finishStartedAt = -1;
    double dismissKeyboardAt = -1;
};
}
