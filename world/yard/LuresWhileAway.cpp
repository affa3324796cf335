#include "world/yard/LuresWhileAway.h"

#include "engine/base/Timeout.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IInboxManager.h"
#include "online/InboxRecords.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/RescueLesson.h"

#include <chrono>

namespace Vorsk::World
{

using Shared::Online::UserProfile;

namespace
{

constexpr auto patience = std::chrono::seconds(1); // of a player who comes home, with a slow server

} // namespace

Engine::Task<> LuresWhileAway::UpdateAsync()
{
    if (_saveLure.IsPlayerPetLured())
        co_return _lesson.TeachAgain();
    const UserProfile& player = _profiles.PlayerUserProfile();
    if (_features.UnlocksAtCurrentLevel(Shared::FeatureId::FirstRescue))
    {
        if (!Shared::HasValidPet(&player))
            co_return;
        co_await _saveLure.TriggerPlayerPetCaught(_profiles.GetPlayerNemesisProfile(player.pet->type));
    }
    if (!_saveLure.IsPlayerPetLureAvailable())
        co_return;
    const auto by = co_await Engine::FindInTime(_clock, patience, FindLurerAsync());
    // The show, which has a yard of its own, may go on when there are new levels.
    if (!by || _progression.EndOfContent() || _progression.IsInEndOfContent())
        co_return;
    co_await _sequences.AwaitTurn(); // the way out of the show brings the pet home
    co_await _saveLure.TriggerPlayerPetCaught(*by);
}

Engine::Task<std::optional<UserProfile>> LuresWhileAway::FindLurerAsync()
{
    for (const auto& [id, lure] : _inbox.Messages<Shared::Online::PetLuredMessage>())
    {
        const bool isNews = !_inbox.HasSeenMessage(id);
        std::optional<UserProfile> by;
        if (isNews)
        {
            by = co_await _profiles.FindUserProfile(lure.byUserId)->Result();
            if (!by)
                continue;                 // it waits until he can be found
            _inbox.MarkMessageAsSeen(id); // the server may not hear that it is to be deleted
        }
        _tasks.Start(_inbox.DeleteMessage(id));
        if (by)
            co_return by; // others wait for the next visit
    }
    co_return std::nullopt;
}

} // namespace Vorsk::World
