#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "game/hud/BoosterActiveView.h"
#include "game/hud/GameBottomBarView.h"
#include "game/hud/GameSwipeView.h"
#include "game/hud/MovesContainerView.h"
#include "game/hud/TargetContainerView.h"
#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/Goals.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Shared
{
class LocalizationUtil;
struct UISpriteLookup;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// What lies over the board of a level: goals and moves above it, boosters below it, and the banners. It shows
// what it is told; the rules are the session's.
class GameScreenView : public Engine::Component
{
public:
    Engine::Ref<TargetContainerView> targetContainerView;
    Engine::Ref<MovesContainerView> movesContainerView;
    Engine::Ref<GameBottomBarView> bottomBarView;
    Engine::Ref<BoosterActiveView> boosterActiveView; // lifted above the dimmer together with its button
    Engine::Ref<GameSwipeView> gameSwipeView;
    Engine::Ref<Engine::Rect> topTransform;
    Engine::Ref<Engine::Rect> bottomTransform;
    Engine::Ref<Engine::Rect> bottomOfTopBar;                // its lower edge
    Engine::Ref<Engine::CanvasGroup> Skip;                   // tells that a touch skips what is shown
    std::vector<Engine::Ref<Shared::VorskImage>> swapImages; // that tell how hard the level is

    // --- Before a level. Without a profile the pointers are null.

    void StartSetup(const Shared::Online::UserProfile* topAvatar,
                    const Shared::Online::UserProfile* targetProfile,
                    const Shared::Online::UserProfile* self);
    void SetupDifficultySettings(Switcher::LevelDifficulty difficulty, bool isPet, bool endOfContent);
    void SetupSwitcherGoalUI(const std::vector<Switcher::Goal>& goals)
    {
        targetContainerView->SetupGoals(goals);
    }
    void SetupZandorGoal(const Shared::Online::UserProfile* saveLureTarget, Switcher::ZandorModeType type);
    void SetGameSwipePetView(const Shared::Online::UserProfile* saveLureTarget);

    // --- While it is played

    void UpdateGoal(Switcher::GridItemType type, Switcher::GridColor color, int amount)
    {
        targetContainerView->UpdateGoal(type, color, amount);
    }
    void FinnishGoal(Switcher::GridItemType type, Switcher::GridColor color)
    {
        targetContainerView->FinnishGoal(type, color);
    }
    void SetMovesNumber(int moves) { movesContainerView->SetMovesNumber(moves); }

    // The bars wait outside the screen until they are shown. Notches and system bars stay free.
    void ShowTopBar();
    void HideTopBar();
    void ShowBottomBar();
    void HideBottomBar();

    // A booster waits for its target; a shuffle for the button that calls back.
    void SetupInGameBoosterView(Shared::Consumable currency, std::function<void()> shuffleClicked);
    void DisableInGameBoosterView() { boosterActiveView->Owner().SetActive(false); }

    // --- Banners, which end when they have passed

    Engine::Task<> ShowOutOfMovesSwipe();
    Engine::Task<> ShowNoMorePossibleMovesSwipe();
    Engine::Task<> ShowPetSwipe(Switcher::ZandorModeType type, std::string petName);

    // --- After a win

    void SetupRewardContainer() { targetContainerView->SetupReward(); } // in the place of the goals
    void SetRewardCoinNumber(int coins) { targetContainerView->UpdateRewardLabel(coins); }
    void StartTapToSkip();
    // For good: it isn't shown again in this scene.
    void ExitTapToSkip();

    // --- Where things fly to and from, in the world of the interface

    Engine::Vec3f GetTargetPos() const { return targetContainerView->TargetCon().Owner().WorldPosition(); }
    Engine::Vec3f GetTargetPos(Switcher::GridItemType type) const
    {
        return targetContainerView->GetTargetByType(type);
    }
    Engine::Vec3f GetMovesPos() const { return movesContainerView->MovesCon().Owner().WorldPosition(); }

    void Construct(const Engine::IApplication& application, const Shared::UISwapLookup& swapLookup,
                   const Shared::UISpriteLookup& spriteLookup, const Shared::LocalizationUtil& texts)
    {
        _application = &application;
        _swapLookup = &swapLookup;
        _spriteLookup = &spriteLookup;
        _texts = &texts;
    }

private:
    Engine::Task<> PulseAsync();

    const Engine::IApplication* _application = nullptr;
    const Shared::UISwapLookup* _swapLookup = nullptr;
    const Shared::UISpriteLookup* _spriteLookup = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    std::function<void()> _shuffleClicked;
    std::vector<Engine::Connection> _clicks;
    bool _exitClicked = false;
    bool _tapToSkipActive = false;
    std::optional<Engine::Tween> _tapToSkipTween;
};
BOOST_DESCRIBE_STRUCT(GameScreenView, (),
                      (targetContainerView, movesContainerView, bottomBarView, boosterActiveView,
                       gameSwipeView, topTransform, bottomTransform, bottomOfTopBar, Skip, swapImages))

} // namespace Vorsk::Game
