#include "tests/engine/draw/PictureFixture.h"
#include "tests/engine/ui/InterfaceScene.h"

#include "engine/core/Application.h"
#include "engine/input/Screen.h"

#include <cstdlib>

using namespace Engine;

namespace
{
struct InterfacePicture : PictureFixture
{
    InterfacePicture() : PictureFixture(1280, 720) {}
};
}

TEST_F(InterfacePicture, ShowsEveryElement)
{
    InterfaceScene scene;
    Application::RunFrame();
    const Picture picture = Display::Read();
    if (const char* folder = std::getenv("VANTRETH_PICTURES")) picture.Save(std::string(folder) + "/interface.png");
}
