#include "people/PetNews.h"

#include "online/IRPCHandler.h"

namespace Vorsk::Shared
{

using namespace Online;

PetNewsSender::PetNewsSender(IMutableStorage<std::vector<PetNews>>& unsent, IConnectionHandler& connection,
                             IRPCHandler& rpcHandler, const ICurrentUser& user, Engine::FrameClock& clock)
    : _rpcHandler(rpcHandler)
    , _news(unsent, connection, user, clock, [this](PetNews news) { return SendAsync(news); })
{
}

Engine::Task<bool> PetNewsSender::SendAsync(PetNews news)
{
    const ActionSummary summary{.id = news.OwnerId, .time = news.Time};
    const Result<Empty> answer =
        co_await (!news.ShowId.empty() ? _rpcHandler.WorldEventLureService.PetLuredByEventId(
                                             {.eventId = news.ShowId, .userId = news.OwnerId})
                  : news.IsLured ? _rpcHandler.SaveLureService.NotifyLure(summary)
                                 : _rpcHandler.SaveLureService.NotifySave(summary));
    co_return !answer.HasError() || answer.IsInDoubt; // nobody should hear of it twice
}

} // namespace Vorsk::Shared
