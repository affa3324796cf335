#include "online/PlayerIdListStorages.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

namespace Vorsk::Shared::Online
{

namespace
{

constexpr std::chrono::seconds SaveDelay(1);

// The server's list, unless it has none.
struct ExtraLifeMergeStrat final : IMergeStrat<PlayerIdList>
{
    PlayerIdList Merge(const PlayerIdList& local, const PlayerIdList& remote) const override
    {
        return remote.ids.empty() ? local : remote;
    }
};

} // namespace

ExtraLifeOnlineOffline::ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load,
                                               RemoteSave save, std::string key)
    : OnlineOfflineMutableStorage(
          services,
          [this, load = std::move(load)](Empty request) { return LoadAndCompleteAsync(load(request)); },
          std::make_shared<ExtraLifeMergeStrat>(), std::move(save), SaveDelay, std::move(key))
{
}

// Lives that only this device knows join the server's list as if it had them. They reach it with the next
// save, which keeps a mere load from writing.
Engine::Task<Result<PlayerIdList>>
ExtraLifeOnlineOffline::LoadAndCompleteAsync(Engine::Task<Result<PlayerIdList>> answer) const
{
    Result<PlayerIdList> remote = co_await std::move(answer);
    if (!remote.Value || remote.Value->ids.empty())
        co_return remote;
    std::vector<PlayerId>& ids = remote.Value->ids;
    for (const PlayerId& local : Data().ids)
        if (std::ranges::find(ids, local.id, &PlayerId::id) == ids.end())
            ids.push_back(local);
    co_return remote;
}

SaveTargetOnlineOffline::SaveTargetOnlineOffline(const StorageServices& services, RemoteLoad load,
                                                 std::string key)
    : OnlineOfflineMutableStorage(services, std::move(load),
                                  std::make_shared<RemoteMergeStrat<PlayerIdList>>(), {}, SaveDelay,
                                  std::move(key))
{
}

} // namespace Vorsk::Shared::Online
