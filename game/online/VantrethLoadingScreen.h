#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <string_view>

namespace Engine
{
class Texture;
}

// The first thing a player sees: an opening in three illustrated chapters, in front of everything else. It stays for a
// fixed least time while the game starts, then fades and removes itself. It lives on an object of its own and on real
// time, so a paused game does not stop it. After a sign-out it shows only for a moment.
namespace Vantreth
{
class VantrethLoadingScreen : public Component
{
public:
    static constexpr double MinimumVisibleSeconds = 6.2;
    static constexpr double FadeSeconds = 0.62;
    static constexpr int ChapterCount = 3;

    VantrethLoadingScreen();
    ~VantrethLoadingScreen() override;

    // The one that is alive, or a new one.
    static VantrethLoadingScreen* Create();
    // Start hook: the opening begins before anything else is drawn.
    static void CreateBeforeSplashScreen() { Create(); }
    // Serves the next overlay only.
    static void SkipOpeningCinematicOnce();

    // The least time has passed and the boot has reported all of its progress.
    bool CanFinish() const;
    void SetProgress(float progress, const std::string& loadingStatus);
    // Picks the field note of the last chapter.
    void SetColonySeed(int seed);
    void Finish();

    static std::string_view TipForSeed(int seed);

    // For a picture that covers a narrower place: where it lies so that its subject is in the middle.
    static Rect CoverAround(const Rect& place, const Texture& picture, float subject);
    // Of the last picture, as a share of its width.
    static constexpr float BackdropSubject = 0.64f;

    void OnCreated() override;
    void OnUpdate() override;
    void OnGui() override;
    void OnDestroyed() override;

private:
    struct Look;

    float Opacity(double now) const;

    std::unique_ptr<Look> look;
    float targetProgress = 0;
    double startedAt = 0;
    double minimumVisibleSeconds = MinimumVisibleSeconds;
    double finishStartedAt = -1;
    std::string status = "Preparing the frontier";
    std::string_view tip = TipForSeed(0);
};
}
