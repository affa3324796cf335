/*
 * Manages what surrounds the board during a level: sliding bars, a stack of avatar windows, the
 * goal's pet, swipe messages and the prompt to skip. StartSetup comes first, because it puts the
 * lowest window on the stack that registering and popping rely on. Each bar has a flag that says
 * whether it is shown, which lets a resize place it anew. The swipe methods hand the task of
 * gameSwipeView to the caller, who can wait for the message to end.
 */
#include "game/hud/GameScreenView.h"

#include "engine/base/Application.h"
#include "engine/stage/Stage.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/screen/CustomSafeArea.h"

#include <utility>

namespace Vorsk::Game
{

using Shared::Consumable;
using Shared::CustomSafeArea;
using Shared::Online::PetType;
using Shared::Online::PlayerPet;

namespace
{

constexpr float slideSeconds = 0.35f;
constexpr float hiddenBottom = -300;
constexpr float skipAppears = 1.85f;
constexpr float skipPulse = 1;
constexpr float skipPale = 0.3f;

void SlideIn(const Engine::Rect& bar, float y)
{
    Engine::MoveTo(bar.Owner(), {0, y, 0}, slideSeconds).Ease(Engine::Ease::Linear);
}

} // namespace

void GameScreenView::OnCreate()
{
    _resized = Stage().Screen.Resized.Connect(
        [this]
        {
            // The place of a bar depends on the screen, so a visible one slides to its new
            // position. A hidden bar is left alone, or the resize would bring it back.
            if (_showsTopBar)
                ShowTopBar();
            if (_showsBottomBar)
                ShowBottomBar();
        });
}

void GameScreenView::StartSetup(const Shared::Online::UserProfile* topAvatar,
                                const Shared::Online::UserProfile* targetProfile,
                                const Shared::Online::UserProfile* self)
{
    _avatarContainerViews.push_back(avatarContainerView);
    // A target profile stands for the save lure, so a top avatar other than the player appears
    // even before avatars are unlocked.
    avatarContainerView->SetupAvatarContainer(topAvatar, targetProfile != nullptr, self);
    bottomBarView->Setup();
    _clicks.push_back(boosterActiveView->shuffle->AddListener(
        [this]
        {
            // The callback is looked up at the click, so SetupInGameBoosterView can set or replace
            // it after this listener is connected.
            if (_shuffleClicked)
                _shuffleClicked();
        }));
}

void GameScreenView::SetupDifficultySettings(Switcher::LevelDifficulty difficulty, bool isPet,
                                             bool endOfContent)
{
    // The end of content changes the look only at normal difficulty; other difficulties keep their
    // own.
    const bool endOfContentOverride = endOfContent && difficulty == Switcher::LevelDifficulty::Normal;
    for (const auto& image : swapImages)
        _swapLookup->SetupImage(*image, difficulty, isPet || endOfContentOverride);
    gameSwipeView->SetupDifficulty(*_swapLookup, difficulty, isPet, endOfContentOverride);
}

// Any dog, where nobody's pet is meant.
Engine::Object& GameScreenView::MakePet(const Shared::Online::UserProfile* owner,
                                        Engine::Object& parent) const
{
    // A missing owner, an owner without a pet and a pet not yet chosen all lead to the dog.
    const bool isKnown = owner && owner->pet && owner->pet->type != PetType::NotChosen;
    Engine::Object& pet =
        *_petFactory->GetUIPet(isKnown ? *owner->pet : PlayerPet{.name = "1", .type = PetType::Dog}, parent);
    pet.GetInTree<Shared::PetAnimator>().SetPose(Shared::PetAnimationTrigger::Idle);
    return pet;
}

void GameScreenView::SetupZandorGoal(const Shared::Online::UserProfile* saveLureTarget,
                                     Switcher::ZandorModeType type)
{
    // Removes the pet of an earlier setup, so that the placeholder holds one at a time.
    if (_petView)
        _petView->Destroy();
    _petView = MakePet(saveLureTarget, petPlaceHolder->Owner());
    _petView->Get<Engine::Rect>().Stretch();
    targetContainerView->SetupPet(type);
}

void GameScreenView::SetGameSwipePetView(const Shared::Online::UserProfile* saveLureTarget)
{
    // This pet is handed to the swipe view and not kept in _petView, so SetupZandorGoal does not
    // destroy it.
    gameSwipeView->SetPetView(MakePet(saveLureTarget, gameSwipeView->petPlaceHolder->Owner()));
}

void GameScreenView::RegisterAvatarContainer(Engine::Object& container, GameAvatarContainerView& acv)
{
    JustAttachAvatarContainer(container);
    // Hides the window that was on top until now. This must come before the new one is added, or
    // the new one would be hidden instead.
    PeekAvatarContainer().Owner().SetActive(false);
    _avatarContainerViews.emplace_back(acv);
}

GameAvatarContainerView& GameScreenView::PopAvatarContainer()
{
    GameAvatarContainerView& removed = PeekAvatarContainer();
    _avatarContainerViews.pop_back();
    // The window below comes back into view, so the stack needs two entries before the call, and
    // the lowest must stay. The removed window is neither hidden nor detached here; that is left
    // to the caller.
    PeekAvatarContainer().Owner().SetActive(true);
    return removed;
}

void GameScreenView::JustAttachAvatarContainer(Engine::Object& container)
{
    container.SetParent(avatarAttachmentPoint->Owner(), Engine::Keep::Local);
}

void GameScreenView::RegisterMovesContainer(Engine::Object& container)
{
    container.SetParent(movesAttachmentPoint->Owner(), Engine::Keep::Local);
}

void GameScreenView::ShowTopBar()
{
    _showsTopBar = true;
    SlideIn(*topTransform, CustomSafeArea::MoveOfUpperBar(Stage().Screen, _application->DeviceModel()));
}

void GameScreenView::HideTopBar()
{
    _showsTopBar = false;
    // The top bar leaves by its own height, so one that is 200 high moves to 200. The bottom bar
    // uses a fixed distance instead.
    Engine::MoveYTo(topTransform->Owner(), topTransform->Height(), slideSeconds);
}

void GameScreenView::ShowBottomBar()
{
    _showsBottomBar = true;
    SlideIn(*bottomTransform, CustomSafeArea::MoveOfLowerBar(Stage().Screen, _application->DeviceModel()));
}

void GameScreenView::HideBottomBar()
{
    _showsBottomBar = false;
    Engine::MoveYTo(bottomTransform->Owner(), hiddenBottom, slideSeconds);
}

void GameScreenView::SetupInGameBoosterView(Consumable currency, std::function<void()> shuffleClicked)
{
    boosterActiveView->Owner().SetActive(true);
    boosterActiveView->image->Picture = _spriteLookup->RequestSprite(currency);
    boosterActiveView->SetTitle(currency);
    boosterActiveView->SetDescription(currency);
    const bool isShuffle = currency == Consumable::InGameBooster4;
    boosterActiveView->shuffle->Owner().SetActive(isShuffle);
    // For other boosters the given callback is ignored, and an earlier one stays stored behind the
    // hidden button.
    if (isShuffle)
        _shuffleClicked = std::move(shuffleClicked);
}

Engine::Task<> GameScreenView::ShowOutOfMovesSwipe()
{
    return gameSwipeView->PlayAsync(_texts->GetCoreString("GameSwipe_OutOfMoves"));
}

Engine::Task<> GameScreenView::ShowNoMorePossibleMovesSwipe()
{
    return gameSwipeView->PlayAsync(_texts->GetCoreString("GameSwipe_NoPossibleMoves"));
}

Engine::Task<> GameScreenView::ShowPetSwipe(Switcher::ZandorModeType type, std::string petName)
{
    const bool isSave = type == Switcher::ZandorModeType::Save;
    // Any type but Save gets the other text. The pet's name is passed on as its argument.
    return gameSwipeView->PlayAsync(
        _texts->GetCoreString(isSave ? "GameSwipe_SaveLevel" : "GameSwipe_GroltLevel", {std::move(petName)}));
}

void GameScreenView::StartTapToSkip()
{
    // If the player has already left, the prompt no longer appears.
    if (_exitClicked)
        return;
    Skip->Owner().SetActive(true);
    Skip->Alpha = 0;
    // Must be set before the pulse starts, since its loop runs only while this is true.
    _tapToSkipActive = true;
    Start(PulseAsync());
}

Engine::Task<> GameScreenView::PulseAsync()
{
    // Each fade begins at the current alpha, which avoids a jump, and replaces the stored tween,
    // so that ExitTapToSkip can kill the one that is running.
    const auto fade = [this](float alpha, float seconds) -> Engine::Tween&
    { return _tapToSkipTween.emplace(Engine::TweenValue(*Skip, Skip->Alpha, alpha, seconds)); };
    co_await fade(1, skipAppears);
    // After the first 1.85 seconds up to full alpha, it swings to 0.3, 1, 0.3 and so on, a second
    // each. Comparing with 1 is exact, as alpha only takes these two values.
    for (float alpha = skipPale; _tapToSkipActive; alpha = alpha == 1 ? skipPale : 1)
        co_await fade(alpha, skipPulse);
}

void GameScreenView::ExitTapToSkip()
{
    _exitClicked = true;
    // Reads and clears the flag in one step. A second call, or one before the prompt was started,
    // returns here and does not touch the tween. A pulse that resumes after the kill finds the
    // flag false and ends.
    if (!std::exchange(_tapToSkipActive, false))
        return;
    _tapToSkipTween->Kill();
    Skip->Owner().SetActive(false);
}

} // namespace Vorsk::Game
