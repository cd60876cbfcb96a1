#include "game/online/VantrethLoadingScreen.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/TextureAssets.h"
#include "engine/gui/Gui.h"
#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/text/Text.h"

#include <array>

namespace Vantreth
{
namespace
{
constexpr int GuiDepth = -10000;
constexpr double SkippedVisibleSeconds = 0.15;
constexpr double ChapterSeconds = VantrethLoadingScreen::MinimumVisibleSeconds / VantrethLoadingScreen::ChapterCount;

struct Chapter
{
    const char* Picture;
    // Where those stand whom it is about, as a share of its width.
    float Subject;
    const char* Eyebrow;
    const char* Title;
    const char* Copy;
};
constexpr Chapter Chapters[] = {
    {"Art/VantrethCinematicNight-v180", 0.55f, "PROLOGUE  /  THE VANTRETH", "THE NIGHT THE SKY CHANGED",
     "The old world went dark beneath an unfamiliar light."},
    {"Art/VantrethCinematicFirstDawn-v180", 0.63f, "CHAPTER I  /  BEYOND THE RUINS", "TWO SURVIVORS KEPT WALKING",
     "They carried what remained beyond the silent cities."},
    {"Art/VantrethLoadingBackdrop-v172", VantrethLoadingScreen::BackdropSubject, "CHAPTER II  /  THE FIRST DAWN",
     "A NEW HOME BEGINS HERE", "Every shelter, bond, and life ahead begins with them."},
};
static_assert(std::size(Chapters) == VantrethLoadingScreen::ChapterCount);

constexpr const char* LoadingTagline = "SURVIVE THE WILD   |   BUILD A HOME   |   LEAVE A LEGACY";

constexpr std::string_view Tips[] = {
    "A Stockpile gives every gathered supply a real destination.",
    "Tap a resident, then tap a tree or stone deposit to order direct work.",
    "Residents work best with food, rest, warmth, and someone they trust.",
    "Wildlife can feed the colony, but predators protect the deeper frontier.",
    "Friendly residents use gates. Attackers must break through.",
    "Trees and stone recover beyond the heart of your settlement.",
};

Handle<VantrethLoadingScreen> activeInstance;
bool skipOpeningCinematicOnce = false;
}

struct VantrethLoadingScreen::Look
{
    Look() : Grade(1, GradeBands)
    {
        PaintGrade();
        for (int i = 0; i < ChapterCount; ++i) Pictures[i] = ComingTexture(Chapters[i].Picture);
        for (GuiStyle* style : {&Eyebrow, &Title, &Copy, &Note, &Status})
        {
            style->Face = Font::Find("Fonts/Inter-Regular");
            style->Clips = true;
            style->IsBold = style != &Copy;
            style->Alignment = style == &Status ? TextAlignment::MiddleRight : TextAlignment::MiddleLeft;
        }
    }

    void Scale(float scale, float opacity)
    {
        const auto set = [&](GuiStyle& style, float size, const Color& color) {
            style.FontSize = RoundToInt(size * scale);
            style.SetTextColor(color);
        };
        set(Eyebrow, 16, {1, 0.7f, 0.31f, opacity});
        set(Title, 43, {1, 0.95f, 0.85f, opacity});
        set(Copy, 20, {0.9f, 0.91f, 0.84f, opacity});
        set(Note, 13, {0.91f, 0.76f, 0.5f, opacity});
        set(Status, 11, {0.8f, 0.83f, 0.76f, 0.65f * opacity});
    }

    // One pixel for each band. Drawn over the whole screen they melt into each other.
    static constexpr int GradeBands = 9;
    void PaintGrade()
    {
        std::array<PackedColor, GradeBands> pixels;
        for (int i = 0; i < GradeBands; ++i)
            pixels[GradeBands - 1 - i] = Color(0.008f, 0.017f, 0.016f, 0.42f - 0.41f * 0.125f * static_cast<float>(i));
        Grade.Update(&pixels[0].R);
    }

    void DrawPicture(int chapter, double elapsed, float opacity);
    void DrawGrade(float opacity, float topBar, float bottomBar) const;

