/*
 * Works on real files in a temporary folder to show that a write leaves either the old or the new
 * content, even when the writer is killed or two write at once. Further tests cover file rights,
 * kept damaged files, the lock on a folder, the decoding of text and the choice of the data
 * folder. Some change the state of the whole process, such as its user or environment, and put it
 * back before they end.
 */
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <signal.h>
#include <string>
#include <string_view>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace Engine;
using namespace std::chrono_literals;
using namespace std::string_literals;
namespace fs = std::filesystem;

TEST(Files, ReadsWhatWasWrittenWithinTheMaximum)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "new/folder/file";
    // A missing file is an ordinary answer, nullopt; a folder or a file above the maximum is an
    // error and throws. The maximum itself is allowed: 3 bytes, with the zero byte counted, fit
    // into 3.
    EXPECT_EQ(ReadFile(path), std::nullopt);
    WriteFileSafely(path, "a\0b"s);
    EXPECT_EQ(ReadFile(path, 3), "a\0b"s);
    EXPECT_EQ(ReadStartOfFile(path, 1), "a");
    EXPECT_THROW(ReadFile(path, 2), fs::filesystem_error);
    EXPECT_THROW(ReadFile(path.parent_path()), fs::filesystem_error);
    EXPECT_THROW(WriteFileSafely(path.parent_path(), "x"), fs::filesystem_error);
}

TEST(Files, ASecretIsReadableByItsOwnerOnly)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "secret";
    // What a killed process left behind must not open the new file to everybody.
    WriteFileSafely(path, "old");
    // Puts a file with ordinary rights under the ".new" name, where an interrupted write would
    // have left it.
    fs::rename(path, folder / "secret.new");
    WriteFileSafely(path, "x", FileAccess::OwnerOnly);
    EXPECT_EQ(fs::status(path).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_EQ(ReadFile(path), "x");
}

TEST(Files, AKilledWriterLeavesTheOldOrTheNewContentWhole)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "file";
    // Length and letter both differ, so a cut or mixed file equals neither of them.
    const std::string contents[] = {std::string(1'000'000, 'a'), std::string(2'000'000, 'b')};
    WriteFileSafely(path, contents[0]);
    for (int round = 0; round < 30; ++round)
    {
        const pid_t writer = fork();
        ASSERT_GE(writer, 0);
        // The child process stays in this loop until it is killed and so never runs the checks
        // below.
        if (writer == 0)
            for (int i = 0;; ++i)
                WriteFileSafely(path, contents[i % 2]);
        // Waits from 0 to 8.7 ms, so the kill falls on different moments of a write. SIGKILL can't
        // be caught, which rules out any tidying up by the writer.
        std::this_thread::sleep_for(round * 300us);
        ASSERT_EQ(kill(writer, SIGKILL), 0);
        int status = 0;
        // The writer must be gone before the file is read, or it could still change it.
        ASSERT_EQ(waitpid(writer, &status, 0), writer);
        ASSERT_TRUE(WIFSIGNALED(status)) << "The writer ended by itself";
        const auto found = ReadFile(path);
        ASSERT_TRUE(found == contents[0] || found == contents[1]) << "after " << round * 300 << " us";
    }
}

