#pragma once

#include "core/storage/LocalMutableStorage.h"
#include "core/storage/OnlineOfflineMutableStorage.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>

#include <memory>
#include <optional>
#include <string>

// Two lists of players that the backend keeps too. Each has a class of its own, since others are stored as
// the same record.
namespace Vorsk::Shared::Online
{

struct SentLives
{
    PlayerIdList lives = {}; // as they were sent
    PlayerIdList own = {};   // as this device had them then
};
BOOST_DESCRIBE_STRUCT(SentLives, (), (lives, own))

// The list when the copies were last the same, and what was sent since without an answer.
struct AgreedLives : PlayerIdList
{
    std::optional<SentLives> sent = {};
};
BOOST_DESCRIBE_STRUCT(AgreedLives, (PlayerIdList), (sent))

// Who has given the player an extra life. What was gathered and used here since the copies were last the same
// is done to the server's list as well, so that a life which another device has used doesn't come back.
class ExtraLifeOnlineOffline final : public OnlineOfflineMutableStorage<PlayerIdList>
{
public:
    ExtraLifeOnlineOffline(const StorageServices& services, RemoteLoad load, RemoteSave save,
                           std::string key);

    void Reset() override;

protected:
    void OnPlayerChanged(bool hasUnsent) override;

private:
    using Agreed = LocalMutableStorage<AgreedLives>;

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
