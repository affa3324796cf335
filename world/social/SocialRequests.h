/*
 * Declares the tab of open friend requests, which starts with the world and from then on is driven
 * by events. It remembers whose requests are listed and how far the inbox has been read, so that a
 * refresh adds just what is new.
 */
#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/IInboxManager.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class IFriendManager;
class IUserProfileManager;
class SocialContactRequestView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class OnlineCheck;
class SocialScreenController;
class WorldUIController;

// The tab with those who want to be the player's friends.
class SocialRequests final : public Engine::IStartable
{
public:
    // These are references, so all the parties must outlive this object and its tasks.
    struct Parties
    {
        SocialScreenController& Screen;
        Shared::SocialContactRequestView& View;
        const WorldUIController& Views;
        Shared::IFriendManager& Friends;
        Shared::IUserProfileManager& Profiles;
        Shared::Online::IInboxManager& Inbox;
        Dorvik::Events::Meta& Tracking;
        const OnlineCheck& Online;
    };

    explicit SocialRequests(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;

private:
    using MessageId = Shared::Online::MessageId;

    void RefreshSocialRequests();
    bool IsListed(std::int64_t sender) const;
    void RemoveAnswered();
    Engine::Task<> FillAsync(MessageId id, std::int64_t sender);
    Engine::Task<> AnswerAsync(MessageId id, bool accepts);
    Engine::Task<> AcceptAsync(MessageId id);
    Engine::Task<> DeclineAsync(MessageId id);

    const Parties _with;
    std::int64_t _player = 0; // whose requests are listed
    // The highest SequenceId a refresh has dealt with, in microseconds; 0 stands for none. It also
    // rises for requests that get no row because their sender has one.
    std::int64_t _lastSeenRequestTimestamp = 0;
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
