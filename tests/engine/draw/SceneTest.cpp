#include "engine/core/Scene.h"
#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "tests/engine/draw/DrawingScene.h"
#include "tests/engine/draw/PictureFixture.h"

#include <filesystem>

using namespace Engine;

namespace
{
std::string BesideTheProgram(const char* name)
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}
}

// A picture to look at: drawing-scene.png beside the test program.
TEST(DrawingSceneTest, ShowsEveryKindOfThingAtOnce)
{
    LogCapture log;
    // Smoke and flames need a while to rise, but not in full size.
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 64, 36));
    ManualClock clock;
    Time::Restart(&clock);
    DrawingScene::Build();
    const auto runFrame = [&] {
        clock.Advance(1.0 / 30);
        Application::RunFrame();
    };
    for (int frame = 0; frame < 90; ++frame)
    {
        runFrame();
        Display::Present();
    }
    Display::Resize(1280, 720);
    runFrame();
    const Picture picture = Display::Read();
    EXPECT_TRUE(picture.Save(BesideTheProgram("drawing-scene.png")));
    Display::Present();
    EXPECT_LT(Display::Counts().Calls, 60);
    Scene::Current().Clear();
    Time::Restart();
    Display::Close();
    for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.Text;
}
