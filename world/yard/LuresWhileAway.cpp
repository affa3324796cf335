#include "world/yard/LuresWhileAway.h"

#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IInboxManager.h"
#include "online/InboxRecords.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"

#include <optional>

namespace Vorsk::World
{

Engine::Task<> LuresWhileAway::UpdateAsync()
{
    const Shared::Online::UserProfile& player = _profiles.PlayerUserProfile();
    if (!_saveLure.IsPlayerPetLured() && _features.UnlocksAtCurrentLevel(Shared::FeatureId::FirstRescue))
    {
        if (!Shared::HasValidPet(&player))
            co_return;
        co_await _saveLure.TriggerPlayerPetCaught(_profiles.GetPlayerNemesisProfile(player.pet->type));
    }
    if (!_saveLure.IsPlayerPetLureAvailable())
        co_return;
    for (const auto& [id, lure] : _inbox.Messages<Shared::Online::PetLuredMessage>())
    {
        const bool isNews = !_inbox.HasSeenMessage(id);
        std::optional<Shared::Online::UserProfile> by;
        if (isNews)
        {
            by = co_await _profiles.FindUserProfile(lure.byUserId)->Result();
            if (!by)
                continue;                 // it waits until he can be found
            _inbox.MarkMessageAsSeen(id); // the server may not hear that it is to be deleted
        }
        _tasks.Start(_inbox.DeleteMessage(id));
        if (!isNews)
            continue;
        if (!_progression.EndOfContent())
            co_await _saveLure.TriggerPlayerPetCaught(*by);
        co_return; // others wait for the next visit
    }
}

} // namespace Vorsk::World
