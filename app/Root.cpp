#include "app/Root.h"

#include "analytics/Registration.h"
#include "analytics/SessionIdProvider.h"
#include "analytics/outside/CrashReportBehaviour.h"
#include "analytics/outside/CrashReportService.h"
#include "analytics/outside/IAppAnalyticsSdk.h"
#include "analytics/outside/IAttributionSdk.h"
#include "analytics/outside/ICrashReportingSdk.h"
#include "analytics/outside/Registration.h"
#include "app/HomeScene.h"
#include "app/LevelScene.h"
#include "app/Screens.h"
#include "app/SharedEntryPoint.h"
#include "app/StartScene.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "core/LastKnownPlaySessionHandler.h"
#include "economy/OvrinIAPManager.h"
#include "economy/Registration.h"
#include "engine/base/Application.h"
#include "engine/base/Device.h"
#include "engine/base/Files.h"
#include "engine/base/Notifications.h"
#include "engine/base/Store.h"
#include "engine/stage/DataReader.h"
#include "levelstart/Registration.h"
#include "online/Registration.h"
#include "online/StorageReloadHandler.h"
#include "shop/Registration.h"
#include "ui/controls/Controls.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UIFontMaterialLookup.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/SharedPopups.h"
#include "ui/popups/UpdateGamePopup.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/Navigation.h"
#include "ui/views/Views.h"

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
                         const SceneLoader& scenes)
{
    using namespace CrashReporting;
    builder.Instance(std::make_unique<SdkCrashReporter>(sdk));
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
    , _preferences(_worker, _savingClock)
    , _secrets(Engine::UserDataFolder() / "secrets", _worker)
    , _network(_worker, _settings.Network)
    , _random(_settings.Seed)
    , _signIn(platform.SignIn)
    , _stage(_settings.Content, _preferences, _settings.Sound)
    , _scope([this, &platform](Engine::ContainerBuilder& builder) { Install(builder, platform); })
    , _scenes(_scope)
{
    _scenes.Add("Start", Make<StartScene>);
    _scenes.Add("World", Make<HomeScene>);
    _scenes.Add("Game", Make<LevelScene>);
    _connections = {
        _stage.Stage.Ticked.Connect(
            [this]
            {
                _worker.Deliver();
                _savingClock.Step(_stage.Stage.RealClock.Delta());
                _scope.Tick();
            }),
        _stage.Stage.FixedTicked.Connect([this] { _scope.FixedTick(); }),
        _stage.Stage.Screen.FocusChanged.Connect([this](bool hasFocus) { OnFocusChanged(hasFocus); })};
}

Root::~Root() = default;

void Root::Install(Engine::ContainerBuilder& builder, const Platform& platform)
{
    // The device and the platform.
    builder.Instance(platform.Application);
    builder.Instance(platform.Device);
    builder.Instance(platform.Notifications);
    builder.Instance(platform.Store);
    builder.Instance(platform.Attribution);
    builder.Instance(platform.AppAnalytics);
    builder.Instance(_signIn);
    builder.Instance(_clock).As<Engine::IClock>();
    builder.Instance(_stage.Stage.Clock);
    builder.Instance(_worker);
    builder.Instance(_network);
    builder.Instance(_secrets).As<Engine::ISecretStore>();
    builder.Instance(_preferences).As<Engine::IPreferences>();
    builder.Instance(_random).As<Core::RandomSource>();
    builder.Instance(_settings.Online);
    builder.Instance(_settings.Analytics);

    builder.Single<Core::PreferencesKeyValueStore>().As<Core::IKeyValueStore>();
    builder.Single<Core::RealDateTimeProvider>().As<Core::IDateTimeProvider>();
    builder.Single<Core::LastKnownPlaySessionHandler>();
    _stage.Install(builder);
    builder.Instance(_scenes).AsSelf().As<ISceneLoader>();

    // The subsystems.
    InstallAnalytics(builder);
    InstallOutsideServices(builder);
    Online::InstallOnline(builder);
    builder.Single<Online::StorageReloadHandler>();
    InstallEconomy(builder, _settings.Content);
    InstallInterface(builder);
    InstallCrashReports(builder, platform.CrashReporting, _scenes);
    builder.Single<SharedEntryPoint>();
}

template <class Lookup>
void Root::InstallLookup(Engine::ContainerBuilder& builder, const std::string& file)
{
    builder.Instance(
        std::make_unique<Lookup>(Engine::ReadRecordFile<Lookup>(_settings.Content, file, _stage.Assets)));
}

// What lies above all scenes.
void Root::InstallInterface(Engine::ContainerBuilder& builder)
{
    AddControls(_stage.Components);
    AddSharedPopups(_stage.Components);
    AddViews(_stage.Components);
    AddScreens(_stage.Components);
    Engine::Stage& stage = _stage.Stage;
    Engine::Object& cover =
        stage.Build(_stage.Assets.Get<Engine::Template>("loading/LoadingScreen")->Root(), stage.Root());
    Engine::Object& popups =
        stage.Build(_stage.Assets.Get<Engine::Template>("app/Popups")->Root(), stage.Root());
    builder.Instance(cover.Get<LoadingScreen>());
    builder.Instance(popups.Get<CachedUIRoot>());
    builder.Instance(_settings.Legal);
    builder.Single<LocalizationUtil>();
    builder.Single<UpdateGamePopup>().As<Online::IUpdateGamePopup>();
    InstallLookup<UISpriteLookup>(builder, "lookups/UISprites.json");
    InstallLookup<UIFontMaterialLookup>(builder, "lookups/UIFontMaterials.json");
    builder.Single<GoalIconFactory>();
    builder.Single<EmptyNavigationController>().As<INavigation>();
    builder.Instance(std::make_unique<GlobalInputHandler>(stage.Input, stage.Screen));
    InstallShop(builder, _stage.Assets, _settings.Content, popups);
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
    _scope.Get<Core::LastKnownPlaySessionHandler>(); // counts this start
    _scope.Start();
    _tasks.Start(_scenes.LoadSceneAsync("Start"));
}

void Root::OnFocusChanged(bool hasFocus)
{
    auto& sessions = _scope.Get<SessionIdProvider>();
    if (hasFocus)
        return sessions.OnFocusedGained();
    sessions.OnFocusedLost();
    _scope.Get<Core::LastKnownPlaySessionHandler>().UpdateToNow();
    _preferences.Flush();
}

} // namespace Vorsk::Shared
