#include "app/Root.h"

#include "analytics/AbTestingHandler.h"
#include "analytics/SessionInfoTracker.h"
#include "analytics/outside/CrashReportBehaviour.h"
#include "analytics/outside/CrashReportService.h"
#include "analytics/outside/IAppAnalyticsSdk.h"
#include "analytics/outside/IAttributionSdk.h"
#include "analytics/outside/ICrashReportingSdk.h"
#include "app/DeviceTierSystem.h"
#include "app/GameServicesInit.h"
#include "app/NukeHandler.h"
#include "app/Registration.h"
#include "app/SessionDetails.h"
#include "app/SharedEntryPoint.h"
#include "app/StartScene.h"
#include "app/services/GameServices.h"
#include "core/KeyValueStore.h"
#include "core/LastKnownPlaySessionHandler.h"
#include "core/NotificationManager.h"
#include "core/NotificationScheduler.h"
#include "core/SharedEngineCallbacks.h"
#include "economy/shop/Registration.h"
#include "economy/store/OvrinIAPManager.h"
#include "engine/base/Application.h"
#include "engine/base/Device.h"
#include "engine/base/Files.h"
#include "engine/base/GameServices.h"
#include "engine/base/Log.h"
#include "engine/base/Notifications.h"
#include "engine/base/Sharing.h"
#include "engine/base/Store.h"
#include "engine/base/SupportDesk.h"
#include "engine/stage/InstallRecord.h"
#include "game/plugins/Registration.h"
#include "game/session/LevelScene.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/Registration.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/StorageReloadHandler.h"
#include "people/IUserProfileManager.h"
#include "scenes/ReadAhead.h"
#include "scenes/Registration.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UIFontMaterialLookup.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/UpdateGamePopup.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/Navigation.h"
#include "world/WorldScene.h"
#include "world/settings/Registration.h"
#include "world/unlocks/ForeshadowConfig.h"

#include <chrono>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

template <class Scene>
std::unique_ptr<IScene> Make(Engine::Scope& app)
{
    return std::make_unique<Scene>(app);
}

void InstallCrashReports(Engine::ContainerBuilder& builder, CrashReporting::ICrashReportingSdk& sdk,
                         const SceneLoader& scenes, bool isTesting)
{
    using namespace CrashReporting;
    builder.Instance(std::make_unique<SdkCrashReporter>(sdk));
    if (isTesting)
        builder.Single<NoOpCrashReportService>().As<ICrashReportService>();
    else
        builder
            .Single<CrashReportService>(
                [](Engine::Scope& scope)
                {
                    return std::make_unique<CrashReportService>(
                        std::vector<ICrashReporter*>{&scope.Get<SdkCrashReporter>()});
                })
            .As<ICrashReportService>();
    builder.Single<CrashReportBehaviour>(
        [&sdk, &scenes](Engine::Scope& scope)
        {
            return std::make_unique<CrashReportBehaviour>(
                sdk, scope.Get<Core::IKeyValueStore>(), scope.Get<Engine::IDevice>(),
                scope.Get<Engine::IApplication>(), scope.Get<Engine::IClock>(),
                [&scenes] { return scenes.Name(); });
        });
}

} // namespace

Root::Root(const Platform& platform, RootSettings settings)
    : _settings(std::move(settings))
    , _files(_settings.Content, {"lookups", "economy", "loading", "kit", "levelstart", "shop"})
    , _loadTime(platform.Clock, "app_start")
    , _preferences(_worker, _savingClock)
    , _secrets(Engine::UserDataFolder() / "secrets", _worker)
    , _network(_worker, _settings.Network)
    , _random(_settings.Seed)
    , _signIn(platform.SignIn)
    , _stage(_settings.Content, _preferences, _settings.Sound, platform.Device.Facts().Language,
             platform.Motor)
    , _scope([this, &platform](Engine::ContainerBuilder& builder) { Install(builder, platform); })
    , _scenes(_scope)
{
    if (_settings.Start.IsTesting)
        _stage.Settings.ReadyEffects = {};
    _scenes.Add("Start", Make<StartScene>);
    _scenes.Add("World", Make<World::WorldScene>);
    _scenes.Add("Game", [](Engine::Scope& app)
                { return std::make_unique<LevelScene>(app, Game::InstallLevelPlugins); });
    _connections = {
        _stage.Stage.Ticked.Connect(
            [this]
            {
                _worker.Deliver();
                _savingClock.Step(_stage.Stage.RealClock.Delta());
                _scope.Tick();
            }),
        _stage.Stage.FixedTicked.Connect([this] { _scope.FixedTick(); }),
        _stage.Stage.Screen.FocusChanged.Connect([this](bool hasFocus) { OnFocusChanged(hasFocus); }),
        _stage.Texts.LocaleChanged.Connect([this] { ChooseLocale(); }),
        _scope.Get<AbTestingHandler>().GroupAssigned().Connect(
            [this](AbTestGroup) { _scope.Get<LevelRuntimeManager>().Setup(); })};
}

Root::~Root() = default;

