#include "app/DesktopPlatform.h"
#include "developer/BotsAtPlay.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "scenes/loading/LoadingScreen.h"

#include <cstdlib>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

// Lets bots play levels in the running game, to see them at it.

using namespace Vorsk;

namespace
{

constexpr std::string_view usage =
    "switcher-bots [-batchmode] [-speed N] [-RoundToPlay N] -sequenceData LEVEL.json...\n"
    "Plays each level N times, 25 unless told otherwise, and writes how that went to BotStats-LEVEL.txt.\n"
    "The bots can't follow lessons.\n"
    "-batchmode needs no screen; -speed has the game run N times as fast.\n";

struct Arguments
{
    Developer::LevelSequence Sequence;
    int Rounds = 25;
    int Speed = 1;
    bool IsBatch = false;
};

Arguments ParseArguments(int count, char** texts)
{
    Arguments arguments;
    const auto number = [&](int index)
    {
        const std::optional<int> value =
            index < count ? Engine::ParseNumber<int>(texts[index]) : std::nullopt;
        if (!value || *value < 1)
            throw std::invalid_argument("A number is missing.");
        return *value;
    };
    int index = 1;
    for (; index < count && std::string_view(texts[index]) != "-sequenceData"; ++index)
        if (const std::string_view name = texts[index]; name == "-batchmode")
            arguments.IsBatch = true;
        else if (name == "-speed")
            arguments.Speed = number(++index);
        else if (name == "-RoundToPlay")
            arguments.Rounds = number(++index);
        else
            throw std::invalid_argument("There is no option " + std::string(name) + ".");
    for (++index; index < count; ++index)
        arguments.Sequence.LevelSequenceData.emplace_back(texts[index]);
    if (arguments.Sequence.LevelSequenceData.empty())
        throw std::invalid_argument("No level is named.");
    return arguments;
}

void Play(Arguments arguments)
{
    if (arguments.IsBatch)
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const Engine::TemporaryFolder folder; // what the bots reach is not the player's
    Engine::SetUserDataFolder(folder / "");
    Engine::DesktopDevice device;
    Engine::Window window({.Title = "Switcher's bots", .Device = &device});
    Engine::Renderer renderer;
    Shared::DesktopPlatform platform("", window, device);
    Shared::Root root(
        platform, {.Content = Engine::ContentFolder(), .FirstScene = "Game", .Start = {.IsTesting = true}});
    Developer::LetBotsPlay(root, std::move(arguments.Sequence), arguments.Rounds);
    root.Stage().Clock.TimeScale = static_cast<float>(arguments.Speed);
    root.Services().Get<Shared::LoadingScreen>().Renderer = &renderer;
    root.Start();
    window.Run(root.Stage(), renderer);
}

} // namespace

int main(int count, char** texts)
{
    try
    {
        Play(ParseArguments(count, texts));
        return EXIT_SUCCESS;
    }
    catch (const std::invalid_argument& error)
    {
        std::cerr << error.what() << '\n' << usage;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
    }
    return EXIT_FAILURE;
}
