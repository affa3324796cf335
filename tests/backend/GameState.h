#pragma once

#include "tests/backend/Dialect.h"
#include "tests/backend/GameServer.h"

#include <boost/json/array.hpp>
#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Tests
{

using PlayerId = GameServer::PlayerId;

struct Notification
{
    PlayerId To;
    std::string Name;
    boost::json::value Body;
};

// The accounts and what the server keeps for each, as JSON in the form of the game's records. No network
// here.
class GameState
{
public:
    GameState();

    // The server's clock, in Unix milliseconds.
    std::function<std::int64_t()> Now;
    // It goes on from this moment.
    void SetTime(std::int64_t moment);

    PlayerId PlayerOf(std::string_view device);
    std::string TokenOf(PlayerId player) const;
    std::optional<PlayerId> PlayerWithToken(std::string_view token) const;

    // The bodies of the answers to "/v2/login" and "/v2/bind".
    boost::json::value LogIn(const boost::json::object& request);
    boost::json::value Bind(PlayerId player, const boost::json::object& request);
    void Link(PlayerId player, std::string_view provider, std::string_view token);

    static std::vector<std::string> KnownCalls();
    // The answer to a remote call; an unknown one or an unreadable request raises an error.
    boost::json::value Call(PlayerId player, std::string_view method, const boost::json::object& request);
    // As a game hears it, in the server's dialect.
    boost::json::value Answer(PlayerId player, std::string_view method, const boost::json::object& request);
    Tests::Dialect Dialect;

    boost::json::object& Of(PlayerId player);
    void PutIntoInbox(PlayerId player, int type, const boost::json::value& content);
    void Tell(PlayerId player, std::string name, boost::json::value body);
    void SetOnline(PlayerId player, bool isOnline);

    // What has to be told to players since the last time.
    std::vector<Notification> TakeNotifications();

private:
    struct Calls;

    void Reset(PlayerId player);
    void AssignFriend(PlayerId player);
    PlayerId& OwnerOf(std::string_view provider, std::string_view token);
    void TellFriends(PlayerId player, std::string_view name, const boost::json::value& body);

    std::map<PlayerId, boost::json::object> _players;
    std::map<std::string, PlayerId, std::less<>> _devices;
    std::map<std::string, PlayerId, std::less<>> _identities; // of the platforms, by provider and token
    std::vector<Notification> _notifications;
};

} // namespace Vorsk::Tests
