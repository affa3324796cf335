#include "world/settings/AccountChange.h"

#include "core/storage/Storage.h"
#include "engine/stage/Stage.h"
#include "online/ISignInService.h"
#include "online/NoReconnection.h"
#include "online/StorageReloadHandler.h"
#include "scenes/SceneLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/ErrorPopupView.h"

namespace Vorsk::World
{

using Shared::Online::SignInSource;

namespace
{

constexpr float fade = 0.2f; // seconds

} // namespace

Engine::Task<> AccountChange::ReloadAsync(SignInSource source)
{
    {
        const Shared::Online::NoReconnection pause(_with.Connection);
        // First, so that also a game that is killed from here on starts with the new account.
        _with.SignIn.SignOut();
        co_await _with.Cover.FadeInAsync(fade);
        co_await _with.Connection.Connect();
    }
    if (co_await OpenAccountAsync(source))
        co_return;
    _with.Errors.Show(Shared::ErrorPopupTypes::SomethingWentWrong);
    _tasks.Start(ReloadLaterAsync(source));
}

// Whoever is in a level then finds the account when he comes home.
Engine::Task<> AccountChange::ReloadLaterAsync(SignInSource source)
{
    const Engine::Object& cover = _with.Cover.Owner();
    do
    {
        co_await _with.Stage.Clock.WaitUntilAsync(
            [&] {
                return _with.Connection.IsConnected() && _with.Scenes.Name() == "World" && !cover.IsActive();
            });
        _with.Errors.Hide();
        co_await _with.Cover.FadeInAsync(fade);
    } while (!co_await OpenAccountAsync(source));
}

Engine::Task<bool> AccountChange::OpenAccountAsync(SignInSource source)
{
    if (_with.Connection.IsConnected())
        co_await _with.Storages.ReloadStorage();
    // What has not been loaded would look like a new player's.
    if (!_with.Connection.IsConnected())
    {
        co_await _with.Cover.FadeOutAsync(fade);
        co_return false;
    }
    _with.Links.Data().SignIn(source);
    _with.Links.Save();
    co_await _with.Scenes.LoadSceneAsync("Start");
    co_return true;
}

} // namespace Vorsk::World