    std::array<ComingTexture, ChapterCount> Pictures;
    Texture Grade;
    GuiStyle Eyebrow = GuiStyle::Label();
    GuiStyle Title = GuiStyle::Label();
    GuiStyle Copy = GuiStyle::Label();
    GuiStyle Note = GuiStyle::Label();
    GuiStyle Status = GuiStyle::Label();
};

VantrethLoadingScreen::VantrethLoadingScreen() = default;
VantrethLoadingScreen::~VantrethLoadingScreen() = default;

VantrethLoadingScreen* VantrethLoadingScreen::Create()
{
    if (activeInstance) return activeInstance;
    return &SceneObject::Create("Vantreth Opening Cinematic").Add<VantrethLoadingScreen>();
}

void VantrethLoadingScreen::SkipOpeningCinematicOnce() { skipOpeningCinematicOnce = true; }

void VantrethLoadingScreen::OnCreated()
{
    activeInstance = this;
    startedAt = Time::Real();
    minimumVisibleSeconds = skipOpeningCinematicOnce ? SkippedVisibleSeconds : MinimumVisibleSeconds;
    skipOpeningCinematicOnce = false;
    look = std::make_unique<Look>();
}

void VantrethLoadingScreen::OnDestroyed()
{
    if (activeInstance.Get() == this) activeInstance = nullptr;
}

// ---- Progress

bool VantrethLoadingScreen::CanFinish() const
{
    return Time::Real() >= startedAt + minimumVisibleSeconds && targetProgress >= 0.999f;
}

void VantrethLoadingScreen::SetProgress(float progress, const std::string& loadingStatus)
{
    targetProgress = Clamp01(progress);
    if (!IsBlank(loadingStatus)) status = loadingStatus;
}

std::string_view VantrethLoadingScreen::TipForSeed(int seed) { return Tips[(seed & 0x7FFFFFFF) % std::size(Tips)]; }

void VantrethLoadingScreen::SetColonySeed(int seed) { tip = TipForSeed(seed); }

void VantrethLoadingScreen::Finish()
{
    status = "Your colony is ready";
    targetProgress = 1;
    finishStartedAt = Time::Real();
}

void VantrethLoadingScreen::OnUpdate()
{
    if (finishStartedAt >= 0 && Time::Real() >= finishStartedAt + FadeSeconds) Object().Destroy();
}

// ---- Drawing

float VantrethLoadingScreen::Opacity(double now) const
{
    if (finishStartedAt < 0) return 1;
    return 1 - SmoothStep(static_cast<float>((now - finishStartedAt) / FadeSeconds));
}

Rect VantrethLoadingScreen::CoverAround(const Rect& place, const Texture& picture, float subject)
{
    const float proportion = static_cast<float>(picture.Width()) / static_cast<float>(picture.Height());
    const float width = std::max(place.Width, place.Height * proportion);
    const float left = place.X + place.Width / 2 - subject * width;
    return {std::clamp(left, place.Right() - width, place.X), place.Y, width, place.Height};
}

// A little larger than the screen, drifting slowly; every second one drifts the other way.
void VantrethLoadingScreen::Look::DrawPicture(int chapter, double elapsed, float opacity)
{
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    const Texture* picture = Pictures[chapter].Get();
    if (!picture) return Gui::Fill({0, 0, width, height}, {0.035f, 0.055f, 0.05f, opacity});
    const float sway = width * 0.006f * static_cast<float>(std::sin(0.11 * elapsed + chapter));
    const Rect place{-0.05f * width + (chapter % 2 ? -sway : sway),
                     -0.05f * height - 0.00055f * height * static_cast<float>(elapsed), 1.1f * width, 1.1f * height};
    Gui::Image(CoverAround(place, *picture, Chapters[chapter].Subject), *picture, GuiFit::Cover,
               Color::White().WithAlpha(opacity));
}

// Darkens the picture towards the words, between the two bars of a film.
void VantrethLoadingScreen::Look::DrawGrade(float opacity, float topBar, float bottomBar) const
{
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    Gui::Fill({0, 0, width, height}, {0.01f, 0.018f, 0.018f, 0.04f * opacity});
    Gui::Image({0, 0, width, height}, Grade, GuiFit::Stretch, Color::White().WithAlpha(opacity));
    Gui::Fill({0, 0, width, topBar}, {0.005f, 0.01f, 0.01f, opacity});
    Gui::Fill({0, height - bottomBar, width, bottomBar}, {0.005f, 0.01f, 0.01f, opacity});
}

void VantrethLoadingScreen::OnGui()
{
    Gui::SetDepth(GuiDepth);
    const double now = Time::Real();
    const float opacity = Opacity(now);
    if (Gui::Event().Kind != GuiEventKind::Draw || opacity <= 0) return;

    const double elapsed = std::max(0.0, now - startedAt);
    const int chapter = std::min(FloorToInt(elapsed / ChapterSeconds), ChapterCount - 1);
    const float inChapter = static_cast<float>(std::fmod(elapsed, ChapterSeconds) / ChapterSeconds);
    look->DrawPicture(chapter, elapsed, opacity);
    const float next = chapter < ChapterCount - 1 ? SmoothStep((inChapter - 0.72f) / 0.26f) : 0;
    if (next > 0) look->DrawPicture(chapter + 1, elapsed, opacity * next);

    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    const Rect safe = Screen::SafeArea();
    const bool isUpright = height > width;
    const float scale = std::max(std::min(width / (isUpright ? 900 : 1920), height / 1080), 0.62f);
    // On an upright screen their edge would run through the title.
    const float bar = isUpright ? 84 * scale : height * 0.08f;
    look->DrawGrade(opacity, isUpright ? bar + height - safe.Bottom() : bar, isUpright ? bar + safe.Y : bar);

    const float left = safe.X + 42 * scale, bottom = height - safe.Y, base = bottom - 56 * scale;
    const float textWidth = std::min(safe.Width - 72 * scale, 800 * scale);
    const auto line = [&](float above, float lineHeight) {
        return Rect{left, base - above * scale, textWidth, lineHeight * scale};
    };
    look->Scale(scale, opacity);

    // The words of each chapter fade in anew; the marks stay.
    const float fadeIn = SmoothStep(static_cast<float>(std::fmod(elapsed, ChapterSeconds)) / 0.28f);
    Gui::SetTint(Color::White().WithAlpha(fadeIn * opacity));
    Gui::Label(line(174, 24), Chapters[chapter].Eyebrow, look->Eyebrow);
    Gui::Label(line(150, 62), Chapters[chapter].Title, look->Title);
    Gui::Label(line(86, 35), Chapters[chapter].Copy, look->Copy);
    for (int i = 0; i < ChapterCount; ++i)
    {
        const bool isCurrent = i == chapter;
        Gui::Fill(
            {left + 52 * scale * static_cast<float>(i), base - 35 * scale, (isCurrent ? 42 : 15) * scale, 3 * scale},
            isCurrent ? Color(1, 0.69f, 0.3f, opacity) : Color(0.8f, 0.85f, 0.78f, 0.32f * opacity));
    }
    Gui::Label(line(23, 25), chapter == ChapterCount - 1 ? tip : LoadingTagline, look->Note);
    Gui::Label({safe.Right() - 310 * scale, bottom - 35 * scale, 270 * scale, 24 * scale}, ToUpper(status),
               look->Status);
}
}
