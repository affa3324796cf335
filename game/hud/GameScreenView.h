#pragma once

#include "economy/Consumables.h"
#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "game/hud/GameBottomBarView.h"
#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/Goals.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>
#include <vector>

namespace Vorsk::Game
{

// What lies over the board of a level: goals and moves above it, boosters below it, and the banners. It shows
// what it is told; the rules are the session's.
class GameScreenView : public Engine::Component
{
public:
    Engine::Ref<GameBottomBarView> bottomBarView;
    Engine::Ref<Engine::Object> boosterActiveView; // lifted above the dimmer together with its button

    // --- Before a level. Without a profile the pointers are null.

    void StartSetup(const Shared::Online::UserProfile* /*topAvatar*/,
                    const Shared::Online::UserProfile* /*targetProfile*/,
                    const Shared::Online::UserProfile* /*self*/)
    {
    }
    void SetupDifficultySettings(Switcher::LevelDifficulty, bool /*isPet*/, bool /*endOfContent*/) {}
    void SetupSwitcherGoalUI(const std::vector<Switcher::Goal>&) {}
    void SetupZandorGoal(const Shared::Online::UserProfile* /*saveLureTarget*/, Switcher::ZandorModeType) {}
    void SetGameSwipePetView(const Shared::Online::UserProfile* /*saveLureTarget*/) {}

    // --- While it is played

    void UpdateGoal(Switcher::GridItemType, Switcher::GridColor, int /*amount*/) {}
    void FinnishGoal(Switcher::GridItemType, Switcher::GridColor) {}
    void SetMovesNumber(int) {}

    void ShowTopBar() {}
    void HideTopBar() {}
    void ShowBottomBar() {}
    void HideBottomBar() {}

    // A booster waits for its target; a shuffle for the button that calls back.
    void SetupInGameBoosterView(Shared::Consumable, std::function<void()> /*shuffleClicked*/) {}
    void DisableInGameBoosterView() {}

    // --- Banners, which end when they have passed

    Engine::Task<> ShowOutOfMovesSwipe() { co_return; }
    Engine::Task<> ShowNoMorePossibleMovesSwipe() { co_return; }
    Engine::Task<> ShowPetSwipe(Switcher::ZandorModeType, std::string /*petName*/) { co_return; }

    // --- After a win

    void SetupRewardContainer() {} // in the place of the goals
    void SetRewardCoinNumber(int) {}
    void StartTapToSkip() {}
    void ExitTapToSkip() {}

    // --- Where things fly to and from, in the world of the board

    Engine::Vec3f GetTargetPos() const { return {}; }
    Engine::Vec3f GetTargetPos(Switcher::GridItemType) const { return {}; }
    Engine::Vec3f GetMovesPos() const { return {}; }
};
BOOST_DESCRIBE_STRUCT(GameScreenView, (), (bottomBarView, boosterActiveView))

} // namespace Vorsk::Game
