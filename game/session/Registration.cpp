#include "game/session/Registration.h"

#include "analytics/GameRoundStatistics.h"
#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/GamePlay.h"
#include "analytics/events/Meta.h"
#include "core/ApplicationStart.h"
#include "core/CurrentApplicationSessionData.h"
#include "core/KeyValueStore.h"
#include "core/MeasureTime.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/CoinRewardCalculator.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "economy/shop/ShopScreenView.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/ProductCatalogue.h"
#include "economy/store/TimedOfferManger.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/base/Device.h"
#include "engine/stage/Stage.h"
#include "events/DuelEventManager.h"
#include "events/IOnlineEventManager.h"
#include "events/LevelContests.h"
#include "events/NurtureYard.h"
#include "events/PetWhereabouts.h"
#include "events/WorldEventManager.h"
#include "game/GoalsAndMoves.h"
#include "game/SwitcherGameController.h"
#include "game/hud/BoosterUnlockedView.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/InGamePlayerAnimation.h"
#include "game/hud/IrisCircleManager.h"
#include "game/session/BoosterButtons.h"
#include "game/session/GamePluginManager.h"
#include "game/session/GameSessionController.h"
#include "game/session/ILevelTesting.h"
#include "game/session/IRaceSave.h"
#include "game/session/LevelLoss.h"
#include "game/session/LevelOpening.h"
#include "game/session/LevelRestart.h"
#include "game/session/LevelResult.h"
#include "game/session/LevelTracking.h"
#include "game/session/LevelWin.h"
#include "game/session/OutOfMovesController.h"
#include "game/session/OutOfMovesView.h"
#include "game/session/SessionState.h"
#include "game/session/TutorialSteps.h"
#include "game/session/WayHome.h"
#include "game/session/WinScreenView.h"
#include "game/themes/GameThemeManager.h"
#include "game/tutorial/GameHandTutorial.h"
#include "game/tutorial/GameScreenDimmer.h"
#include "game/tutorial/GameSelectiveDimTutorial.h"
#include "game/tutorial/GameTextTutorialPop.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/LoadedLevelContainer.h"
#include "game/views/SwitcherGridView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/BuyBoosterPopupView.h"
#include "levels/start/LevelContextConfigurator.h"
#include "levels/start/OutOfLivesPopupController.h"
#include "levels/start/OutOfLivesView.h"
#include "levels/start/PlayPopupController.h"
#include "online/IRPCHandler.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserStatsManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/FrameTimeTracker.h"
#include "ui/views/CoinCounterView.h"

#include <memory>

namespace Vorsk::Game
{

void AddSession(Engine::ComponentRegistry& components)
{
    components.Add<OutOfMovesView>();
    components.Add<WinScreenView>();
}

void InstallSession(Engine::ContainerBuilder& builder, Engine::Assets& assets, Engine::Object& scene)
{
    Engine::Object& screens =
        scene.Stage().Build(assets.Get<Engine::Template>("game/session/Screens")->Root(), scene);
    builder.Instance(screens.GetInTree<OutOfMovesView>());
    builder.Instance(screens.GetInTree<WinScreenView>());
    builder.Instance(screens.GetInTree<BoosterUnlockedView>());
    builder.Instance(screens.GetInTree<IrisCircleManager>());
    builder.Instance(scene.GetInTree<GameThemeManager>());

    builder.Instance(std::make_unique<SessionState>());
    builder.Single<Switcher::GameRoundStatistics>();
    builder.Single<Shared::FrameTimeTracker>();
    builder.Single<InGamePlayerAnimation>();
    builder.Single<WayHome>();
    builder.Single<GamePluginManager>();
    builder.Single<LevelTracking>();
    builder.Single<NoLevelTesting>().As<ILevelTesting>();
    builder.Single<LevelResult::Parties>();
    builder.Single<LevelResult>();
    builder.Single<TutorialSteps>();
    builder.Single<BoosterButtons::Parties>();
    builder.Single<BoosterButtons>();
    builder.Single<OutOfMovesController::Parties>();
    builder.Single<OutOfMovesController>();
    builder.Single<LevelWin::Parties>();
    builder.Single<LevelWin>();
    builder.Single<LevelLoss::Parties>();
    builder.Single<LevelLoss>();
    builder.Single<GameSessionController::Parties>();
    builder.Single<GameSessionController>();
    builder.Single<LevelOpening::Parties>();
    builder.Single<LevelOpening>();
    builder.Single<LevelRestart::Parties>();
    builder.Single<LevelRestart>();
}

} // namespace Vorsk::Game
