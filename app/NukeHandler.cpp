#include "app/NukeHandler.h"

#include "core/Debug.h"
#include "engine/base/Preferences.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"
#include "online/NoReconnection.h"
#include "online/StorageReloadHandler.h"

namespace Vorsk::Shared
{

Engine::Task<> NukeHandler::Nuke()
{
    const Online::NoReconnection pause(_connectionHandler); // or the old state would come back meanwhile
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
