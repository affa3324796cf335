/*
 * Shows the popup with its countdown until the player clicks, then hands out the heart. While the
 * closing animation plays, the heart's flight runs beside it as a task of its own.
 */
#include "events/nurture/GoldenHeartPopupView.h"

#include "core/audio/AudioService.h"
#include "events/ladder/IRewardFlights.h"
#include "ui/screen/WorldInputToggler.h"

#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

Engine::Task<> GoldenHeartPopupView::ShowAsync(Engine::DateTime petsLeave)
{
    PetsLeave->SetExpireDateTime(petsLeave);
    popup->Show();
    // Clicks are awaited after 1.5 seconds, so the popup stays at least that long.
    co_await Clock().DelayAsync(1500ms);
    co_await AwaitClick(*buttonView);
}

Engine::Task<> GoldenHeartPopupView::HandOutAsync()
{
    _audio->PlayEvent(Audio::AudioEvents::GoldenHeartLoopingOverlay);
    // Stops the looping sound when the coroutine is left, also by an exception.
    const DeferredAction quiet([this] { _audio->StopEvent(Audio::AudioEvents::GoldenHeartLoopingOverlay); });
    Start(DeliverGoldenHeart());
    co_await anim->PlayAndWaitAsync();
    Owner().SetActive(false);
}

// Only its flight: the full yard gives the lives.
Engine::Task<> GoldenHeartPopupView::DeliverGoldenHeart()
{
    // Holds the input lock until the flight has ended.
    const DeferredAction lock = _toggler->DisableInput(StateLock::Reward);
    goldenHeartRewardItemView->Owner().SetActive(true);
    co_await _flights->RewardSequence({goldenHeartRewardItemView}, {{Consumable::InfiniteLife, 0}}, false,
                                      false);
}

} // namespace Vorsk::Shared
