#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <memory>
#include <string>

// The account gateway between the opening and the colony: sign-in, new account, lost password, e-mail to be verified,
// update to be installed, and then the colony being prepared. It holds the form and nothing else; every account action
// is a call on the online client, whose state it shows. It lives on an object of its own, from the end of the opening
// to the end of the root's boot.
namespace Vantreth
{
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
    void OnDestroyed() override;

private:
    struct Look;
    struct Form;

    Handle<VantrethOnlineSystem> online;
    std::unique_ptr<Look> look;
    std::unique_ptr<Form> form;
    bool buildingColony = false;
    double finishStartedAt = -1;
    double dismissKeyboardAt = -1;
};
}
