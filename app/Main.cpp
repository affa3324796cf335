#include "app/DesktopPlatform.h"
#include "app/EnvironmentSettings.h"
#include "app/LevelAfterLevel.h"
#include "app/Root.h"
#include "core/KeyValueStore.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/Preferences.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/DesktopDevice.h"
#include "engine/stage/window/Window.h"
#include "game/gallery/EffectsPage.h"
#include "levels/LevelRuntimeManager.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/gallery/KitGallery.h"

#include <cstdlib>
#include <iostream>
#include <malloc.h>
#include <optional>
#include <string_view>
#include <utility>

namespace
{

int CountLevels()
{
    Engine::MemoryPreferences nothing;
    const Vorsk::Core::PreferencesKeyValueStore store(nothing);
    return Vorsk::Shared::LevelRuntimeManager(Engine::ContentFolder() / "levels", store).GetNumberOfLevels();
}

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
#ifdef M_ARENA_MAX
    mallopt(M_ARENA_MAX, 1); // or every thread keeps the room in which it has read pictures
#endif
    try
    {
        const std::string_view wish = count > 1 ? arguments[1] : "";
        const auto level = Engine::ParseNumber<int>(wish);
        if (count > 1 && wish != "--gallery")
            if (const int last = CountLevels(); !level || *level < 1 || *level > last)
            {
                std::cerr << "switcher [LEVEL | --gallery], with a level from 1 to " << last << '\n';
                return EXIT_FAILURE;
            }
        Engine::DesktopDevice device;
        Engine::Window window({.Title = "Switcher", .FitsDesktop = true, .Device = &device});
        Engine::Renderer renderer;
        if (wish == "--gallery")
        {
            Vorsk::Shared::KitGallery kit(Engine::ContentFolder(), Vorsk::Game::AddEffectsPage);
            window.Run(kit.Gallery().Stage, renderer);
        }
        else
            PlayGame(window, renderer, device, level);
        return EXIT_SUCCESS;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        return EXIT_FAILURE;
    }
}
