/*
 * Runs the game as a program of its own against a local server, kills it at a random moment and
 * starts it again. The data folder outlives the kills, so each start has to cope with what the
 * last one left behind. A line that begins with "error", or an end before the kill, fails the
 * test.
 */
#include "LongRun.h"
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "kills/KilledProgram.h"
#include "tests/backend/GameServer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <random>
#include <thread>

namespace Vorsk::Shared
{

// While it starts, signs in, or changes the scene.
// SWITCHER_LONG_TESTS=1 app_tests --gtest_filter='KilledGame.*' runs all of it.
TEST(KilledGame, StartsAsEver)
{
    const Engine::TemporaryFolder folder;
    Tests::GameServer server(Tests::GameServer::Security::Tls);
    const std::string url = server.Url("");
    Engine::WriteFileSafely(folder / "certificate", server.Certificate());
    std::mt19937 random(1);
    for (int kill = 0; kill < (IsLongRun ? 1000 : 4) && !testing::Test::HasFailure(); ++kill)
    {
        SCOPED_TRACE(kill);
        Tests::KilledProgram game("killed-game", {folder / "data", url.substr(url.find("//") + 2),
                                                  folder / "certificate", std::to_string(kill)});
        const auto read = [](const std::string& line) { EXPECT_FALSE(line.starts_with("error")) << line; };
        // Waits for none to three lines and then for up to half a second, so that the kills fall
        // into different stages of the start.
        for (unsigned scenes = random() % 4; scenes > 0; --scenes)
        {
            const std::string line = game.ReadLine();
            EXPECT_NE(line, "") << "the game has ended";
            read(line);
        }
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 500'000));
        game.Kill();
        // What was written just before the kill can still be read, and may hold an error.
        for (std::string line; !(line = game.ReadLine()).empty();)
            read(line);
    }
}

} // namespace Vorsk::Shared
