#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Window.h"
#include "game/LevelFlow.h"

#include <cstdlib>

// Opens the game in its first level, or in the one that the command line names: ./play 12
int main(int count, char** arguments)
{
    try
    {
        const int level = count > 1 ? Engine::ParseNumber<int>(arguments[1]).value_or(1) : 1;
        Engine::Window window({.Title = "Switcher"});
        Engine::Renderer renderer;
        Vorsk::Game::LevelFlow flow(Engine::ContentFolder());
        flow.Start(level);
        window.Run(flow.Stage, renderer);
        return EXIT_SUCCESS;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        return EXIT_FAILURE;
    }
}
