#include "app/DesktopPlatform.h"
#include "app/EnvironmentSettings.h"
#include "app/LevelAfterLevel.h"
#include "app/Root.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/DesktopDevice.h"
#include "engine/stage/window/Window.h"
#include "game/gallery/EffectsPage.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/gallery/KitGallery.h"

#include <cstdlib>
#include <optional>
#include <string_view>
#include <utility>

namespace
{

// From this level on there are only levels, if one is named, and nothing of them is kept.
void PlayGame(Engine::Window& window, Engine::Renderer& renderer, Engine::DesktopDevice& device,
              std::optional<int> level)
{
    using namespace Vorsk;
    Shared::DesktopPlatform platform(SWITCHER_VERSION, window, device);
    Shared::RootSettings settings = Shared::SettingsOfEnvironment();
    std::optional<Engine::TemporaryFolder> folder;
    if (level)
    {
        Engine::SetUserDataFolder(folder.emplace() / "");
        settings.FirstScene = "World";
        settings.Online = {};
    }
    Shared::Root root(platform, std::move(settings));
    if (level)
        Shared::LevelAfterLevel::PutInPlaceOfWorld(root, *level);
    root.Services().Get<Shared::LoadingScreen>().Renderer = &renderer;
    root.Start();
    window.Run(root.Stage(), renderer);
}

} // namespace

// Opens the game. ./play 12 opens level 12 without the world around it, and ./play --gallery shows what the
// stage can do.
int main(int count, char** arguments)
{
    try
    {
        const std::string_view wish = count > 1 ? arguments[1] : "";
        Engine::DesktopDevice device;
        Engine::Window window({.Title = "Switcher", .FitsDesktop = true, .Device = &device});
        Engine::Renderer renderer;
        if (wish == "--gallery")
        {
            Vorsk::Shared::KitGallery kit(Engine::ContentFolder(), Vorsk::Game::AddEffectsPage);
            window.Run(kit.Gallery().Stage, renderer);
        }
        else
            PlayGame(window, renderer, device, Engine::ParseNumber<int>(wish));
        return EXIT_SUCCESS;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        return EXIT_FAILURE;
    }
}
