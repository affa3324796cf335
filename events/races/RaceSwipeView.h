/*
 * Declares the banner of a race and the kinds of message it can carry. Whoever shows it calls
 * Construct once with the texts and then awaits Play, which returns when the banner has had its
 * time.
 */
#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{

class LocalizationUtil;

// The numbers index textKeys in RaceSwipeView.cpp, so a new kind needs its key at the same place
// there.
enum class RaceSwipeTypes : std::int32_t
{
    SwipeWon = 0,
    SwipePosition = 1,
    SwipeTimeOutHeadline = 2,
    SwipeTimeOutSub = 3,
    SwipeLevelFailedHeadline = 4,
    SwipeLevelFailedSub = 5,
    SwipeRestart = 6,
    SwipeBackInRace = 7,
    // Has the same headline key as SwipeLevelFailedHeadline, but SetText gives it no second line.
    SwipeOutOfRace = 8
};

// Says over a leaderboard or a level how a race goes on: events/RaceSwipe.
class RaceSwipeView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> mainText;
    Engine::Ref<Engine::Text> subText;
    Engine::Ref<Engine::ClipPlayer> animation;

    // Stays on when it ends. Only SwipePosition tells a place.
    Engine::Task<> Play(Audio::IAudioService& audioService, RaceSwipeTypes types, std::string placement = "");
    void SetText(RaceSwipeTypes types, const std::string& position);
    std::string GetString(RaceSwipeTypes types, const std::string& position) const;

    void Construct(const LocalizationUtil& texts) { _texts = &texts; }

private:
    Engine::Task<> PlayAsync(Audio::IAudioService& audioService, RaceSwipeTypes types, std::string placement);

    // Not owned: the texts given to Construct must outlive the view.
    const LocalizationUtil* _texts = nullptr;
};
BOOST_DESCRIBE_STRUCT(RaceSwipeView, (), (mainText, subText, animation))

} // namespace Vorsk::Shared
