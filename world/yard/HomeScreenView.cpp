/*
 * Runs the play button and what appears around it: the offers icon, the multiplier, the difficulty
 * style and the toaster about another player. ShowAsync connects the click once and passes it on
 * as PlayButtonClicked after a sound. The multiplier methods record the value in _shownMultiplier
 * and pass on the booster's end time where the button needs it.
 */
#include "world/yard/HomeScreenView.h"

#include "core/DateTimeProvider.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "economy/store/EndlessOffersManager.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/EventSystem.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayButtonView.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/views/EventIconView.h"
#include "ui/views/SaveToasterView.h"
#include "world/effects/WorldEffectSequencer.h"

#include <chrono>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;

Engine::Task<> HomeScreenView::ShowAsync(bool animate)
{
    // The exchange returns false on the first showing alone. Connecting again on later ones would
    // be needless, as the listener stays in _clicked.
    if (!std::exchange(_isStarted, true))
        _clicked = _with.PlayButton.AddListener(
            [this]
            {
                _with.Audio.PlayEvent(Audio::AudioEvents::GenericClick);
                PlayButtonClicked.Raise();
            });
    // The icon runs in _tasks on its own, so the wait below covers just the play button. It also
    // animates when animate is false.
    if (_with.EndlessOffers.CanShowIcon())
        _tasks.Start(_with.EndlessOffersIcon.Show(true));
    co_await _with.PlayButton.Show(animate);
}

Engine::Task<> HomeScreenView::HideAsync(bool animate)
{
    if (_with.EndlessOffersIcon.Owner().IsActive())
        _tasks.Start(_with.EndlessOffersIcon.Hide(true));
    co_await _with.PlayButton.Hide(animate);
}

// Asks what a touch at the button's position would hit. The button counts as free if that is the
// button itself or something below it in the tree, such as a label; a window lying over it makes
// the answer false, and so does a missing event system or a touch that hits nothing.
bool HomeScreenView::IsFree() const
{
    const auto* touches = _with.Stage.Root().FindInTree<Engine::EventSystem>();
    const Engine::Object& play = _with.PlayButton.Owner();
    const Engine::Vec3f place = play.WorldPosition();
    const Engine::Object* hit =
        touches ? touches->HitAt(Engine::Canvas::ToScreen(_with.Stage.Screen, {place.x, place.y})) : nullptr;
    return hit && (hit == &play || hit->IsBelow(play));
}

void HomeScreenView::SetupMultiplier(std::int32_t multiplier)
{
    _shownMultiplier = multiplier;
    _with.PlayButton.SetupMultiplier(multiplier, GoldRushBoosterEndTime());
}

void HomeScreenView::IncreaseMultiplier(std::int32_t multiplier)
{
    _shownMultiplier = multiplier;
    _with.PlayButton.IncreaseMultiplier(multiplier, GoldRushBoosterEndTime());
}

Engine::Task<> HomeScreenView::DecreaseAsync(std::int32_t multiplier)
{
    _with.Effects.SpawnParticleOnElement(
        Shared::CanvasParticleType::NegativeBurst, _with.PlayButton.MultiParent().Owner().WorldPosition(),
        Shared::CanvasParticleRenderOrder::Front, Shared::CanvasParticleRenderOrder::Front);
    // Above 1 the multiplier remains, so the new value simply replaces the old one. A drop to 1
    // goes on below, where the wait takes 50 + 1200 ms in all and the caller resumes after the
    // button has had time to lose it.
    if (multiplier > 1)
    {
        SetupMultiplier(multiplier);
        co_return;
    }
    // Recorded before the first wait, so the new value already holds while the animation is under
    // way.
    _shownMultiplier = multiplier;
    co_await _with.Stage.Clock.DelayAsync(50ms);
    _with.PlayButton.DecreaseMultiplier();
    co_await _with.Stage.Clock.DelayAsync(1200ms);
}

std::optional<Engine::DateTime> HomeScreenView::GoldRushBoosterEndTime() const
{
    // Without a booster there is no end time. Otherwise the time left is added to now: at 12:00
    // with 20 minutes left it gives 12:20.
    if (_with.Inventory.Amount(Shared::Consumable::SocialBooster2) < 1)
        return {};
    return _with.Dates.UtcNow() + _with.Inventory.TimeLeft(Shared::Consumable::SocialBooster2);
}

void HomeScreenView::SetPlayButtonVisibleState(bool visible)
{
    _with.PlayButton.Owner().SetActive(visible);
}

void HomeScreenView::SetPlayButtonLoadingState()
{
    _with.PlayButton.ActiveLoadingSpinner();
}

void HomeScreenView::SetPlayButtonLabelState()
{
    _with.PlayButton.ActiveLabelContainer();
}

void HomeScreenView::SetPlayButtonText(const std::string& text)
{
    _with.PlayButton.SetButtonLabel(text);
}

void HomeScreenView::SetupDifficulty(Switcher::LevelDifficulty difficulty,
                                     const Switcher::LevelConfigData& config, bool endOfContentStyle)
{
    constexpr int wholeShow = -1; // until the player has joined a round of it
    // The show's style takes the current level of the round if there is a next level, and
    // wholeShow if not.
    if (endOfContentStyle)
        _with.PlayButton.SetEndOfContentStyle(
            config, difficulty, true,
            _with.Progression.HasNextLevel() ? _with.Progression.EndOfContentCurrentLevel() : wholeShow);
    else
        _with.PlayButton.SetupDifficulty(difficulty, config);
}

void HomeScreenView::ToggleAvatarToaster(const Shared::Online::UserProfile& target,
                                         const Shared::Online::UserProfile& self, bool show)
{
    // Comes before the comparison of ids, so hiding works whoever the target is.
    if (!show)
        return _with.SaveToaster.Hide();
    // The player gets no toaster about themselves, and no avatar is fetched for it.
    if (target.id == self.id)
        return;
    Shared::AvatarView& avatar = _with.Avatars.GetAvatarViewUI(target.avatar, _with.SaveToaster.Owner());
    _with.SaveToaster.SetAvatarView(avatar);
    _with.SaveToaster.SetTeamIcon(target.pet ? target.pet->type : Shared::Online::PetType::NotChosen);
    // Started on the avatar and not awaited, so the toaster appears while the animation plays.
    avatar.Start(avatar.PlayAnimationAsync(Shared::AvatarViewAnimation::Sad1, true, false));
    _with.SaveToaster.SetPlayerName(Shared::NameOf(target));
    _with.SaveToaster.Show();
}

} // namespace Vorsk::World
