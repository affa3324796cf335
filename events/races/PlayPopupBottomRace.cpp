#include "events/races/PlayPopupBottomRace.h"

#include "events/IOnlineEventManager.h"
#include "events/RaceManagers.h"
#include "events/races/OnlineRaceLeaderboardUtil.h"
#include "people/IUserProfileManager.h"

#include <utility>

namespace Vorsk::Shared
{

void PlayPopupBottomRace::Show()
{
    _spawnedPets.clear();
    _petLook = std::exchange(_setupAsSad, false) ? petSad : petIdle;
    _showing.End();
    _showing.Start(ShowAsync());
}

Engine::Task<> PlayPopupBottomRace::ShowAsync()
{
    const std::int64_t player = _profiles->LocalUserId();
    const auto entries = FindStandings(*_events, eventId, player, items.size()).Shown;
    if (entries.empty())
        co_return;
    const int levels = LevelsToWin(eventId, *_agilityRace, *_enduranceRace);
    for (const auto& row : items)
        row->DisableItem();
    SetActiveGameObject(true);
    co_await Clock().FramesAsync(2); // the rows take their size
    for (std::size_t index = 0; index < entries.size(); ++index)
    {
        const Online::LeaderboardEntry& entry = entries[index];
        AgilityLeaderboardItemView& row = *items[index];
        if (entry.userId == player)
            _self = row.PetHolder().Get<Engine::Rect>();
        const Online::UserProfile racer = co_await FindRacer(entry.userId, *_profiles);
        row.Setup(static_cast<int>(entry.score), levels, racer);
        row.Pet().Play(_petLook, true);
        _spawnedPets.emplace_back(row.Pet());
    }
}

void PlayPopupBottomRace::SetAllAsHappy()
{
    _petLook = petIdle;
    for (const auto& pet : _spawnedPets)
        pet->Play(petIdle, true);
}

} // namespace Vorsk::Shared
