/*
 * Checks that the developers' pages load without mistakes, and that the shipped program has none
 * of their texts and refuses levels it can't open. The last two tests work on finished programs
 * that lie beside the content folder, so these must be built before the tests run.
 */
#include "app/Registration.h"
#include "developer/DeveloperTools.h"
#include "engine/base/Files.h"
#include "engine/base/Preferences.h"
#include "engine/stage/Content.h"
#include "game/GameStage.h"

#include <gmock/gmock.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <sys/wait.h>

namespace Vorsk::Developer
{

TEST(DeveloperContent, HasNoMistakes)
{
    Engine::MemoryPreferences preferences;
    Game::GameStage stage(ContentFolder(), preferences);
    Shared::AddScreens(stage.Components);
    AddDeveloperPages(stage.Components);
    // An empty text stands for no mistakes. A failure doesn't end the loop, so the page's name is
    // added to tell which one it was.
    for (const char* page : {"AudioTest", "Cheats", "Console", "LevelsList"})
        EXPECT_EQ(stage.Assets.Get<Engine::Template>(std::string("developer/") + page)->Mistakes, "") << page;
}

// Parts of texts and names that stand only in what developers have.
constexpr std::array<std::string_view, 16> developerTexts{"List console commands",
                                                          "Command not found",
                                                          "GameConsole",
                                                          "SharedConsoleCommands",
                                                          "SwitcherCheats",
                                                          "SwitcherCheatUIMenu",
                                                          "developer/Cheats",
                                                          "TestingUILevels",
                                                          "Booster clicked",
                                                          "LevelsListOpener",
                                                          "SwitcherBotController",
                                                          "MetaBotController",
                                                          "BotStats",
                                                          "sequenceData",
                                                          "No bug card",
                                                          "AudioServiceEditor"};

TEST(ShippedProgram, HoldsNothingOfTheDevelopers)
{
    const std::filesystem::path folder = Engine::ContentFolder().parent_path();
    // This is 4294967296 bytes, or 4 GiB, and needs a size_t wider than 32 bits.
    constexpr std::size_t anySize = std::size_t(1) << 32;
    // The whole program is searched as one string, zero bytes included. Without a file value()
    // throws, so a missing program can't pass for one without the texts.
    const std::string shipped = Engine::ReadFile(folder / "switcher", anySize).value();
    const std::string developers = Engine::ReadFile(folder / "switcher-developer", anySize).value();
    for (const std::string_view text : developerTexts)
    {
        EXPECT_EQ(shipped.find(text), shipped.npos) << text;
        EXPECT_NE(developers.find(text), developers.npos) << text; // or this test looks for the wrong thing
    }
    EXPECT_FALSE(exists(Engine::ContentFolder() / "developer"));
}

TEST(ShippedProgram, OpensNoLevelThatDoesNotExist)
{
    const std::string program = Engine::ContentFolder().parent_path() / "switcher";
    // The wishes go to the shell unquoted. It turns the last one, a pair of quotes, into an
    // argument of no length.
    for (const std::string wish : {"0", "-1", "99999", "12x", "--help", "''"})
    {
        // It would fail in other words if it came to open a window.
        std::FILE* output = popen(("SDL_VIDEODRIVER=none '" + program + "' " + wish + " 2>&1").c_str(), "r");
        // At most 999 bytes are read, which leaves room for the closing zero even when the output
        // is longer.
        std::array<char, 1000> text{};
        text[std::fread(text.data(), 1, text.size() - 1, output)] = 0;
        // The pattern must match the whole output, errors included, so a second line would fail.
        EXPECT_THAT(text.data(), testing::MatchesRegex("switcher \\[LEVEL[^\n]*\n")) << wish;
        // pclose waits for the end and gives a wait status, not the bare exit code: code 1 without
        // a signal is 1 << 8 = 256.
        EXPECT_EQ(pclose(output), W_EXITCODE(EXIT_FAILURE, 0)) << wish;
    }
}

} // namespace Vorsk::Developer
