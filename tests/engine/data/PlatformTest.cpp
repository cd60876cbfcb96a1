/*
 * Checks three services that touch the system outside the engine: stored secrets, opening web
 * pages and assets read from files. The tests steer them through state shared by the whole
 * process, namely environment variables, the folder of Files, the page opener and the asset
 * folder.
 */
#include "engine/data/Assets.h"
#include "engine/data/Credentials.h"
#include "engine/data/WebPage.h"
#include "tests/engine/data/FolderFixture.h"

#include <cstdlib>

namespace Engine
{
using CredentialsTest = FolderFixture;
using AssetsTest = FolderFixture;

TEST_F(CredentialsTest, KeepASecretForEachFolderAndNowhereInIt)
{
    // Without these two the session's secret service cannot be found, which gives the case where
    // nothing is kept.
    for (const char* variable : {"DBUS_SESSION_BUS_ADDRESS", "XDG_RUNTIME_DIR"}) unsetenv(variable);
    EXPECT_FALSE(Credentials::AreKept());
    // The service's own store for tests, encrypted like the real one.
    setenv("SECRET_BACKEND", "file", 1);
    setenv("SECRET_FILE_TEST_PATH", (folder + "/keyring").c_str(), 1);
    setenv("SECRET_FILE_TEST_PASSWORD", "test", 1);

    EXPECT_EQ(Credentials::Get("token"), "");
    EXPECT_TRUE(Credentials::AreKept());
    Credentials::Set("token", "old secret");
    Credentials::Set("token", "the secret");
    EXPECT_EQ(Credentials::Get("token"), "the secret");
    ASSERT_TRUE(Files::Exists(folder + "/keyring"));
    // Both values that were set contain the word, so a trace of the replaced one would be found as
    // well.
    for (const auto& file : std::filesystem::directory_iterator(folder))
        EXPECT_EQ(Files::ReadText(file.path().string()).find("secret"), std::string::npos);

    Files::SetFolder(folder + "/other");
    EXPECT_EQ(Credentials::Get("token"), "");
    // Secrets belong to the current folder, so it must be set back before the deletion can reach
    // this one.
    Files::SetFolder(folder);
    Credentials::Delete("token");
    EXPECT_EQ(Credentials::Get("token"), "");

    for (const char* variable : {"SECRET_BACKEND", "SECRET_FILE_TEST_PATH", "SECRET_FILE_TEST_PASSWORD"})
        unsetenv(variable);
}

TEST(WebPageTest, OpensOnlyWebAddresses)
{
    std::vector<std::string> opened;
    SetWebPageOpener([&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    EXPECT_TRUE(OpenWebPage("https://example.org/a?b=c&d=%20#e"));
    EXPECT_TRUE(OpenWebPage("HTTPS://example.org"));
    // Plain http passes here with the second argument true; without it, http is refused below.
    EXPECT_TRUE(OpenWebPage("http://127.0.0.1:8080/", true));
    for (const char* address : {"", "http://example.org", "https://", "https:///etc/passwd", "example.org", "--help",
                                "file:///etc/passwd", "javascript:alert(1)", "https://a b", "https://a\nb",
                                "https://a\"b", "https://a`id`", " https://example.org"})
        EXPECT_FALSE(OpenWebPage(address)) << address;
    // The opener refers to a local vector and must not outlive it.
    SetWebPageOpener({});
    EXPECT_EQ(opened.size(), 3u);
}

TEST_F(AssetsTest, ComeFromTheGameElseFromAFileElseFromNowhere)
{
    using Poem = Assets<std::string>;
    AssetFolder::Set(folder);
    Files::CreateFolder(folder + "/Art");
    Files::WriteText(folder + "/Art/Dawn.txt", "from a file");
    Files::WriteText(folder + "/Art/Dusk.txt", "from a file");

    // The file exists but no reader is known yet. This miss is not remembered, since the same name
    // is found below.
    EXPECT_EQ(Poem::Find("Art/Dawn"), nullptr);
    Poem::ReadFiles({"md", "txt"},
                    [](const std::string& file) { return std::make_shared<std::string>(Files::ReadText(file)); });
    Poem::Register("Art/Dusk", [] { return std::make_shared<std::string>("from the game"); });

    const std::shared_ptr<std::string> dawn = Poem::Find("Art/Dawn");
    ASSERT_TRUE(dawn);
    EXPECT_EQ(*dawn, "from a file");
    // While dawn is held, the same object is handed out again.
    EXPECT_EQ(Poem::Find("Art/Dawn"), dawn);
    EXPECT_EQ(*Poem::Find("Art/Dusk"), "from the game");
    EXPECT_EQ(Poem::Find("Art/Night"), nullptr);
    AssetFolder::Set("");
}
}
