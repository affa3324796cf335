#pragma once

#include "engine/base/Task.h"

namespace Engine
{
struct IPreferences;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
class IRPCHandler;
class ISignInService;
class StorageReloadHandler;
} // namespace Online

// Takes the player back to the very beginning, on the server and on this device.
class NukeHandler
{
public:
    NukeHandler(Engine::IPreferences& preferences, Online::StorageReloadHandler& storages,
                Online::IRPCHandler& rpcHandler, Online::IConnectionHandler& connectionHandler,
                Online::ISignInService& signInService)
        : _preferences(preferences)
        , _storages(storages)
        , _rpcHandler(rpcHandler)
        , _connectionHandler(connectionHandler)
        , _signInService(signInService)
    {
    }

    // Ends when the player is signed in anew. What is shown by then is for the caller to replace. When the
    // server refuses, nothing changes.
    Engine::Task<> Nuke();

private:
    Engine::IPreferences& _preferences;
    Online::StorageReloadHandler& _storages;
    Online::IRPCHandler& _rpcHandler;
    Online::IConnectionHandler& _connectionHandler;
    Online::ISignInService& _signInService;
};

} // namespace Vorsk::Shared
