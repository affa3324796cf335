#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/base/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <limits>
#include <string>

using namespace Engine;
using namespace std::string_literals;
namespace fs = std::filesystem;

TEST(Preferences, AKeyHoldsOneEntryOfOneType)
{
    MemoryPreferences preferences;
    EXPECT_EQ(preferences.GetInt("level", 7), 7);
    preferences.SetInt("level", 12);
    EXPECT_EQ(preferences.GetInt("level", 7), 12);
    EXPECT_EQ(preferences.GetFloat("level", 0.5f), 0.5f);
    preferences.SetString("level", "");
    EXPECT_EQ(preferences.GetInt("level", 7), 7);
    EXPECT_EQ(preferences.GetString("level", "none"), "");
    preferences.Delete("level");
    EXPECT_FALSE(preferences.Has("level"));
}

TEST(Preferences, EveryValueOutlivesTheRun)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "preferences";
    const std::string oddTexts[] = {"", "a\nb\r\n\tc\\n\"=", "\0\x01"s, "\xFF not UTF-8", "\u00E4\U0001F43E"};
    const float oddNumbers[] = {0.1f, -0.0f, 3, std::numeric_limits<float>::denorm_min(),
                                std::numeric_limits<float>::max()};
    {
        Preferences preferences(path);
        preferences.SetInt("int", std::numeric_limits<std::int32_t>::min());
        for (const std::string& text : oddTexts)
            preferences.SetString("text " + text, text);
        for (const float number : oddNumbers)
            preferences.SetFloat("float " + std::to_string(number), number);
    }
    const Preferences preferences(path);
    EXPECT_EQ(preferences.GetInt("int"), std::numeric_limits<std::int32_t>::min());
    for (const std::string& text : oddTexts)
        EXPECT_EQ(preferences.GetString("text " + text, "lost"), text);
    for (const float number : oddNumbers)
        EXPECT_EQ(preferences.GetFloat("float " + std::to_string(number), -1), number);
    EXPECT_FALSE(fs::exists(folder / "preferences.damaged"));
}

TEST(Preferences, AreWrittenOnlyWhenSomethingChanged)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "preferences";
    Preferences preferences(path);
    preferences.DeleteAll();
    preferences.Flush();
    EXPECT_FALSE(fs::exists(path));

    preferences.SetInt("a", 1);
    EXPECT_FALSE(fs::exists(path));
    preferences.Flush();
    EXPECT_EQ(fs::status(path).permissions(), fs::perms::owner_read | fs::perms::owner_write);

    fs::remove(path);
    preferences.SetInt("a", 1);
    preferences.Delete("b");
    preferences.Flush();
    EXPECT_FALSE(fs::exists(path));
    preferences.DeleteAll();
    preferences.Flush();
    EXPECT_TRUE(fs::exists(path));
}

TEST(Preferences, AFailedWriteIsTriedAgain)
{
    const TemporaryFolder folder;
    WriteFileSafely(folder / "blocked", "a file where the folder should be");
    Preferences preferences(folder / "blocked/preferences");
    preferences.SetInt("a", 1);
    preferences.Flush();
    fs::remove(folder / "blocked");
    preferences.Flush();
    EXPECT_EQ(Preferences(folder / "blocked/preferences").GetInt("a"), 1);
}

struct Damage
{
    const char* Name;
    std::string Content;
};

TEST(Preferences, KeepWhatCanBeReadOfADamagedFile)
{
    const std::string good = "[\"kept\",1]\n";
    const Damage damages[] = {
        {"cut off in a number", good + "[\"secret\",12"},
        {"cut off before the end of a line", good + "[\"secret\",12]"},
        {"binary", "\0\x01\xFF\n\n"s + good + "\x7F\0"s},
        {"wrong values", "[\"secret\",5000000000]\n[\"secret\",null]\n[\"secret\"]\n{}\n" + good},
        {"deeply nested", std::string(1'000'000, '[') + '\n' + good},
        {"20 MB of nothing", good + std::string(20'000'000, ' ')},
        {"20 MB of lines", good + std::string(20'000'000, '\n')},
    };
    for (const Damage& damage : damages)
    {
        SCOPED_TRACE(damage.Name);
        const TemporaryFolder folder;
        WriteFileSafely(folder / "preferences", damage.Content);
        std::string logged;
        const LogSink sink([&](LogLevel, std::string_view text) { logged += text; });
        {
            const Preferences preferences(folder / "preferences");
            EXPECT_EQ(preferences.GetInt("kept"), 1);
            EXPECT_FALSE(preferences.Has("secret"));
        }
        EXPECT_NE(logged, "");
        EXPECT_EQ(logged.find("secret"), logged.npos);
        EXPECT_TRUE(ReadFile(folder / "preferences.damaged") == damage.Content);
        EXPECT_EQ(ReadFile(folder / "preferences"), good);
    }
}
