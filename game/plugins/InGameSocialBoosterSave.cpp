/*
 * Saves a race by spending a booster, then shows it. CanSaveRace has to be asked first, as
 * SaveRaceAsync doesn't repeat its tests. The booster is withdrawn and the lost flag cleared
 * before the first wait; the show then runs in a scope of its own, which a touch can end early.
 * The play popup's banner is borrowed for the show and given back afterwards.
 */
#include "game/plugins/InGameSocialBoosterSave.h"

#include "economy/ICurrencyInventory.h"
#include "engine/base/Errors.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "events/OnlineEventManager.h"
#include "levels/GameLostFlag.h"
#include "levels/start/IPlayPopupBottomAttachment.h"
#include "levels/start/PlayPopupView.h"
#include "people/IUserProfileManager.h"

#include <chrono>
#include <string>

namespace Vorsk::Game
{

using namespace std::chrono_literals;
using Shared::Consumable;
using Shared::Online::EventId;

void InGameSocialBoosterSave::OnCreate()
{
    // The clip decides when the new amount appears, so the number changes in step with the
    // picture.
    _removed = selfAnim->On("BoosterRemoved", [this](bool) { ShowAmount(); });
}

Consumable InGameSocialBoosterSave::FetchSocialBooster(EventId eventId)
{
    if (eventId != EventId::AgilityRace)
        throw Engine::ArgumentOutOfRangeError("eventId", "Only the hurdle race has a booster.");
    return Consumable::SocialBooster1;
}

bool InGameSocialBoosterSave::CanSaveRace(EventId id) const
{
    // The order counts: Status is read for a running event alone, and a score of 0 ends the test
    // before FetchSocialBooster, which throws for other events.
    return _events->IsRunning(id) &&
           Shared::GetUserIdScore(*_events->Status(id), _profiles->LocalUserId()) >= 1 &&
           _inventory->CanWithdraw(FetchSocialBooster(id), 1) && _playPopup->HasBottomAttachment(id);
}

// Nothing that goes wrong with the show may cost the race or the booster alone.
Engine::Task<> InGameSocialBoosterSave::SaveRaceAsync(EventId id)
{
    // Drawn before the withdrawal: with 3 boosters the text says 3, and turns to 2 when the clip
    // reports BoosterRemoved.
    ShowAmount();
    _inventory->Withdraw(FetchSocialBooster(id), 1, "none");
    Shared::EventManagerUtil::ClearGameLostFlag(*_preferences);
    Shared::IPlayPopupBottomAttachment& banner = _playPopup->BorrowBottomAttachment(id);
    {
        // The scope closes before the banner is returned, because ShowAsync works on the borrowed
        // banner.
        Engine::TaskScope show;
        show.Start(ShowAsync(banner));
        co_await Clock().DelayAsync(1200ms); // then the player has seen what helps him, and a touch ends it
        co_await Clock().WaitUntilAsync([&] { return show.IsEmpty() || Stage().Input.WentDown(); });
    }
    // Hidden here too, since a touch may have ended the show before it got that far.
    banner.Hide();
    _playPopup->ReturnBorrowBottomAttachment(banner);
    Owner().SetActive(false);
}

void InGameSocialBoosterSave::ShowAmount()
{
    boosterAmount->Content = std::to_string(_inventory->Amount(Consumable::SocialBooster1));
}

Engine::Task<> InGameSocialBoosterSave::ShowAsync(Shared::IPlayPopupBottomAttachment& banner)
{
    rewardItem->Owner().SetActive(true);
    Owner().SetActive(true);
    socialSwipe->SetActive(true);
    selfAnim->Play("SocialBooster_Activated_IN");
    co_await Clock().DelayAsync(1200ms);

    // The booster flies to the player's pet and cheers it up.
    banner.GetTransform().SetParent(*bottomAttachment, Engine::Keep::Local);
    banner.SetupAsSad();
    banner.Show();
    co_await Clock().DelayAsync(1000ms);
    Engine::Object& icon = rewardItem->Owner();
    Engine::ScaleTo(icon, 0.3f, 0.45f);
    // May be null; the icon then flies to the banner itself.
    const Engine::Rect* pet = banner.GetSelfTransform();
    Engine::MoveWorldTo(icon, (pet ? pet->Owner() : banner.GetTransform()).WorldPosition(), 0.45f)
        .OnComplete(
            [&banner, &icon]
            {
                banner.SetAllAsHappy();
                icon.SetActive(false);
            });
    // The flight takes 0.45 s of this, which leaves the happy pet about a second on screen.
    co_await Clock().DelayAsync(1500ms);
    banner.Hide();

    selfAnim->Play("SocialBooster_Activated_OUT");
    co_await Clock().DelayAsync(200ms);
    socialSwipe->SetActive(false);
    co_await raceSwipeView->Play(*_audio, Shared::RaceSwipeTypes::SwipeBackInRace, "");
    co_await Clock().DelayAsync(100ms);
}

} // namespace Vorsk::Game
