/*
 * Fills the strip of the leaderboard from the known standings, then asks the server and fills it a
 * second time. The strip is activated after its rows are set up, and without standings it stays as
 * it was.
 */
#include "events/races/PlayPopupBottomRaceLeaderboard.h"

#include "events/IOnlineEventManager.h"
#include "events/races/OnlineRaceLeaderboardUtil.h"
#include "people/IUserProfileManager.h"

namespace Vorsk::Shared
{

void PlayPopupBottomRaceLeaderboard::Show()
{
    _showing.End();
    _showing.Start(ShowAsync());
}

Engine::Task<> PlayPopupBottomRaceLeaderboard::ShowAsync()
{
    co_await FillAsync();
    co_await _events->Refresh(eventId);
    co_await FillAsync();
}

Engine::Task<> PlayPopupBottomRaceLeaderboard::FillAsync()
{
    const std::int64_t player = _profiles->LocalUserId();
    const auto [entries, playerPlace] = FindStandings(*_events, eventId, player, items.size());
    if (entries.empty())
        co_return;
    const RacerProfiles profiles = co_await SetupLeaderboard(entries, *_profiles);
    for (std::size_t index = 0; index < items.size(); ++index)
    {
        const bool isShown = index < entries.size();
        items[index]->Owner().SetActive(isShown);
        if (!isShown)
            continue;
        const auto& entry = entries[index];
        // The player's row may stand for a place further down. With four items and the player at
        // 17, counted from 0, the last row gets 17 and not its index 3.
        const int place = entry.userId == player ? playerPlace : static_cast<int>(index);
        items[index]->Setup(place, profiles.at(entry.userId), entry.score);
    }
    SetActiveGameObject(true);
}

} // namespace Vorsk::Shared
