/*
 * Fills the strip of racers below the play popup, first from the standings already known and once
 * more after a refresh, if they have changed. `Show` ends the former showing before it starts
 * `ShowAsync`, so two of them don't fill the same rows.
 */
#include "events/races/PlayPopupBottomRace.h"

#include "engine/base/Record.h"
#include "events/IOnlineEventManager.h"
#include "events/RaceManagers.h"
#include "events/races/OnlineRaceLeaderboardUtil.h"
#include "people/IUserProfileManager.h"

#include <utility>

namespace Vorsk::Shared
{

void PlayPopupBottomRace::Show()
{
    // The sad look counts for one showing: the exchange clears the flag, so the next `Show` takes
    // `petIdle` unless `SetupAsSad` is called before it.
    _petLook = std::exchange(_setupAsSad, false) ? petSad : petIdle;
    _showing.End();
    _showing.Start(ShowAsync());
}

std::vector<Online::LeaderboardEntry> PlayPopupBottomRace::FindRacers() const
{
    return FindStandings(*_events, eventId, _profiles->LocalUserId(), items.size()).Shown;
}

Engine::Task<> PlayPopupBottomRace::ShowAsync()
{
    const auto known = FindRacers();
    if (known.empty())
        co_return;
    for (const auto& row : items)
        row->DisableItem();
    SetActiveGameObject(true);
    co_await Clock().FramesAsync(2); // the rows take their size
    co_await FillAsync(known);
    co_await _events->Refresh(eventId);
    if (const auto latest = FindRacers(); !Engine::RecordsEqual(latest, known))
        co_await FillAsync(latest);
}

Engine::Task<> PlayPopupBottomRace::FillAsync(std::vector<Online::LeaderboardEntry> entries)
{
    const int levels = LevelsToWin(eventId, *_agilityRace, *_enduranceRace);
    _spawnedPets.clear();
    for (std::size_t index = 0; index < entries.size(); ++index)
    {
        const Online::LeaderboardEntry& entry = entries[index];
        // In range, because `FindRacers` asks for no more places than there are items.
        AgilityLeaderboardItemView& row = *items[index];
        if (entry.userId == _profiles->LocalUserId())
            _self = row.PetHolder().Get<Engine::Rect>();
        const Online::UserProfile racer = co_await FindRacer(entry.userId, *_profiles);
        row.Setup(static_cast<int>(entry.score), levels, racer);
        // `_petLook` is read after the wait for the profile, so a `SetAllAsHappy` in between also
        // counts for this pet.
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
