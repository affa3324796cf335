#pragma once

#include "core/storage/OnlineOfflineMutableStorage.h"
#include "online/PlayerRecords.h"

#include <string>

// Two lists of players that the backend keeps too. Each has a class of its own, since others are stored as
// the same record.
namespace Vorsk::Shared::Online
{

// Who has given the player an extra life.
class ExtraLifeOnlineOffline final : public OnlineOfflineMutableStorage<PlayerIdList>
{
public:
    ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load, RemoteSave save,
                           std::string key);

private:
    Engine::Task<Result<PlayerIdList>> LoadAndCompleteAsync(Engine::Task<Result<PlayerIdList>> answer) const;
};

// Whose pets the player is asked to save. Only the backend changes it.
class SaveTargetOnlineOffline final : public OnlineOfflineMutableStorage<PlayerIdList>
{
public:
    SaveTargetOnlineOffline(const StorageServices& services, RemoteLoad load, std::string key);
};

} // namespace Vorsk::Shared::Online
