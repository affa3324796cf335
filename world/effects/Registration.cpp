/*
 * Registers the effects of home with the container: the effect player and the reward panel are
 * looked up in the scene, and the rest is made by the container. Rewards are then handed out
 * through IRewardShow and flown through IRewardFlights, without their users knowing the classes
 * behind them.
 */
#include "world/effects/Registration.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "engine/base/Container.h"
#include "engine/stage/Stage.h"
#include "events/ladder/RewardPanelView.h"
#include "levels/start/PlayButtonView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/effects/WorldRewardShow.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/WorldUIController.h"

namespace Vorsk::World
{

void InstallHomeEffects(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    builder.Instance(scene.GetInTree<Shared::CanvasEffectPlayer>());
    builder.Instance(scene.GetInTree<Shared::RewardPanelView>());
    builder.Single<Shared::RewardIconFactory>();
    builder.Single<WorldEffectSequencer::Parties>();
    // One object under two types, so both kinds of users share the same running effects.
    builder.Single<WorldEffectSequencer>().AsSelf().As<Shared::IRewardFlights>();
    builder.Single<WorldRewardShow>().As<Shared::IRewardShow>();
}

} // namespace Vorsk::World
