#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/DesktopDevice.h"
#include "engine/stage/window/Window.h"
#include "game/LevelFlow.h"
#include "ui/gallery/KitGallery.h"

#include <cstdlib>
#include <string_view>

// Opens the game in its first level, or in the one that the command line names: ./play 12
// What the stage can do is shown by ./play --gallery
int main(int count, char** arguments)
{
    try
    {
        const std::string_view wish = count > 1 ? arguments[1] : "";
        const Engine::DesktopDevice device;
        Engine::Window window({.Title = "Switcher", .Device = &device});
        Engine::Renderer renderer;
        if (wish == "--gallery")
        {
            Vorsk::Shared::KitGallery kit(Engine::ContentFolder());
            window.Run(kit.Gallery().Stage, renderer);
            return EXIT_SUCCESS;
        }
        Vorsk::Game::LevelFlow flow(Engine::ContentFolder());
        flow.Start(Engine::ParseNumber<int>(wish).value_or(1));
        window.Run(flow.Stage, renderer);
        return EXIT_SUCCESS;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        return EXIT_FAILURE;
    }
}
