/*
 * Starts the game in one of two ways. Without arguments a developer plays, with the console and
 * the other tools attached; with arguments bots play the named levels. Both ways first choose the
 * folder for user data, then build a Desktop, which holds the window, the renderer and the game's
 * root, then add what is special to them, and only then call Run. Wrong arguments end in a message
 * with the usage, other exceptions in the log, and both in a failing exit code.
 */
#include "app/DesktopPlatform.h"
#include "app/EnvironmentSettings.h"
#include "developer/DeveloperTools.h"
#include "developer/bots/BotsAtPlay.h"
#include "developer/console/GameConsoleView.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Texture.h"
#include "engine/stage/window/Window.h"
#include "scenes/loading/LoadingScreen.h"

#include <SDL_keyboard.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <malloc.h>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

// The game with all that only its makers have. Or else bots play it by themselves.

using namespace Vorsk;

namespace
{

// Printed below the message of an invalid_argument. The number of rounds named here has to agree
// with the default in Arguments.
constexpr std::string_view usage =
    "switcher-developer\n"
    "Opens the game. F1 or a tap with three fingers shows the console; its buttons lead to the other tools.\n"
    "A tap in the upper right corner of a level shows the cheats for its board.\n"
    "What is reached there is kept apart from the player's own game. Bugs become cards when the environment\n"
    "names a task board: SWITCHER_BOARD (https://HOST), SWITCHER_BOARD_KEY, _TOKEN and _LIST.\n"
    "\n"
    "switcher-developer [-batchmode] [-speed N] [-RoundToPlay N] -sequenceData LEVEL.json...\n"
    "Has bots play each level N times, 25 unless told otherwise, and writes how that went to\n"
    "BotStats-LEVEL.txt. They can't follow lessons.\n"
    "-batchmode needs no screen; -speed has the game run N times as fast.\n";

struct Arguments
{
    Developer::LevelSequence Sequence;
    int Rounds = 25;
    int Speed = 1;
    bool IsBatch = false;
};

// Reads options up to -sequenceData and takes the rest as level files. "-speed 4 -sequenceData
// a.json b.json" gives Speed 4, 25 rounds and two levels, provided both files exist. Whatever
// doesn't fit raises invalid_argument, which main answers with the usage.
Arguments ParseArguments(int count, char** texts)
{
    Arguments arguments;
    // The check of the index covers an option at the very end, such as a lone "-speed", where no
    // text is left to parse. Zero and negative numbers are refused too.
    const auto number = [&](int index)
    {
        const std::optional<int> value =
            index < count ? Engine::ParseNumber<int>(texts[index]) : std::nullopt;
        if (!value || *value < 1)
            throw std::invalid_argument("A number is missing.");
        return *value;
    };
    int index = 1;
    // The increment inside number(++index) steps onto the option's value, and that of the loop
    // steps past it.
    for (; index < count && std::string_view(texts[index]) != "-sequenceData"; ++index)
        if (const std::string_view name = texts[index]; name == "-batchmode")
            arguments.IsBatch = true;
        else if (name == "-speed")
            arguments.Speed = number(++index);
        else if (name == "-RoundToPlay")
            arguments.Rounds = number(++index);
        else
            throw std::invalid_argument("There is no option " + std::string(name) + ".");
    // Skips -sequenceData itself. Where that option is absent, index already equals count, the
    // loop doesn't run, and the check below reports that no level is named.
    for (++index; index < count; ++index)
        if (std::filesystem::exists(texts[index]))
            arguments.Sequence.LevelSequenceData.emplace_back(texts[index]);
        else
            throw std::invalid_argument("There is no level " + std::string(texts[index]) + ".");
    if (arguments.Sequence.LevelSequenceData.empty())
        throw std::invalid_argument("No level is named.");
    return arguments;
}

// The window and what lies under it, for a game in which nobody has begun to play.
struct Desktop
{
    // Root is the last member, so Platform is complete when it is passed on here.
    explicit Desktop(Shared::RootSettings settings)
        : Root(Platform, std::move(settings))
    {
        // The loading screen keeps the address of a member, so a Desktop has to stay where it was
        // built.
        Root.Services().Get<Shared::LoadingScreen>().Renderer = &Renderer;
    }

