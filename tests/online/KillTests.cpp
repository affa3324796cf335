/*
 * Starts a player program on one folder again and again, kills it at a random moment, sometimes
 * damages its preferences, and checks that the next start still knows what the last one had told.
 * The program reports in lines of text, which Memory turns into expectations and compares at each
 * "start" line. After each kill the test also reads both accounts on the server, whose progress
 * must not fall or mix. The folder and the server stay the same throughout, as each start builds
 * on the one before.
 */
#include "LongRun.h"
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "kills/KilledProgram.h"
#include "tests/backend/GameServer.h"

#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <filesystem>
#include <random>
#include <sstream>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace Vorsk::Shared::Online
{

namespace
{

using Tests::GameServer;

// What the player has been told, and so must find at the next start.
class Memory
{
public:
    Memory() = default;

    void Read(const std::string& line)
    {
        _lastRun += line;
        std::istringstream words(line);
        std::string what;
        // The names fit a "start" line; other lines use the same places differently. "level 5 130"
        // means that level 5 was reached at frame 130, and "coins 40" puts the coins in number. A
        // number that is missing stays 0.
        int number = 0, level = 0, coins = 0;
        words >> what >> number >> level >> coins;
        if (what == "start")
            Start(number, level, coins);
        else if (what == "level")
            _levels.push_back({number, level});
        else if (what == "coins")
            _coins = number;
        else if (what == "change")
            _isChangingAccount = true;
        else if (what == "player")
            *this = Memory(number, std::move(_lastRun));
        else
            ADD_FAILURE() << line;
    }

private:
    struct Win
    {
        int Level;
        int Frame;
    };

    // Taken when a "player" line names the account. Coins, levels and the mark of a change are
    // forgotten, as they belonged to the account before, but the text of the run is kept for the
    // trace.
    Memory(int player, std::string lastRun)
        : _player(player)
        , _lastRun(std::move(lastRun))
    {
    }

    // Only wins at least 60 frames older than the latest must be found again: after wins at frames
    // 100, 130 and 200 the first two count, and the third may be lost. The level at the start
    // stands as a win at frame 0. Player 0 means that nobody is signed in, which contradicts no
    // known player.
    void Start(int player, int level, int coins)
    {
        SCOPED_TRACE(std::exchange(_lastRun, ""));
        if (!_isChangingAccount)
        {
            EXPECT_TRUE(player == 0 || _player == 0 || player == _player)
                << player << " in place of " << _player;
            EXPECT_GE(coins, _coins);
            // The last second may be lost.
            for (const Win& win : _levels)
                if (win.Frame <= _levels.back().Frame - 60)
                    EXPECT_GE(level, win.Level);
        }
        // The change of the account goes on when the player is signed out.
        _isChangingAccount &= player == 0;
        _player = player == 0 ? _player : player;
        _coins = coins;
        _levels = {{level, 0}};
    }

    int _player = 0; // nobody yet
    int _coins = 0;
    std::vector<Win> _levels;
    bool _isChangingAccount = false;
    std::string _lastRun; // for whoever must find out what went wrong
};

// Leaves a torn entry at the end, half of the content, no file at all, or a link that swallows
// what is written to the ".new" name. That name is removed first because create_symlink throws
// when it is taken. The ".copy" file is not touched.
void Damage(const std::filesystem::path& preferences, std::mt19937& random)
{
    const std::string content = Engine::ReadFile(preferences).value_or("");
    switch (random() % 4)
    {
    case 0:
        Engine::WriteFileSafely(preferences, content + "[\"a");
        break;
    case 1:
        Engine::WriteFileSafely(preferences, content.substr(0, content.size() / 2));
        break;
    case 2:
        std::filesystem::remove(preferences);
        break;
    default:
        std::filesystem::remove(preferences.string() + ".new");
        std::filesystem::create_symlink("/dev/null", preferences.string() + ".new");
    }
}

// SWITCHER_LONG_TESTS=1 online_tests --gtest_filter='Kills.*' runs all of it.
TEST(Kills, LoseNoMoreThanTheLastSecond)
{
    const Engine::TemporaryFolder folder;
    const std::filesystem::path preferences = folder / "preferences";
    GameServer server;
    const std::array players{server.PlayerOf("phone 1"), server.PlayerOf("phone 2")};
    std::array levels{0, 0};
    std::mt19937 random(1);
    Memory memory;
    for (int kill = 0; kill < (IsLongRun ? 1000 : 20) && !testing::Test::HasFailure(); ++kill)
    {
        SCOPED_TRACE(kill);
        Tests::KilledProgram player("killed-player",
                                    {folder / "", server.Url(""), server.StreamUrl(), std::to_string(kill)});
        // After so many lines, or while it starts, and then at any moment.
        for (unsigned lines = random() % 50; lines > 0; --lines)
            memory.Read(player.ReadLine());
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20'000));
        player.Kill();
        // Lines written before the kill still count as told. If a last "player" or "change" line
        // were dropped, the next start would be judged against the wrong account.
        for (std::string line; !(line = player.ReadLine()).empty();)
            memory.Read(line);
        // Damage comes to files that have lain there for a while, not to one that is being copied.
        if (random() % 4 == 0 &&
            Engine::ReadFile(preferences) == Engine::ReadFile(folder / "preferences.copy"))
            Damage(preferences, random);

        for (int index = 0; index < 2; ++index)
        {
            const int level = std::stoi(server.Read(players[index], "/progression/currentLevel"));
            EXPECT_GE(level, levels[index]) << "the server's progress falls";
            levels[index] = level;
            // An attempt belongs to nobody or to the account it is stored under; another id would
            // show that two accounts were mixed.
            const std::string owner = server.Read(players[index], "/progression/attempt");
            EXPECT_TRUE(owner == "0" || owner == std::to_string(players[index])) << owner;
        }
    }
    EXPECT_GT(levels[0] + levels[1], 2) << "nothing has reached the server";
}

} // namespace
} // namespace Vorsk::Shared::Online
