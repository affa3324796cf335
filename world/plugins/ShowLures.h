#pragma once

#include "engine/base/TaskScope.h"
#include "online/InboxRecords.h"

#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class EndOfContentManager;
class IUserProfileManager;
class OnlineEventManager;
class SaveLureManager;

namespace Online
{
class IInboxManager;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class YardPets;

// In the show after the last level players take each other's pets, and the server tells those who lose one:
// their own, or one that they had caught.
class ShowLures
{
public:
    ShowLures(Shared::Online::IInboxManager& inbox, Shared::IUserProfileManager& profiles,
              const Shared::OnlineEventManager& events, Shared::EndOfContentManager& show,
              Shared::SaveLureManager& saveLure, YardPets& pets, Engine::Stage& stage)
        : _inbox(inbox)
        , _profiles(profiles)
        , _events(events)
        , _show(show)
        , _saveLure(saveLure)
        , _pets(pets)
        , _stage(stage)
    {
    }
    ~ShowLures();

    // What has happened while the player was away, and what happens from now on. Who took the pet that he has
    // just won back was faster, but has it no more.
    void Start(bool hasWonPetBack);

private:
    void TakeAll();
    Engine::Task<> TakeAllAsync();
    // False when the one who has the player's pet can't be found yet: the message waits.
    Engine::Task<bool> TakeAsync(Shared::Online::WorldEventPetLuredMessage lure);
    // News of an earlier round may come late, when all pets are at home again.
    bool IsOfThisRound(const Shared::Online::WorldEventPetLuredMessage& lure) const;

    Shared::Online::IInboxManager& _inbox;
    Shared::IUserProfileManager& _profiles;
    const Shared::OnlineEventManager& _events;
    Shared::EndOfContentManager& _show;
    Shared::SaveLureManager& _saveLure;
    YardPets& _pets;
    Engine::Stage& _stage;
    std::vector<Shared::Online::WorldEventPetLuredMessage> _taken;
    bool _hasNews = false;
    Engine::TaskScope _pass;
    Engine::TaskScope _shows;
};

} // namespace Vorsk::World
