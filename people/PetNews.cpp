#include "people/PetNews.h"

#include "online/IRPCHandler.h"

namespace Vorsk::Shared
{

using namespace Online;

PetNewsSender::PetNewsSender(IMutableStorage<std::vector<PetNews>>& unsent, IConnectionHandler& connection,
                             IRPCHandler& rpcHandler, const ICurrentUser& user, Engine::FrameClock& clock)
    : _unsent(unsent)
    , _connection(connection)
    , _rpcHandler(rpcHandler)
    , _user(user)
    , _retry(connection, clock, [this] { Send(); })
{
    LoadOrReset(_unsent);
}

void PetNewsSender::Start()
{
    _connected = _connection.OnConnected.Connect([this] { Send(); });
    Send();
}

void PetNewsSender::Tell(const PetNews& news)
{
    _unsent.Data().push_back(news);
    _unsent.Save();
    Send();
}

void PetNewsSender::Send()
{
    if (_sending.IsEmpty())
        _sending.Start(SendAsync());
}

Engine::Task<> PetNewsSender::SendAsync()
{
    while (_connection.IsConnected() && !_unsent.Data().empty())
    {
        const PetNews news = _unsent.Data().front();
        const std::int64_t player = _user.UserId();
        const ActionSummary summary{.id = news.OwnerId, .time = news.Time};
        const Result<Empty> answer =
            co_await (news.IsLured ? _rpcHandler.SaveLureService.NotifyLure(summary)
                                   : _rpcHandler.SaveLureService.NotifySave(summary));
        if (player != _user.UserId())
            continue; // he keeps his own
        // Nobody should hear of it twice.
        if (answer.HasError() && !answer.IsInDoubt)
            co_return _retry.Start();
        _unsent.Data().erase(_unsent.Data().begin());
        _unsent.Save();
    }
}

} // namespace Vorsk::Shared
