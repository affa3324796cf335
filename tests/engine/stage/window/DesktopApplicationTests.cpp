#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/window/DesktopApplication.h"

#include <chrono>
#include <filesystem>
#include <string>
#include <thread>

namespace Engine
{

namespace
{

class Desktop : public ScreenTest
{
protected:
    Desktop() { SetUserDataFolder(folder / "data"); }
    ~Desktop() override { SetUserDataFolder({}); }

    TemporaryFolder folder;
    DesktopApplication application{"1.24.3", *window};
};

} // namespace

TEST_F(Desktop, ADeviceKeepsItsId)
{
    const std::string id = application.DeviceId();
    EXPECT_EQ(id.size(), 36u);
    EXPECT_EQ(DesktopApplication("2.0", *window).DeviceId(), id);
    SetUserDataFolder(folder / "another device");
    EXPECT_NE(application.DeviceId(), id);
}

TEST_F(Desktop, OpensLinksButNeitherFilesNorProgrammes)
{
    // Stands in for the desktop's own, and notes what it is given.
    const auto opener = folder / "xdg-open";
    const auto opened = folder / "opened";
    WriteFileSafely(opener, "#!/bin/sh\nprintf '%s\\n' \"$#\" \"$@\" >> '" + opened.string() + "'\n");
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    setenv("PATH", ((folder / "").string() + ":" + path).c_str(), 1);

    for (const char* refused : {"", "--help", "file:///etc/passwd", "/bin/sh", "https://a.example/ --help"})
        application.OpenLink(refused);
    const std::string link = "https://a.example/?a=$(id)&b=';id;'";
    application.OpenLink(link);
    for (int wait = 0; wait < 500 && ReadFile(opened).value_or("").empty(); ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    setenv("PATH", path.c_str(), 1);
    EXPECT_EQ(ReadFile(opened), "1\n" + link + "\n");
}

} // namespace Engine
