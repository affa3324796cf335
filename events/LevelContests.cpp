/*
 * Turns the outcome of a level into calls to the races, the show and the duels. FinishRaces and
 * Win go through the races whose feature is unlocked and start the requests in _tasks without
 * waiting for them; Win then settles the pet and the points of the show in place. Close clears up
 * after the last level, and goes by the flag of a lost game.
 */
#include "events/LevelContests.h"

#include "economy/GameToWorldContext.h"
#include "events/DuelEventManager.h"
#include "events/EventIdExtensions.h"
#include "events/OnlineEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/GameLostFlag.h"
#include "people/IUserProfileManager.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::EventId;

LevelContests::LevelContests(OnlineEventManager& events, EndOfContentManager& show, DuelEventManager& duels,
                             const IUserProfileManager& profiles, const IFeatureUnlockManager& features,
                             Core::IKeyValueStore& preferences)
    : _events(events)
    , _show(show)
    , _duels(duels)
    , _profiles(profiles)
    , _features(features)
    , _preferences(preferences)
{
}

void LevelContests::FinishRaces()
{
    for (const EventId race : Races)
        if (_features.HasUnlocked(ToFeatureId(race), false))
            _tasks.Start(_events.Finish(race, 1));
}

ShowGain LevelContests::Win(const GameToWorldContext& level)
{
    for (const EventId race : Races)
        if (_features.HasUnlocked(ToFeatureId(race), false))
            _tasks.Start(_events.Progress(race, 1));
    if (!level.EndOfContent)
        return {};
    ShowGain gain;
    if (level.SaveLureTarget)
    {
        gain.Capture = _show.TryEndOfContentPet(*level.SaveLureTarget);
        gain.WentHome = _show.MakeRoom();
    }
    if (_events.Status(EventId::EndOfContent))
    {
        // Counted after the capture and MakeRoom, so the points follow the yard as these two leave
        // it.
        gain.Points = CountPoints(level);
        _show.Progress(gain.Points);
    }
    return gain;
}

// One for the level, and in a pet level one for each pet in the yard but the one that it was about.
std::int32_t LevelContests::CountPoints(const GameToWorldContext& level) const
{
    if (!level.SaveLureTarget)
        return 1;
    const std::int64_t target = level.SaveLureTarget->id;
    const std::vector<std::int64_t>& caught = _show.CaughtPets();
    // With target 7, caught pets 7, 8 and 9, and the player's own pet at home, the level gives 1 +
    // 1 + 2 = 4 points.
    const bool hasOwnPet = !_show.IsPlayerPetLured() && target != _profiles.LocalUserId();
    return 1 + (hasOwnPet ? 1 : 0) +
           static_cast<std::int32_t>(
               std::ranges::count_if(caught, [target](std::int64_t pet) { return pet != target; }));
}

void LevelContests::Close()
{
    _duels.ResetDuelData();
    if (!EventManagerUtil::GetGameLostFlag(_preferences))
        return;
    // Cleared before the loss is started, so a second Close doesn't report the same loss again.
    EventManagerUtil::ClearGameLostFlag(_preferences);
    _tasks.Start(_events.Loose(EventId::AgilityRace));
}

} // namespace Vorsk::Shared
