/*
 * Adds the component classes that lie over the board to the registry in a single call. A new one
 * needs its line in AddHud to be registered with them. Some views, such as GameSwipeView and
 * GameBottomBarView, come in through GameScreenView.h. Headers such as AudioService.h and
 * VorskHaptics.h bring the full types of services that GameSwipeView.h, for one, just declares and
 * takes in its Construct.
 */
#include "game/hud/Registration.h"

#include "analytics/TutorialFunnelManager.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Application.h"
#include "engine/stage/ComponentType.h"
#include "game/hud/BoosterUnlockedView.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/IrisCircleManager.h"
#include "game/hud/SwitcherScorePop.h"
#include "game/hud/TopBarMask.h"
#include "game/views/SwitcherGridView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"

namespace Vorsk::Game
{

void AddHud(Engine::ComponentRegistry& components)
{
    components.Add<GameScreenView>();
    components.Add<GameAvatarContainerView>();
    components.Add<TargetContainerView>();
    components.Add<GameTargetView>();
    components.Add<MovesContainerView>();
    components.Add<SwitcherScorePop>();
    components.Add<IrisCircleManager>();
    components.Add<TopBarMask>();
    components.Add<GameSwipeView>();
    components.Add<GameBottomBarView>();
    components.Add<BoosterInGameItemView>();
    components.Add<BoosterActiveView>();
    components.Add<BoosterUnlockedView>();
}

} // namespace Vorsk::Game
