/*
 * Checks the preferences in memory and, through real files in a temporary folder, how they are
 * saved, recovered and replaced. A Session stands for one run of the game: it reads the file when
 * it is built, writes in the background while frames are played, and saves what is left when it
 * ends. The fixture owns the folder, so consecutive sessions on the same path see each other's
 * files. Time passes only through PlayFrames, which makes the delays of the writes exact.
 */
#include "engine/base/Files.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/base/Worker.h"

#include <gtest/gtest.h>

#include <limits>
#include <string>
#include <sys/resource.h>

using namespace Engine;
using namespace std::string_literals;
namespace fs = std::filesystem;

TEST(Preferences, AKeyHoldsOneEntryOfOneType)
{
    MemoryPreferences preferences;
    EXPECT_EQ(preferences.GetInt("level", 7), 7);
    preferences.SetInt("level", 12);
    EXPECT_EQ(preferences.GetInt("level", 7), 12);
    // An entry of another type counts as absent here: the default comes back, not 12 as a float.
    EXPECT_EQ(preferences.GetFloat("level", 0.5f), 0.5f);
    preferences.SetString("level", "");
    EXPECT_EQ(preferences.GetInt("level", 7), 7);
    // An empty text is a value, so the default is not used.
    EXPECT_EQ(preferences.GetString("level", "none"), "");
    preferences.Delete("level");
    EXPECT_FALSE(preferences.Has("level"));
}

namespace
{

// The preferences as the game has them, and all that they need.
struct Session
{
    explicit Session(const fs::path& path)
        : Entries(Background, Clock, path)
    {
    }

    // Lets the background work finish after each frame of 16 ms, so that a write started in a
    // frame is on the disk before the next one.
    void PlayFrames(int count)
    {
        for (; count > 0; --count)
        {
            Clock.Step(std::chrono::milliseconds(16));
            Background.Finish();
        }
    }

    // The coroutine runs up to its wait for the write. Finishing the background work completes it,
    // and only then is the result read. The result stays false if the save never answers.
    bool SaveAtOnce()
    {
        bool isSaved = false;
        const auto save = [](Preferences& preferences, bool& result) -> Task<>
        { result = co_await preferences.SaveAtOnceAsync(); };
        const Task<> saving = save(Entries, isSaved);
        Background.Finish();
        return isSaved;
    }

    // Entries is built from the two members before it, so it must stay the last one: it is then
    // also destroyed first, while the worker and the clock it was given still exist.
    Worker Background;
    FrameClock Clock;
    Preferences Entries;
};

struct PreferencesFile : testing::Test
{
    // Without the number of its checksum.
    std::string Content() const
    {
        // The text "none" stands for a missing file, which differs from an empty one.
        std::string content = ReadFile(Path).value_or("none");
        // Removes the digits after the last bracket, so "[123]" at the end becomes "[]". Without
        // any bracket rfind gives npos, the sum wraps around to 0, and "none" stays as it is.
        const std::size_t end = content.rfind('[') + 1;
        content.erase(end, content.find_first_not_of("0123456789", end) - end);
        return content;
    }

    const TemporaryFolder Folder;
    const fs::path Path = Folder / "data/preferences";
};

} // namespace

