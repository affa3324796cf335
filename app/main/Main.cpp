#include "analytics/outside/LoggedSdks.h"
#include "app/Root.h"
#include "engine/base/GameServices.h"
#include "engine/base/Log.h"
#include "engine/base/Notifications.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/Store.h"
#include "engine/stage/Content.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/DesktopApplication.h"
#include "engine/stage/window/DesktopDevice.h"
#include "engine/stage/window/Window.h"
#include "game/LevelFlow.h"
#include "ui/gallery/KitGallery.h"

#include <cstdlib>
#include <string>
#include <string_view>

namespace
{

std::string Setting(const char* name)
{
    const char* value = std::getenv(name);
    return value ? value : "";
}

void PlayGame(Engine::Window& window, Engine::Renderer& renderer, Engine::DesktopDevice& device)
{
    using namespace Vorsk;
    Engine::DesktopApplication application(SWITCHER_VERSION, window);
    Engine::NoNotifications notifications;
    Engine::NoStore store;
    Engine::NoGameServices gameServices;
    Shared::LoggedAttributionSdk attribution;
    Shared::LoggedAppAnalyticsSdk appAnalytics;
    CrashReporting::LoggedCrashReportingSdk crashReporting;
    Shared::Root root(
        {application, device, notifications, store, gameServices, attribution, appAnalytics, crashReporting},
        {.Content = Engine::ContentFolder(),
         .Online = {.BackendHost = Setting("SWITCHER_BACKEND"),
                    .IngestionHost = Setting("SWITCHER_ANALYTICS"),
                    .IngestionToken = Setting("SWITCHER_ANALYTICS_TOKEN")},
         .Legal = {.Terms = Setting("SWITCHER_TERMS"), .Privacy = Setting("SWITCHER_PRIVACY")}});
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
        Engine::Window window({.Title = "Switcher", .Device = &device});
        Engine::Renderer renderer;
        if (wish == "--gallery")
        {
            Vorsk::Shared::KitGallery kit(Engine::ContentFolder());
            window.Run(kit.Gallery().Stage, renderer);
        }
        else if (const auto level = Engine::ParseNumber<int>(wish))
        {
            Vorsk::Game::LevelFlow flow(Engine::ContentFolder());
            flow.Start(*level);
            window.Run(flow.Stage, renderer);
        }
        else
            PlayGame(window, renderer, device);
        return EXIT_SUCCESS;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        return EXIT_FAILURE;
    }
}