    void Run()
    {
        Root.Start();
        Window.Run(Root.Stage(), Renderer);
    }

    // Declared in the order of need: Window takes the device, Platform takes both, and Root takes
    // Platform. Destruction goes the other way round, so the root goes before what it stands on.
    Engine::DesktopDevice Device;
    Engine::Window Window{{.Title = "Switcher for developers", .FitsDesktop = true, .Device = &Device}};
    Engine::Renderer Renderer;
    Shared::DesktopPlatform Platform{SWITCHER_VERSION, Window, Device};
    Shared::Root Root;
};

// Speed and rounds are at least 1 here, as ParseArguments refuses less.
void LetBotsPlay(Arguments arguments)
{
    // SDL reads this variable when its video part starts, so it must be set before Desktop opens
    // the window. The last argument replaces a value that is already set.
    if (arguments.IsBatch)
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // Declared before the game and so destroyed after it, which keeps the folder there for as long
    // as the game may write.
    const Engine::TemporaryFolder folder; // what the bots reach is nobody's
    Engine::SetUserDataFolder(folder / "");
    Desktop game({.Content = Engine::ContentFolder(), .FirstScene = "Game", .Start = {.IsTesting = true}});
    // The bots have to be in the scenes before Run opens the first one.
    Developer::LetBotsPlay(game.Root, std::move(arguments.Sequence), arguments.Rounds);
    game.Root.Stage().Clock.TimeScale = static_cast<float>(arguments.Speed);
    game.Run();
}

void Play()
{
    // Set before the game is built, so that nothing is read from the player's folder. A folder
    // /home/me/data/switcher becomes /home/me/data/switcher-developer.
    Engine::SetUserDataFolder(Engine::UserDataFolder().parent_path() / "switcher-developer");
    Shared::RootSettings settings = Shared::SettingsOfEnvironment();
    settings.Content = Developer::ContentFolder();
    Desktop game(std::move(settings));
    // Declared after the game, so the tools go first at the end, as their destructor still needs
    // the stage. The picture function refers to the game and is held by the tools, which don't
    // outlive it.
    Developer::DeveloperTools tools(game.Root,
                                    {.Address = Shared::Setting("SWITCHER_BOARD"),
                                     .ApiKey = Shared::Setting("SWITCHER_BOARD_KEY"),
                                     .Token = Shared::Setting("SWITCHER_BOARD_TOKEN"),
                                     .ListId = Shared::Setting("SWITCHER_BOARD_LIST")},
                                    [&] { return game.Renderer.Screenshot(game.Root.Stage())->ToPng(); });
    tools.Console().IsKeyboardShown = []
    { return SDL_IsScreenKeyboardShown(SDL_GetKeyboardFocus()) == SDL_TRUE; };
    game.Run();
}

} // namespace

int main(int count, char** texts)
{
#ifdef M_ARENA_MAX
    // Comes before the game starts any thread. The macro is glibc's, and with other C libraries
    // the call is left out.
    mallopt(M_ARENA_MAX, 1); // or every thread keeps the room in which it has read pictures
#endif
    try
    {
        // A single argument is enough to choose the bots, so an unknown option leads to the usage
        // and not into the game.
        if (count > 1)
            LetBotsPlay(ParseArguments(count, texts));
        else
            Play();
        return EXIT_SUCCESS;
    }
    catch (const std::invalid_argument& error)
    {
        std::cerr << error.what() << '\n' << usage;
    }
    catch (...)
    {
        // Both handlers fall through to the failing exit code below.
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
    }
    return EXIT_FAILURE;
}
