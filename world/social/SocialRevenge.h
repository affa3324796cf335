#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <vector>

namespace Engine
{
class Stage;
} // namespace Engine

namespace Vorsk::Shared
{
class IUserInteractionHistoryManager;
class IUserProfileManager;
class PetWhereabouts;
class SaveLureManager;
class SocialContactView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaNavigationController;
class SocialProfileController;
class SocialScreenController;
class WorldUIController;

// The tab for paying back: whom the player means to prank, and who has lured his pet.
class SocialRevenge final : public Engine::IStartable
{
public:
    struct Parties
    {
        SocialScreenController& Screen;
        Shared::SocialContactView& Contacts;
        const WorldUIController& Views;
        const SocialProfileController& Cards;
        const Shared::PetWhereabouts& Whereabouts;
        Shared::SaveLureManager& SaveLure;
        const Shared::IUserInteractionHistoryManager& History;
        Shared::IUserProfileManager& Profiles;
        MetaNavigationController& Navigation;
        Shared::WorldInputToggler& Input;
        Engine::Stage& Stage;
    };

    explicit SocialRevenge(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;

private:
    // The player has put somebody on the list elsewhere, and is taken to him.
    void OnNewRevengeTarget();
    Engine::Task<> ShowAllAsync();
    void FollowProfiles();
    Engine::Task<> FollowProfilesAsync();
    // Entries slide to their places when one of them has left.
    void RefreshRevengeTargets(bool revengeTargetAdded);
    Engine::Task<> AddAsync(int index, Shared::Online::UserProfile player);
    Engine::Task<> ShowNewTargetAsync();

    const Parties _with;
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
    Engine::TaskScope _showing;
    Engine::TaskScope _following;
};

} // namespace Vorsk::World
