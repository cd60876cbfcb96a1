#include "tests/engine/draw/PictureFixture.h"
#include "tests/support/GuiScene.h"
#include "tests/support/InterfaceScene.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/ui/VisibleText.h"

#include <algorithm>
#include <cstdlib>

using namespace Engine;

namespace
{
struct InterfacePicture : PictureFixture
{
    InterfacePicture() : PictureFixture(1280, 720) {}

    // Set VANTRETH_PICTURES to a folder to see what the test sees.
    static void Look(const std::string& name)
    {
        Application::RunFrame();
        const Picture picture = Display::Read();
        Display::Present();
        if (const char* folder = std::getenv("VANTRETH_PICTURES"))
            picture.Save(std::string(folder) + "/" + name + ".png");
        for (const VisibleText& text : VisibleTexts())
        {
            if (text.Text.empty()) continue;
            EXPECT_GT(Contrast(picture, text.Box), 60) << name << " does not show: " << text.Text;
        }
    }

    // Between the darkest and the lightest pixel of a place.
    static int Contrast(const Picture& picture, const Rect& place)
    {
        int least = 255, greatest = 0;
        for (int y = static_cast<int>(place.Y); y < static_cast<int>(place.Bottom()); ++y)
            for (int x = static_cast<int>(place.X); x < static_cast<int>(place.Right()); ++x)
            {
                least = std::min<int>(least, picture.At(x, y).G);
                greatest = std::max<int>(greatest, picture.At(x, y).G);
            }
        return greatest - least;
    }
};
}

TEST_F(InterfacePicture, ShowsEveryElement)
{
    InterfaceScene scene;
    Look("interface");

    scene.List->SetScrollOffset(131);
    scene.Cards->SetScrollOffset(40);
    scene.NameField->Focus();
    scene.NameField->SetText("Łucja of the far frontier");
    scene.NameField->Select(2, 8);
    Look("interface-in-use");
}

TEST_F(InterfacePicture, ShowsEveryControlOfTheImmediateGui)
{
    SceneObject::Create("page").Add<GuiScene>();
    Application::RunFrame();
    InputEvent press;
    press.Kind = InputKind::Press;
    press.Position = {500, 720 - 270};
    Input::Feed(press);
    Look("gui");
    Scene::Current().Clear();
    Input::Reset();
}
