#pragma once

#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "engine/base/TaskScope.h"
#include "online/IInboxManager.h"
#include "online/PlayerMemory.h"

#include <map>
#include <unordered_map>

namespace Vorsk::Shared::Online
{

class IRPCHandler;

// Mirrors the inbox on the server. It looks there whenever a connection stands and when the server says so.
class InboxManager final : public IInboxManager
{
public:
    InboxManager(IRPCHandler& rpcHandler, IConnectionHandler& connection, const ICurrentUser& user,
                 IMutableStorage<std::vector<MessageId>>& seenMessages, Engine::FrameClock& clock);

    Engine::Task<bool> FetchMessages() override { return _tasks.Run(FetchAsync()); }
    void AddDebugMessage(const UserInboxMessage& message) override;
    Engine::Task<std::optional<bool>> DeleteMessage(MessageId id) override
    {
        return _tasks.Run(DeleteAsync(id));
    }
    bool HasSeenMessage(const MessageId& id) const override;
    void MarkMessageAsSeen(const MessageId& id) override;

protected:
    void Register(std::int64_t type, Handler handler) override;
    void Unregister(std::int64_t type) override;
    std::vector<UserInboxMessage> Held(std::int64_t type) const override;
    const UserInboxMessage* Find(const MessageId& id) const override;

private:
    struct Inbox
    {
        std::map<std::int64_t, std::map<std::int64_t, UserInboxMessage>> Messages; // by type and position
        std::int64_t LatestPosition = 0;
    };

    Engine::Task<bool> FetchAsync();
    Engine::Task<std::optional<bool>> DeleteAsync(MessageId id);
    void Receive(const UserInboxMessage& message);
    void Handle(const UserInboxMessage& message);

    IRPCHandler& _rpcHandler;
    const ICurrentUser& _user;
    IMutableStorage<std::vector<MessageId>>& _seenMessages;
    PlayerMemory<Inbox> _inbox;
    std::unordered_map<std::int64_t, Handler> _handlers;
    Engine::Connection _connected;
    Engine::Connection _newMessage;
    RetryTimer _retry;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared::Online
