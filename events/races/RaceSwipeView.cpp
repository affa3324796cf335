/*
 * Shows one banner about the state of a race: a sound first, then a sweeping clip with one or two
 * lines of text. Play hands PlayAsync to Run, and PlayAsync goes through sound, pause, clip and
 * text in that order. SetText decides which lines belong together, and GetString turns each of
 * them into a localized text by way of textKeys. Construct has to come before all this, because
 * GetString reads through _texts.
 */
#include "events/races/RaceSwipeView.h"

#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "ui/lookups/LocalizationUtil.h"

#include <array>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

// By the numbers of RaceSwipeTypes.
constexpr std::array<const char*, 9> textKeys{
    "RaceEnd_SwipeWon",
    "RaceEnd_SwipePosition",
    "RaceEnd_SwipeTimeOutHeadline",
    "RaceEnd_SwipeTimeOutSub",
    "RaceEnd_SwipeLevelFailedHeadline",
    "RaceEnd_SwipeLevelFailedSub",
    "RaceStart_SwipeRestart",
    "RaceStart_SocialBooster",
    "RaceEnd_SwipeLevelFailedHeadline",
};

} // namespace

Engine::Task<> RaceSwipeView::Play(Audio::IAudioService& audioService, RaceSwipeTypes types,
                                   std::string placement)
{
    return Run(PlayAsync(audioService, types, std::move(placement)));
}

Engine::Task<> RaceSwipeView::PlayAsync(Audio::IAudioService& audioService, RaceSwipeTypes types,
                                        std::string placement)
{
    audioService.PlayEvent(Audio::AudioEvents::BannerShow);
    // The sound leads, and the object appears a quarter of a second later.
    co_await Clock().DelayAsync(250ms);
    Owner().SetActive(true);
    animation->Stop(); // one that sweeps already begins anew
    animation->Play();
    // No wait lies between switching the object on and this, so the words of the last swipe don't
    // linger.
    SetText(types, placement);
    co_await Clock().DelayAsync(1483ms);
}

void RaceSwipeView::SetText(RaceSwipeTypes types, const std::string& position)
{
    const auto say = [&](RaceSwipeTypes headline, std::string sub)
    {
        mainText->Content = GetString(headline, position);
        subText->Content = std::move(sub);
    };
    switch (types)
    {
    // Either half of a pair brings both lines: SwipeTimeOutSub (3) still gives key 2 as headline
    // and key 3 below it.
    case RaceSwipeTypes::SwipeTimeOutHeadline:
    case RaceSwipeTypes::SwipeTimeOutSub:
        return say(RaceSwipeTypes::SwipeTimeOutHeadline,
                   GetString(RaceSwipeTypes::SwipeTimeOutSub, position));
    case RaceSwipeTypes::SwipeLevelFailedHeadline:
    case RaceSwipeTypes::SwipeLevelFailedSub:
        return say(RaceSwipeTypes::SwipeLevelFailedHeadline,
                   GetString(RaceSwipeTypes::SwipeLevelFailedSub, position));
    default:
        // Each other kind is its own headline: SwipeRestart (6) takes textKeys[6].
        return say(types, "");
    }
}

std::string RaceSwipeView::GetString(RaceSwipeTypes types, const std::string& position) const
{
    // The enum's number is the index; at() throws for a number beyond the table.
    return _texts->GetMetaString(textKeys.at(static_cast<std::size_t>(types)), {position});
}

} // namespace Vorsk::Shared
