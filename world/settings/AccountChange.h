#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "online/SignInSource.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
template <class T>
class IMutableStorage;
class ErrorPopupView;
class LoadingScreen;
class SceneLoader;

namespace Online
{
class IConnectionHandler;
class ISignInService;
class StorageReloadHandler;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Puts the account that the server now has for this device in the place of the one that plays. It outlives
// home, which goes on the way.
class AccountChange
{
public:
    struct Parties
    {
        Shared::Online::IConnectionHandler& Connection;
        Shared::Online::ISignInService& SignIn;
        Shared::Online::StorageReloadHandler& Storages;
        Shared::IMutableStorage<Shared::Online::SignInData>& Links;
        Shared::SceneLoader& Scenes;
        Shared::LoadingScreen& Cover;
        Shared::ErrorPopupView& Errors;
        Engine::Stage& Stage;
    };

    explicit AccountChange(const Parties& parties)
        : _with(parties)
    {
    }

    // The player has found the account through this source. Ends at the start scene, or with an error popup
    // when the server can't be reached; then the account comes as soon as it can.
    Engine::Task<> ReloadGameWithNewData(Shared::Online::SignInSource source)
    {
        return _tasks.Run(ReloadAsync(source));
    }

private:
    Engine::Task<> ReloadAsync(Shared::Online::SignInSource source);
    Engine::Task<> ReloadLaterAsync(Shared::Online::SignInSource source);
    // Once it is covered. False, and uncovered, without a connection.
    Engine::Task<bool> OpenAccountAsync(Shared::Online::SignInSource source);

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
