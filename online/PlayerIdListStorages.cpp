#include "online/PlayerIdListStorages.h"

#include "engine/base/Record.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared::Online
{

namespace
{

constexpr std::chrono::seconds saveDelay(1);

bool Has(const PlayerIdList& players, PlayerId player)
{
    return std::ranges::find(players.ids, player.id, &PlayerId::id) != players.ids.end();
}

using AgreedStorage = IMutableStorage<AgreedLives>;

void Agree(AgreedStorage& storage, std::vector<PlayerId> lives)
{
    storage.Data() = {{.ids = std::move(lives)}};
    storage.Save();
}

struct ExtraLifeMergeStrat final : IMergeStrat<PlayerIdList>
{
    explicit ExtraLifeMergeStrat(std::shared_ptr<AgreedStorage> agreed)
        : _agreed(std::move(agreed))
    {
    }

    PlayerIdList Merge(const PlayerIdList& local, const PlayerIdList& remote) const override
    {
        PlayerIdList merged = MergeUpload(local, remote);
        Agree(*_agreed, remote.ids);
        return merged;
    }

    bool GuardsUploads() const override { return true; }
    PlayerIdList MergeUpload(const PlayerIdList& local, const PlayerIdList& remote) const override
    {
        if (const auto sent = _agreed->Data().sent; sent && Engine::RecordsEqual(sent->lives, remote))
            Agree(*_agreed, sent->own.ids); // only the answer was lost
        const PlayerIdList& agreed = _agreed->Data();
        PlayerIdList merged = remote;
        std::erase_if(merged.ids, [&](PlayerId life) { return Has(agreed, life) && !Has(local, life); });
        std::ranges::copy_if(local.ids, std::back_inserter(merged.ids),
                             [&](PlayerId life) { return !Has(agreed, life) && !Has(remote, life); });
        return merged;
    }

private:
    std::shared_ptr<AgreedStorage> _agreed;
};

} // namespace

ExtraLifeOnlineOffline::ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load,
                                               RemoteSave save, std::string key)
    : ExtraLifeOnlineOffline(services, std::move(load), std::move(save), key,
                             std::make_shared<Agreed>(services, key + "-agreed", PlayerChange::KeepsEach))
{
}

ExtraLifeOnlineOffline::ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load,
                                               RemoteSave save, std::string key,
                                               std::shared_ptr<Agreed> agreed)
    : OnlineOfflineMutableStorage(
          services, std::move(load), std::make_shared<ExtraLifeMergeStrat>(agreed),
          [this, save = std::move(save)](PlayerIdList lives)
          { return SaveRemoteAsync(save, std::move(lives)); },
          saveDelay, std::move(key))
    , _agreed(std::move(agreed))
{
    LoadOrReset(*_agreed);
}

Engine::Task<ExtraLifeOnlineOffline::Answer> ExtraLifeOnlineOffline::SaveRemoteAsync(RemoteSave save,
                                                                                     PlayerIdList lives)
{
    _agreed->Data().sent = SentLives{std::move(lives), Data()};
    _agreed->Save();
    Answer answer = co_await save(_agreed->Data().sent->lives);
    // Some may have come or been used since. When the server's list had what another device has done, the
    // load that follows tells.
    if (const auto sent = _agreed->Data().sent; sent && HasSucceeded(answer))
        Agree(*_agreed, sent->own.ids);
    co_return answer;
}

// Without a list that tells what was used since, all of it would seem to be.
void ExtraLifeOnlineOffline::OnPlayerChanged(bool hasUnsent)
{
    LoadOrReset(*_agreed);
    if (!hasUnsent)
        _agreed->Reset();
}

void ExtraLifeOnlineOffline::Reset()
{
    _agreed->Reset();
    OnlineOfflineMutableStorage::Reset();
}

SaveTargetOnlineOffline::SaveTargetOnlineOffline(const StorageServices& services, RemoteLoad load,
                                                 std::string key)
    : OnlineOfflineMutableStorage(services, std::move(load),
                                  std::make_shared<RemoteMergeStrat<PlayerIdList>>(), {}, saveDelay,
                                  std::move(key))
{
}

} // namespace Vorsk::Shared::Online
