/*
 * Lets bots play two levels three times each in a whole game, then reads the numbers they leave in
 * text files. The bots are hooked to the building of the game, so Connect has to come before
 * Restart.
 */
#include "app/PlayedGame.h"
#include "developer/bots/BotsAtPlay.h"
#include "engine/base/Files.h"
#include "tools/bot/BotStats.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Vorsk::Developer
{

// A level of the board alone, and one about a pet, with the way home between them.
TEST(Bots, PlayOneLevelAfterTheOther)
{
    // Made absolute first, since a relative path would lead elsewhere once the current folder
    // changes.
    const std::filesystem::path content = std::filesystem::absolute(Engine::ContentFolder());
    const std::filesystem::path before = std::filesystem::current_path();
    Shared::PlayedGame game(Shared::RootSettings{
        .Content = content, .FirstScene = "Game", .Start = {.IsTesting = true}, .Seed = 5});
    std::filesystem::current_path(game.Folder / ""); // where the numbers go
    const LevelSequence levels{.LevelSequenceData = {content / "levels/11.json", content / "levels/16.json"}};
    const Engine::Connection built = game.Built.Connect([&] { LetBotsPlay(*game.Root, levels, 3); });
    game.Restart();
    game.Root->Stage().Clock.TimeScale = 8;
    EXPECT_TRUE(game.StepUntil([&] { return game.HasQuit; }));
    // The current folder belongs to the whole process, so later tests need it back.
    std::filesystem::current_path(before);

    for (const char* file : {"BotStats-11.txt", "BotStats-16.txt"})
    {
        Bot::BotStats stats;
        stats.Load(Engine::ReadFile(game.Folder / file).value_or(""));
        // Winning or losing is up to the bots, but together it must make three plays. A missing
        // file is read as empty text.
        EXPECT_EQ(stats.WinStats + stats.LoseStats, 3) << file;
        EXPECT_EQ(stats.SkipStats, 0) << file;
    }
}

} // namespace Vorsk::Developer