TEST(Files, WritersOfTheSameFileDoNotMixTheirContents)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "file";
    const auto writeOften = [&](char character)
    {
        for (int i = 0; i < 50; ++i)
            WriteFileSafely(path, std::string(100'000, character));
    };
    // Both threads are joined at the end of the test before the path and the folder they use are
    // destroyed.
    std::jthread a(writeOften, 'a');
    std::jthread b(writeOften, 'b');
    for (int i = 0; i < 200; ++i)
    {
        // The file may not exist before the first write, which counts as empty here. Otherwise its
        // first letter tells which writer the whole content must come from.
        const std::string found = ReadFile(path).value_or("");
        ASSERT_TRUE(found.empty() || found == std::string(100'000, found[0]));
    }
}

TEST(Files, OnlyTheNewestDamagedFileIsKept)
{
    const TemporaryFolder folder;
    const fs::path path = folder / "file";
    for (const char* content : {"1", "2"})
    {
        WriteFileSafely(path, content);
        KeepDamaged(path);
    }
    EXPECT_EQ(ReadFile(path), "2") << "until it is replaced";
    EXPECT_EQ(ReadFile(folder / "file.damaged"), "2");
    // The file itself and one damaged copy; the copy of "1" was replaced.
    EXPECT_EQ(std::distance(fs::directory_iterator(path.parent_path()), {}), 2);
}

// As after a run with another user's rights. A link that can't be opened for writing stands for the file of
// another owner, which a test can't make.
TEST(Files, AForeignLeftoverStopsNoWrite)
{
    const TemporaryFolder folder;
    WriteFileSafely(folder / "foreign", "x");
    fs::create_symlink(folder / "foreign", folder / "file.new");
    WriteFileSafely(folder / "file", "y");
    EXPECT_EQ(ReadFile(folder / "file"), "y");
    // Writing through the link would have put "y" here.
    EXPECT_EQ(ReadFile(folder / "foreign"), "x");
}

TEST(Files, AFailureTellsItsReason)
{
    const TemporaryFolder folder;
    fs::permissions(folder / "", fs::perms(0555));
    const uid_t user = geteuid();
    if (user == 0)
        ASSERT_EQ(seteuid(65534), 0); // the administrator may write everywhere
    // The reason is kept and checked at the end, because the user and the rights of the folder
    // have to be restored first.
    std::error_code reason;
    try
    {
        WriteFileSafely(folder / "file", "x");
    }
    catch (const fs::filesystem_error& error)
    {
        reason = error.code();
    }
    EXPECT_EQ(seteuid(user), 0);
    fs::permissions(folder / "", fs::perms::owner_all);
    EXPECT_EQ(reason, std::errc::permission_denied);
}

TEST(Files, AFolderIsLockedForOneGame)
{
    const TemporaryFolder folder;
    {
        const FolderLock lock(folder / "data");
        // The lock also holds against a second attempt within the same process, and the end of the
        // block frees it.
        EXPECT_THROW(FolderLock(folder / "data"), std::runtime_error);
    }
    const FolderLock next(folder / "data");
}

TEST(Files, TextIsDecodedByItsMark)
{
    // The same text in several encodings, without and with a mark. The mark FF FE also begins the
    // longer FF FE 00 00, so the longer one must be tried first. The s suffix keeps the zero
    // bytes, at which a plain literal would end.
    const std::string bytes[] = {
        "z\u00E4\U0001F43E",
        "\xEF\xBB\xBFz\u00E4\U0001F43E",
        "\xFF\xFEz\0\xE4\0\x3D\xD8\x3E\xDC"s,
        "\xFE\xFF\0z\0\xE4\xD8\x3D\xDC\x3E"s,
        "\xFF\xFE\0\0z\0\0\0\xE4\0\0\0\x3E\xF4\x01\0"s,
        "\0\0\xFE\xFF\0\0\0z\0\0\0\xE4\0\x01\xF4\x3E"s,
    };
    for (const std::string& text : bytes)
        EXPECT_EQ(DecodeText(text), "z\u00E4\U0001F43E") << testing::PrintToString(text);
    // Cut off in the middle of a character.
    EXPECT_EQ(DecodeText("\xFF\xFEz\0\x3D"s), "z");
    EXPECT_EQ(DecodeText("\xFF\xFE"), "");
}

TEST(Files, DataFolderFollowsTheEnvironmentUntilAnotherIsNamed)
{
    // Copied into a string because setenv may invalidate what getenv returned.
    const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", "/home/ann", 1);
    unsetenv("XDG_DATA_HOME");
    EXPECT_EQ(UserDataFolder(), "/home/ann/.local/share/switcher");
    // A relative path is ignored and the folder below HOME is used as before.
    setenv("XDG_DATA_HOME", "relative", 1);
    EXPECT_EQ(UserDataFolder(), "/home/ann/.local/share/switcher");
    setenv("XDG_DATA_HOME", "/data", 1);
    EXPECT_EQ(UserDataFolder(), "/data/switcher");
    // A named folder is taken as it is, without "switcher" behind it, and wins over the
    // environment until an empty path takes it back.
    SetUserDataFolder("/phone");
    EXPECT_EQ(UserDataFolder(), "/phone");
    SetUserDataFolder({});
    unsetenv("XDG_DATA_HOME");
    setenv("HOME", home.c_str(), 1);
}
