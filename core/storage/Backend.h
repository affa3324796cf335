#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

// What the stored records and everything above them rely on of the online client: the outcome of a call and
// the state of the connection.
namespace Vorsk::Shared::Online
{

// The outcome of every backend call. Calls report failure here and never raise it.
template <class T>
struct Result
{
    std::optional<T> Value;
    std::string ErrorMessage;
    bool IsInDoubt = false; // an error after which the server may have done it all the same

    bool HasError() const { return !ErrorMessage.empty(); }

    static Result Success(T value) { return {std::move(value), {}}; }
    static Result Error(std::string message, bool isInDoubt = false)
    {
        return {std::nullopt, std::move(message), isInDoubt};
    }
};

struct Empty
{
};
BOOST_DESCRIBE_STRUCT(Empty, (), ())

enum class ErrorCode : std::int32_t
{
    NoError = 0,
    NoSuchUser = 1,
    RequestLimitReached = 2,
    NoFriendshipExist = 10,
    NoFriendAssignmentFound = 11,
    NoFreeFriendSlots = 100,
    AlreadyFriends = 101,
    TooManyPendingFriendRequests = 102,
    IllegalArgument = 1000
};
BOOST_DESCRIBE_ENUM(ErrorCode, NoError, NoSuchUser, RequestLimitReached, NoFriendshipExist,
                    NoFriendAssignmentFound, NoFreeFriendSlots, AlreadyFriends, TooManyPendingFriendRequests,
                    IllegalArgument)

struct PlayerId
{
    std::int64_t id = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerId, (), (id))

// The answer to calls that change something.
struct Response
{
    std::optional<PlayerId> targetUser;
    ErrorCode error = ErrorCode::NoError;
};
BOOST_DESCRIBE_STRUCT(Response, (), (targetUser, error))

// The server has done what it was asked.
inline bool HasSucceeded(const Result<Response>& answer)
{
    return !answer.HasError() && (!answer.Value || answer.Value->error == ErrorCode::NoError);
}

class IConnectionHandler
{
public:
    virtual ~IConnectionHandler() = default;

    // Closes the connection if there is one, then signs in when needed and connects again.
    virtual Engine::Task<> Connect() = 0;
    virtual bool IsConnected() const = 0;

    // While true, a closed connection is opened again by itself.
    bool AutoReconnect = true;

    // Raised each time that a connection stands, after every reconnection too.
    Engine::Event<> OnConnected;
};

class ICurrentUser
{
public:
    virtual ~ICurrentUser() = default;

    // 0 until the first sign-in.
    virtual std::int64_t UserId() const = 0;
};

// One stub for every backend service.
class IRPCHandler;

} // namespace Vorsk::Shared::Online