void Root::Install(Engine::ContainerBuilder& builder, const Platform& platform)
{
    // The device and the platform.
    builder.Instance(platform.Application);
    builder.Instance(platform.Device);
    builder.Instance(platform.Clock);
    builder.Instance(platform.Notifications);
    builder.Instance(platform.Store);
    builder.Instance(platform.GameServices);
    builder.Instance(platform.Attribution);
    builder.Instance(platform.AppAnalytics);
    builder.Instance(platform.ShareSheet);
    builder.Instance(platform.SupportDesk);
    builder.Instance(_signIn);
    builder.Instance(_worker);
    builder.Instance(_network);
    builder.Instance(platform.Secrets ? *platform.Secrets : _secrets);
    builder.Instance(_preferences).As<Engine::IPreferences>();
    builder.Instance(_random).As<Core::RandomSource>();
    builder.Instance(_loadTime);
    builder.Instance(_settings.Start);
    builder.Instance(_settings.Online);
    builder.Instance(_settings.Analytics);
    builder.Instance(_settings.Support);

    _stage.Install(builder);
    builder.Instance(_scenes).AsSelf().As<ISceneLoader>();
    builder.Instance(_tasks); // for what goes on when its scene is gone

    InstallGameServices(builder, _settings.Content);
    if (_settings.Support.Domain.empty())
        builder.Single<NoOpSupportService>().As<ISupportService>();
    else
        builder.Single<SupportDeskService>().As<ISupportService>();
    InstallPlugins(builder, _settings.Content);
    builder.Single<NukeHandler>();
    InstallInterface(builder);
    InstallCrashReports(builder, platform.CrashReporting, _scenes, _settings.Start.IsTesting);
    Engine::InstallRecord<DeviceTierSystemConfig>(builder, _settings.Content, "tuning/device-tier.json");
    builder.Single<DeviceTierSystem>();
    builder.Single<SessionDetails>().As<ISessionDetails>();
    builder.Single<GameServicesInit>();
    builder.Single<SharedEntryPoint>();
    builder.Single<ReadAhead>(
        [this](Engine::Scope&)
        { return std::make_unique<ReadAhead>(_stage.Assets, _worker, _settings.Content); });
    World::InstallAccountChange(builder);
    if (_settings.Replacements)
        _settings.Replacements(builder);
}

// What lies above all scenes.
void Root::InstallInterface(Engine::ContainerBuilder& builder)
{
    AddScreens(_stage.Components);
    AddPlugins(_stage.Components);
    Engine::Stage& stage = _stage.Stage;
    Engine::Object& cover =
        stage.Build(_stage.Assets.Get<Engine::Template>("loading/LoadingScreen")->Root(), stage.Root());
    Engine::Object& popups =
        stage.Build(_stage.Assets.Get<Engine::Template>("app/Popups")->Root(), stage.Root());
    builder.Instance(cover.Get<LoadingScreen>());
    builder.Instance(popups.Get<CachedUIRoot>());
    builder.Instance(popups.GetInTree<ErrorPopupView>());
    builder.Instance(_settings.Legal);
    builder.Single<UpdateGamePopup>().As<Online::IUpdateGamePopup>();
    Engine::InstallRecord<UIFontMaterialLookup>(builder, _settings.Content, "lookups/UIFontMaterials.json");
    Engine::InstallRecord<UIGradientLookup>(builder, _settings.Content, "lookups/UIGradients.json");
    Engine::InstallRecord<World::ForeshadowConfig>(builder, _settings.Content, "lookups/Foreshadow.json");
    builder.Single<EmptyNavigationController>().As<INavigation>();
    builder.Instance(std::make_unique<GlobalInputHandler>(stage.Input, stage.Screen));
    InstallShop(builder, _settings.Content, popups);
    InstallLevelStart(builder, popups);
    builder.OnBuilt(
        [&](Engine::Scope& scope)
        {
            stage.Root().SetServices(scope);
            stage.Wake(cover);
            stage.Wake(popups);
        });
}

void Root::Start()
{
    // What fails from here on is in the crash reports.
    _tasks.Start(_scope.Get<CrashReporting::CrashReportBehaviour>().InitializeAsync(
        _scope.Get<CrashReporting::ICrashReportService>()));
    ChooseLocale();
    Engine::SetUnobservedErrorLevel(Engine::LogLevel::Warning);
    _scope.Get<Core::LastKnownPlaySessionHandler>(); // counts this start
    _scope.Start();
    _tasks.Start(ReportStartAsync());
    _tasks.Start(_scenes.LoadSceneAsync(_settings.FirstScene));
}

// One that is set for this device holds against every choice.
void Root::ChooseLocale()
{
    _stage.Texts.SetLocale(_preferences.GetString("overridelocale"));
}

// The first scene in which one can play ends the start of the game, once it is seen.
Engine::Task<> Root::ReportStartAsync()
{
    do
        co_await _scenes.Started();
    while (_scenes.Name() == "Start");
    auto& tracker = _scope.Get<SessionInfoTracker>(); // reports the session
    const Engine::Object& cover = _scope.Get<LoadingScreen>().Owner();
    co_await _stage.Stage.Clock.WaitUntilAsync([&] { return !cover.IsActive(); });
    tracker.AppStart(_loadTime.Stop());
}

void Root::OnFocusChanged(bool hasFocus)
{
    auto& callbacks = _scope.Get<Core::SharedEngineCallbacks>();
    if (hasFocus)
        return callbacks.OnFocusedGained.Raise();
    callbacks.OnFocusedLost.Raise();
    _scope.Get<Core::LastKnownPlaySessionHandler>().UpdateToNow();
    _preferences.Flush();
}

} // namespace Vorsk::Shared
