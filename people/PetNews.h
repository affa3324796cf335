#pragma once

#include "core/storage/Outbox.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

namespace Online
{
class IRPCHandler;
}

// Another player's pet has come into this yard.
struct PetNews
{
    std::int64_t OwnerId = 0;
    std::int64_t Time = 0;   // a Unix time in milliseconds
    bool IsLured = false;    // or rescued
    std::string ShowId = {}; // in the show after the last level, where the player's own may come home, too
};
BOOST_DESCRIBE_STRUCT(PetNews, (), (OwnerId, Time, IsLured, ShowId))

// Lets owners know what has become of their pets.
class PetNewsSender
{
public:
    PetNewsSender(IMutableStorage<std::vector<PetNews>>& unsent, Online::IConnectionHandler& connection,
                  Online::IRPCHandler& rpcHandler, const Online::ICurrentUser& user,
                  Engine::FrameClock& clock);

    void Tell(const PetNews& news) { _news.Add(news); }

private:
    Engine::Task<bool> SendAsync(PetNews news);

    Online::IRPCHandler& _rpcHandler;
    Outbox<PetNews> _news;
};

} // namespace Vorsk::Shared
