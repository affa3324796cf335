#pragma once

#include "core/Debug.h"
#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"
#include "online/InboxRecords.h"

#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Shared::Online
{

struct MessageId
{
    std::int64_t TypeId = 0;
    std::int64_t SequenceId = 0; // the message's position in the inbox

    bool operator==(const MessageId&) const = default;
};
BOOST_DESCRIBE_STRUCT(MessageId, (), (TypeId, SequenceId))

// What happened to the player while nobody listened: friend requests, gifts, lured pets. A message stays in
// the inbox, and comes again in every run, until it is deleted.
//
//     inbox.RegisterHandler<ReceivedSocialGiftMessage>(
//         [this](const MessageId& id, const ReceivedSocialGiftMessage& gift) { return Remember(id, gift); });
class IInboxManager
{
public:
    virtual ~IInboxManager() = default;

    // Raised after every successful look into the inbox.
    const Engine::Event<>& OnInboxLoaded() const { return _inboxLoaded; }

    // Asks the server for what is new. False when it can't be asked.
    virtual Engine::Task<bool> FetchMessages() = 0;

    // Hears of every message of the type that arrives from now on. True deletes the message. The first
    // handler of a type stays until it is unregistered.
    template <class T>
    void RegisterHandler(std::function<bool(const MessageId&, const T&)> handler)
    {
        Register(T::TypeId,
                 [handle = std::move(handler)](const UserInboxMessage& message) {
                     return handle({T::TypeId, message.position}, Read<T>(message));
                 });
    }
    template <class T>
    void UnregisterHandler()
    {
        Unregister(T::TypeId);
    }

    // All of a type, the oldest first. One that can't be read is left out.
    template <class T>
    std::vector<std::pair<MessageId, T>> Messages() const
    {
        std::vector<std::pair<MessageId, T>> messages;
        for (const UserInboxMessage& message : Held(T::TypeId))
            if (std::optional<T> payload = TryRead<T>(message))
                messages.emplace_back(MessageId{T::TypeId, message.position}, *std::move(payload));
        return messages;
    }
    template <class T>
    std::optional<T> Message(const MessageId& id) const
    {
        const UserInboxMessage* message = Find(id);
        return message ? TryRead<T>(*message) : std::nullopt;
    }

    // As if the server had sent it.
    virtual void AddDebugMessage(const UserInboxMessage& message) = 0;
    // Whether the server has deleted it; nothing when its answer got lost.
    virtual Engine::Task<std::optional<bool>> DeleteMessage(MessageId id) = 0;

    // The device remembers what the player has seen.
    virtual bool HasSeenMessage(const MessageId& id) const = 0;
    virtual void MarkMessageAsSeen(const MessageId& id) = 0;

protected:
    using Handler = std::function<bool(const UserInboxMessage&)>;

    virtual void Register(std::int64_t type, Handler handler) = 0;
    virtual void Unregister(std::int64_t type) = 0;
    virtual std::vector<UserInboxMessage> Held(std::int64_t type) const = 0;
    virtual const UserInboxMessage* Find(const MessageId& id) const = 0;

    Engine::Event<> _inboxLoaded;

private:
    template <class T>
    static T Read(const UserInboxMessage& message)
    {
        return Engine::FromJson<T>(message.content.value_or(""));
    }

    template <class T>
    static std::optional<T> TryRead(const UserInboxMessage& message)
    {
        try
        {
            return Read<T>(message);
        }
        catch (...)
        {
            Debug::LogError("Could not read an inbox message: " + Engine::Describe(std::current_exception()));
            return {};
        }
    }
};

} // namespace Vorsk::Shared::Online
