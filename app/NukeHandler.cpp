#include "app/NukeHandler.h"

#include "core/Debug.h"
#include "engine/base/Preferences.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/StorageReloadHandler.h"

namespace Vorsk::Shared
{

namespace
{

// Nothing may bring the old state back meanwhile. However that ends, the game goes online again.
class NoReconnection
{
public:
    explicit NoReconnection(Online::IConnectionHandler& connection)
        : _connection(connection)
    {
        _connection.AutoReconnect = false;
    }
    ~NoReconnection() { _connection.AutoReconnect = true; }
    NoReconnection(const NoReconnection&) = delete;
    NoReconnection& operator=(const NoReconnection&) = delete;

private:
    Online::IConnectionHandler& _connection;
};

} // namespace

Engine::Task<> NukeHandler::Nuke()
{
    const NoReconnection pause(_connectionHandler);
    const auto result = co_await _rpcHandler.AdminService.ResetProgress({_signInService.UserId()});
    if (result.HasError())
    {
        Debug::LogError("Failed to reset progress: " + result.ErrorMessage);
        co_return;
    }
    _preferences.DeleteAll();
    _storages.ResetStorage();
    _signInService.SignOut();
    _signInService.ResetUserId();
    co_await _connectionHandler.Connect();
}

} // namespace Vorsk::Shared
