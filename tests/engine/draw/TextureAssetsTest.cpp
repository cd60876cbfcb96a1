/*
 * Writes picture files into the fixture's folder and looks them up as textures by name, without
 * the extension. A good file must come back with the same size and bytes, and an unreadable one as
 * null with a single log line. Finally it looks up textures that the program itself needs.
 */
#include "engine/draw/TextureAssets.h"

#include "engine/core/Log.h"
#include "engine/draw/Picture.h"
#include "tests/engine/data/FolderFixture.h"

namespace Engine
{
using TextureAssetsTest = FolderFixture;

TEST_F(TextureAssetsTest, ComeFromPictureFiles)
{
    AssetFolder::Set(folder);
    Picture picture;
    picture.Width = 2;
    picture.Height = 1;
    picture.Pixels = {1, 2, 3, 4, 250, 251, 252, 253};
    ASSERT_TRUE(picture.Save(folder + "/Dawn.png"));
    Files::WriteText(folder + "/Broken.png", "no picture");

    const std::shared_ptr<Texture> dawn = FindTexture("Dawn");
    ASSERT_TRUE(dawn);
    EXPECT_EQ(dawn->Width(), 2);
    EXPECT_EQ(dawn->Height(), 1);
    EXPECT_EQ(dawn->Pixels(), picture.Pixels);
    // Starts only now, so that the one line counted belongs to the broken file.
    LogCapture log;
    EXPECT_EQ(FindTexture("Broken"), nullptr);
    EXPECT_EQ(log.Lines().size(), 1u);

    // Those that come with the program.
    AssetFolder::Set("");
    const std::shared_ptr<Texture> night = FindTexture("Art/VantrethCinematicNight-v180");
    ASSERT_TRUE(night);
    EXPECT_GE(night->Width(), 1920);
    for (const char* icon : {"harvest-surge", "workshop-momentum", "frontier-ward"})
        EXPECT_TRUE(FindTexture(std::string("UI/BoostIcons/") + icon)) << icon;
}
}