TEST_F(PreferencesFile, KeepsEveryValue)
{
    // The suffix s keeps the text that begins with a null character. Without it that text would
    // end at once and be the same as the first one.
    const std::string oddTexts[] = {"", "a\nb\r\n\tc\\n\"=", "\0\x01"s, "\xFF not UTF-8", "\u00E4\U0001F43E"};
    const float oddNumbers[] = {0.1f, -0.0f, 3, std::numeric_limits<float>::denorm_min(),
                                std::numeric_limits<float>::max()};
    {
        Session session(Path);
        session.Entries.SetInt("int", std::numeric_limits<std::int32_t>::min());
        for (const std::string& text : oddTexts)
            session.Entries.SetString("text " + text, text);
        // The smallest number is printed as 0.000000 and negative zero as -0.000000, so the keys
        // still differ.
        for (const float number : oddNumbers)
            session.Entries.SetFloat("float " + std::to_string(number), number);
    }
    // The first session has played no frame, so its end alone has to bring the values to the disk.
    const Session next(Path);
    EXPECT_EQ(next.Entries.GetInt("int"), std::numeric_limits<std::int32_t>::min());
    for (const std::string& text : oddTexts)
        EXPECT_EQ(next.Entries.GetString("text " + text, "lost"), text);
    for (const float number : oddNumbers)
        EXPECT_EQ(next.Entries.GetFloat("float " + std::to_string(number), -1), number);
    EXPECT_FALSE(fs::exists(Folder / "data/preferences.damaged"));
    EXPECT_EQ(fs::status(Path).permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(PreferencesFile, IsWrittenSoonAfterAChangeAndOnlyThen)
{
    Session session(Path);
    // Nothing is there to delete, so this is no change and no file appears.
    session.Entries.DeleteAll();
    session.PlayFrames(60);
    EXPECT_EQ(Content(), "none");

    session.Entries.SetInt("a", 1);
    // The first change after a quiet time is written within two frames, 32 ms.
    session.PlayFrames(2);
    EXPECT_EQ(Content(), "[\"a\",1]\n[]\n") << "a kill takes next to nothing";
    // A change soon after a write has to wait. After 5 frames, 80 ms, the file is still the old
    // one, and 8 frames later it has the last value only. The 2 in between never reaches the disk.
    session.Entries.SetInt("a", 2);
    session.PlayFrames(5);
    session.Entries.SetInt("a", 3);
    EXPECT_EQ(Content(), "[\"a\",1]\n[]\n") << "a burst is one write";
    session.PlayFrames(8);
    EXPECT_EQ(Content(), "[\"a\",3]\n[]\n");
    session.PlayFrames(60);

    // With the file gone, any write would show. Setting the value that is already there and
    // deleting an unknown key must not cause one, not even with Flush.
    fs::remove(Path);
    session.Entries.SetInt("a", 3);
    session.Entries.Delete("b");
    session.PlayFrames(60);
    session.Entries.Flush();
    EXPECT_EQ(Content(), "none");
    session.Entries.DeleteAll();
    session.PlayFrames(11);
    EXPECT_EQ(Content(), "[]\n");
}

TEST_F(PreferencesFile, IsWrittenAtOnceOnDemand)
{
    Session session(Path);
    session.Entries.SetInt("a", 1);
    EXPECT_TRUE(session.SaveAtOnce());
    EXPECT_EQ(Content(), "[\"a\",1]\n[]\n");
    session.Entries.SetInt("a", 2);
    // This save is under way with the value 2 when Flush brings the 3. Whichever write ends last,
    // the newer value has to remain.
    const Task<bool> overtaken = session.Entries.SaveAtOnceAsync();
    session.Entries.SetInt("a", 3);
    session.Entries.Flush();
    session.Background.Finish();
    EXPECT_EQ(Content(), "[\"a\",3]\n[]\n") << "an older write must not win";
}

// No room on the disk: the kernel refuses to let any file grow.
TEST_F(PreferencesFile, SurvivesAFullDisk)
{
    Session session(Path);
    session.Entries.SetString("a", "old");
    EXPECT_TRUE(session.SaveAtOnce());

    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // By default this signal ends the process when a file would pass the limit. Ignored, it lets
    // the write fail with an error instead. The variable holds the previous handler, which is put
    // back below.
    const auto ignored = signal(SIGXFSZ, SIG_IGN);
    // Only the soft limit falls to 5 bytes. The hard one stays, or the process might not be
    // allowed to raise its limit again.
    const rlimit full{5, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    session.Entries.SetString("a", "new");
    const bool isSaved = session.SaveAtOnce();
    // The limit holds for the whole process, so it is lifted before any check can fail and report.
    setrlimit(RLIMIT_FSIZE, &limit);
    signal(SIGXFSZ, ignored);

    EXPECT_FALSE(isSaved);
    // The failed write has left the old file whole.
    EXPECT_EQ(Content(), "[\"a\",\"old\"]\n[]\n");
    session.PlayFrames(60);
    EXPECT_EQ(Content(), "[\"a\",\"new\"]\n[]\n") << "tried again without being asked";
}

TEST_F(PreferencesFile, KeepsWhatCanBeReadWhenItIsDamaged)
{
    // No content below ends with the closing line "[]", which is how a cut between two lines can
    // be noticed at all. Each one still has the good line, which must survive, and nothing of
    // "secret" may be taken over: 5000000000, for instance, does not fit into 32 bits.
    const std::string good = "[\"kept\",1]\n";
    const struct
    {
        const char* Name;
        std::string Content;
    } damages[] = {
        {"cut off in a number", good + "[\"secret\",12"},
        {"cut off between two lines", good},
        {"cut off before the end of a line", good + "[\"secret\",12]"},
        {"binary", "\0\x01\xFF\n\n"s + good + "\x7F\0"s},
        {"wrong values", "[\"secret\",5000000000]\n[\"secret\",null]\n[\"secret\"]\n{}\n" + good},
        {"deeply nested", std::string(1'000'000, '[') + '\n' + good},
        {"20 MB of nothing", good + std::string(20'000'000, ' ')},
        {"20 MB of lines", good + std::string(20'000'000, '\n')},
    };
    for (const auto& damage : damages)
    {
        SCOPED_TRACE(damage.Name);
        std::string logged;
        const LogSink sink([&](LogLevel, std::string_view text) { logged += text; });
        // Removes the copy and the damaged file of the previous case too, as they would otherwise
        // help this one.
        fs::remove_all(Path.parent_path());
        WriteFileSafely(Path, damage.Content);
        {
            const Session session(Path);
            EXPECT_EQ(session.Entries.GetInt("kept"), 1);
            EXPECT_FALSE(session.Entries.Has("secret"));
            // Compared inside EXPECT_TRUE, as EXPECT_EQ would print up to 20 MB on a failure.
            EXPECT_TRUE(Content() == damage.Content) << "until the new one is written";
        }
        EXPECT_NE(logged, "");
        // The log tells of the damage but must not repeat what the entries contain.
        EXPECT_EQ(logged.find("secret"), logged.npos);
        EXPECT_TRUE(ReadFile(Folder / "data/preferences.damaged") == damage.Content);
        EXPECT_EQ(Content(), good + "[]\n");

        // From now on there is a copy.
        WriteFileSafely(Path, "[\"ke");
        EXPECT_EQ(Session(Path).Entries.GetInt("kept"), 1);
        fs::remove(Path);
        // The main file is missing altogether this time, and the copy answers for it and is
        // written back.
        EXPECT_EQ(Session(Path).Entries.GetInt("kept"), 1);
        EXPECT_EQ(Content(), good + "[]\n");
    }
}

TEST_F(PreferencesFile, IsReplacedByItsCopyWhenAnythingInItHasChanged)
{
    {
        Session session(Path);
        session.Entries.SetInt("coins", 500);
    }
    std::string content = *ReadFile(Path);
    // The new number has as many digits as the old one, so the file is still well formed and only
    // its checksum disagrees.
    content.replace(content.find("500"), 3, "900");
    WriteFileSafely(Path, content);
    EXPECT_EQ(Session(Path).Entries.GetInt("coins"), 500);

    // A closing line without a number has nothing to compare with, so the file is taken as it is
    // and wins over the copy with 500.
    WriteFileSafely(Path, "[\"coins\",700]\n[]\n");
    EXPECT_EQ(Session(Path).Entries.GetInt("coins"), 700) << "from before there were checksums";
}

TEST_F(PreferencesFile, IsPutTogetherWhenItsCopyIsDamagedToo)
{
    const struct
    {
        const char* Content;
        int Coins;
        // Expected values: an entry read from the main file wins over the copy, and the copy fills
        // the gaps. The empty file leaves coins at 5 from the copy and level at 0, as that line is
        // broken there. The second file gives 7 and 9, and only lives comes from the copy.
        int Level;
    } damages[] = {{"", 5, 0}, {"[\"coins\",7]\n[\"level\",9]\n[\"li", 7, 9}};
    for (const auto& damage : damages)
    {
        WriteFileSafely(Path, damage.Content);
        WriteFileSafely(Folder / "data/preferences.copy", "[\"coins\",5]\n[\"le#el\",\n[\"lives\",3]\n[]\n");
        const Session session(Path);
        EXPECT_EQ(session.Entries.GetInt("coins"), damage.Coins);
        EXPECT_EQ(session.Entries.GetInt("level"), damage.Level);
        EXPECT_EQ(session.Entries.GetInt("lives"), 3);
    }
}

// A file that can't be opened is no damaged one. A folder in its place stands for all reasons.
TEST_F(PreferencesFile, StopsTheStartWhenNothingCanBeOpened)
{
    fs::create_directories(Path);
    EXPECT_THROW(Session{Path}, fs::filesystem_error);
    // The folder has been neither moved away as damaged nor replaced by a new file.
    EXPECT_TRUE(fs::is_directory(Path));

    // With a copy that can be read, the same obstacle no longer stops the start.
    WriteFileSafely(Folder / "data/preferences.copy", "[\"a\",1]\n[]\n");
    EXPECT_EQ(Session(Path).Entries.GetInt("a"), 1);
}
