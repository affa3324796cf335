#pragma once

#include "analytics/TrackingService.h"
#include "app/ConsentPopupView.h"
#include "core/ApplicationStart.h"
#include "core/MeasureTime.h"
#include "core/Random.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/base/PlatformSignIn.h"
#include "engine/base/Preferences.h"
#include "engine/base/SecretStore.h"
#include "engine/base/Worker.h"
#include "engine/net/Network.h"
#include "game/GameStage.h"
#include "online/OnlineEnvironment.h"
#include "people/SupportDeskService.h"
#include "scenes/FilesAhead.h"
#include "scenes/SceneLoader.h"
#include "ui/popups/LegalLinks.h"

#include <array>
#include <filesystem>
#include <string>

namespace Engine
{
class IApplication;
class IDevice;
class IGameServices;
class IHapticDevice;
class INotificationDevice;
class IShareSheet;
class IStore;
class ISupportDesk;
} // namespace Engine

namespace Vorsk::CrashReporting
{
class ICrashReportingSdk;
}

namespace Vorsk::Shared
{

class IAppAnalyticsSdk;
class IAttributionSdk;

// What the device and the services of others bring. The game relies on them in this:
// - They answer on the main thread. What another thread learns goes there with Worker::Post; the worker is
//   among the Services of the root.
// - An id is never used again: each device has its own, and each payment has one or a receipt of its own.
// - The clock's monotonic time goes on while the phone sleeps.
struct Platform
{
    Engine::IApplication& Application;
    Engine::IDevice& Device;
    Engine::IClock& Clock;
    Engine::INotificationDevice& Notifications;
    Engine::IStore& Store;
    Engine::IGameServices& GameServices;
    IAttributionSdk& Attribution;
    IAppAnalyticsSdk& AppAnalytics;
    CrashReporting::ICrashReportingSdk& CrashReporting;
    Engine::IShareSheet& ShareSheet;
    Engine::ISupportDesk& SupportDesk;
    Engine::PlatformSignIn SignIn = {};
    Engine::IHapticDevice* Motor = nullptr;  // without one nothing vibrates
    Engine::ISecretStore* Secrets = nullptr; // without one they lie in files, which only their owner can read
};

struct RootSettings
{
    std::filesystem::path Content;
    std::string FirstScene = "Start";
    Core::ApplicationStart Start = {};
    Online::OnlineSettings Online = {}; // without a backend's address the game plays offline
    AnalyticsSettings Analytics = {};
    LegalLinks Legal = {};
    SupportSettings Support = {}; // without a domain nobody is offered help
    Engine::SoundTarget Sound = Engine::SoundTarget::Loudspeakers;
    int Seed = Core::UnpredictableSeed();
    Engine::NetworkSettings Network = {};
    Engine::Installer Replacements = {}; // of services, for tests
};

// Everything that lives as long as the game. Its services start with Start, and tick with the stage; each
// scene brings its own.
class Root
{
public:
    Root(const Platform& platform, RootSettings settings);
    ~Root();
    Root(const Root&) = delete;
    Root& operator=(const Root&) = delete;

    // The first scene comes with the next frames.
    void Start();

    Engine::Stage& Stage() { return _stage.Stage; }
    Engine::ComponentRegistry& Components() { return _stage.Components; }
    Engine::SoundOutput& Sound() { return _stage.Sound(); }
    Engine::Scope& Services() { return _scope; }
    SceneLoader& Scenes() { return _scenes; }

private:
    void Install(Engine::ContainerBuilder& builder, const Platform& platform);
    void InstallInterface(Engine::ContainerBuilder& builder);
    void ChooseLocale();
    void OnFocusChanged(bool hasFocus);
    Engine::Task<> ReportStartAsync();

    RootSettings _settings;
    FilesAhead _files; // of the first picture, and of the popups that are built before it
    Core::MeasureTime _loadTime;
    Engine::Worker _worker;
    Engine::FrameClock _savingClock; // also runs while the game's time stands still
    Engine::Preferences _preferences;
    Engine::FileSecretStore _secrets;
    Engine::Network _network;
    Core::MersenneTwisterRandom _random;
    Engine::PlatformSignIn _signIn;
    Game::GameStage _stage;
    Engine::Scope _scope;
    SceneLoader _scenes;
    std::array<Engine::Connection, 5> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
