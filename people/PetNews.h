#pragma once

#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

namespace Online
{
class ICurrentUser;
class IRPCHandler;
} // namespace Online

// Another player's pet has come into this yard.
struct PetNews
{
    std::int64_t OwnerId = 0;
    std::int64_t Time = 0; // a Unix time in milliseconds
    bool IsLured = false;  // or rescued
};
BOOST_DESCRIBE_STRUCT(PetNews, (), (OwnerId, Time, IsLured))

// Lets owners know what has become of their pets. What the server hasn't heard yet is kept, and sent later.
class PetNewsSender final : public Engine::IStartable
{
public:
    PetNewsSender(IMutableStorage<std::vector<PetNews>>& unsent, Online::IConnectionHandler& connection,
                  Online::IRPCHandler& rpcHandler, const Online::ICurrentUser& user,
                  Engine::FrameClock& clock);

    void Start() override;
    void Tell(const PetNews& news);

private:
    void Send();
    Engine::Task<> SendAsync();

    IMutableStorage<std::vector<PetNews>>& _unsent;
    Online::IConnectionHandler& _connection;
    Online::IRPCHandler& _rpcHandler;
    const Online::ICurrentUser& _user;
    RetryTimer _retry;
    Engine::Connection _connected;
    Engine::TaskScope _sending;
};

} // namespace Vorsk::Shared
