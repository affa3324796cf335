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
#include "game/hud/GameAvatarContainerView.h"
#include "game/hud/GameBottomBarView.h"
#include "game/hud/GameSwipeView.h"
#include "game/hud/MovesContainerView.h"
#include "game/hud/TargetContainerView.h"
#include "game/hud/TopBarMask.h"
#include "online/PlayerRecords.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/Goals.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Shared
{
class LocalizationUtil;
class PetFactory;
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
    Engine::Ref<GameAvatarContainerView> avatarContainerView;
    Engine::Ref<GameBottomBarView> bottomBarView;
    Engine::Ref<BoosterActiveView> boosterActiveView; // lifted above the dimmer together with its button
    Engine::Ref<GameSwipeView> gameSwipeView;
    Engine::Ref<Engine::Rect> topTransform;
    Engine::Ref<Engine::Rect> bottomTransform;
    Engine::Ref<Engine::Rect> bottomOfTopBar; // its lower edge
    Engine::Ref<TopBarMask> topBarSpriteMask;
    Engine::Ref<Engine::Rect> movesAttachmentPoint;   // for what others show beside the moves
    Engine::Ref<Engine::Rect> avatarAttachmentPoint;  // and in the place of the avatar
    Engine::Ref<Engine::Rect> avatarSafePoint;        // where such an avatar goes when it has lost its place
    Engine::Ref<Engine::Object> swipeAttachmentPoint; // for the banners of others
    Engine::Ref<Engine::Rect> petPlaceHolder;         // for the pet that is the goal
    Engine::Ref<Engine::CanvasGroup> Skip;            // tells that a touch skips what is shown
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
    void ToggleTopBarMask(bool isOn) { topBarSpriteMask->Owner().SetActive(isOn); }

    // A booster waits for its target; a shuffle for the button that calls back.
    void SetupInGameBoosterView(Shared::Consumable currency, std::function<void()> shuffleClicked);
    void DisableInGameBoosterView() { boosterActiveView->Owner().SetActive(false); }

    // --- Who watches from the window. Another one may take the place of the first for a time.

    void SetAvatarAnimation(Shared::AvatarViewAnimation anim, bool loop, bool returnToPrevious)
    {
        PeekAvatarContainer().SetAvatarAnimation(anim, loop, returnToPrevious);
    }
    void SetAvatarAnimationWithChance(Shared::AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                      float chance)
    {
        PeekAvatarContainer().SetAvatarAnimationWithChance(anim, loop, returnToPrevious, chance);
    }
    void SetAvatarAnimationWithChance(std::vector<Shared::AvatarViewAnimation> anims, bool loop,
                                      bool returnToPrevious, std::vector<float> chances)
    {
        PeekAvatarContainer().SetAvatarAnimationWithChance(std::move(anims), loop, returnToPrevious,
                                                           std::move(chances));
    }
    void RegisterAvatarContainer(Engine::Object& container, GameAvatarContainerView& acv);
    // Whoever registered it takes it away again.
    GameAvatarContainerView& PopAvatarContainer();
    GameAvatarContainerView& PeekAvatarContainer() const { return *_avatarContainerViews.back(); }
    void JustAttachAvatarContainer(Engine::Object& container);
    void RegisterMovesContainer(Engine::Object& container);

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
                   const Shared::UISpriteLookup& spriteLookup, const Shared::LocalizationUtil& texts,
                   const Shared::PetFactory& petFactory)
    {
        _application = &application;
        _swapLookup = &swapLookup;
        _spriteLookup = &spriteLookup;
        _texts = &texts;
        _petFactory = &petFactory;
    }

    void OnCreate() override;

private:
    Engine::Object& MakePet(const Shared::Online::UserProfile* owner, Engine::Object& parent) const;
    Engine::Task<> PulseAsync();

    const Engine::IApplication* _application = nullptr;
    const Shared::UISwapLookup* _swapLookup = nullptr;
    const Shared::UISpriteLookup* _spriteLookup = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    const Shared::PetFactory* _petFactory = nullptr;
    std::vector<Engine::Ref<GameAvatarContainerView>> _avatarContainerViews; // the last one is seen
    Engine::Ref<Engine::Object> _petView;
    std::function<void()> _shuffleClicked;
    std::vector<Engine::Connection> _clicks;
    bool _exitClicked = false;
    bool _tapToSkipActive = false;
    std::optional<Engine::Tween> _tapToSkipTween;
    bool _showsTopBar = false;
    bool _showsBottomBar = false;
    Engine::Connection _resized;
};
BOOST_DESCRIBE_STRUCT(GameScreenView, (),
                      (targetContainerView, movesContainerView, avatarContainerView, bottomBarView,
                       boosterActiveView, gameSwipeView, topTransform, bottomTransform, bottomOfTopBar,
                       topBarSpriteMask, movesAttachmentPoint, avatarAttachmentPoint, avatarSafePoint,
                       swipeAttachmentPoint, petPlaceHolder, Skip, swapImages))

} // namespace Vorsk::Game
