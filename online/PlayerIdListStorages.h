#pragma once

#include "core/storage/LocalMutableStorage.h"
#include "core/storage/OnlineOfflineMutableStorage.h"
#include "online/PlayerRecords.h"

#include <memory>
#include <string>

// Two lists of players that the backend keeps too. Each has a class of its own, since others are stored as
// the same record.
namespace Vorsk::Shared::Online
{

// Who has given the player an extra life. What was gathered and used here since the copies were last the same
// is done to the server's list as well, so that a life which another device has used doesn't come back.
class ExtraLifeOnlineOffline final : public OnlineOfflineMutableStorage<PlayerIdList>
{
public:
    ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load, RemoteSave save,
                           std::string key);

    void Reset() override;

private:
    using Agreed = LocalMutableStorage<PlayerIdList>; // the list when the copies were last the same

    ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load, RemoteSave save, std::string key,
                           std::shared_ptr<Agreed> agreed);
    Engine::Task<Answer> SaveRemoteAsync(RemoteSave save, PlayerIdList lives);

    std::shared_ptr<Agreed> _agreed;
};

// Whose pets the player is asked to save. Only the backend changes it.
class SaveTargetOnlineOffline final : public OnlineOfflineMutableStorage<PlayerIdList>
{
public:
    SaveTargetOnlineOffline(const StorageServices& services, RemoteLoad load, std::string key);
};

} // namespace Vorsk::Shared::Online
