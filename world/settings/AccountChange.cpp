#include "world/settings/AccountChange.h"

#include "core/storage/Backend.h"
#include "core/storage/Storage.h"
#include "engine/stage/Stage.h"
#include "online/ISignInService.h"
#include "online/NoReconnection.h"
#include "online/StorageReloadHandler.h"
#include "scenes/SceneLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/Popup.h"

#include <algorithm>

namespace Vorsk::World
{

namespace
{

constexpr float fade = 0.2f; // seconds
constexpr std::int64_t nobody = 0;
constexpr int mostTries = 5;
constexpr auto betweenTries = std::chrono::seconds(2);

} // namespace

Engine::Task<> AccountChange::ReloadGameWithNewData()
{
    return _tasks.Run(ReloadAsync(nobody));
}

Engine::Task<> AccountChange::ReloadIfChanged()
{
    return _tasks.Run(ReloadAsync(_with.SignIn.UserId()));
}

Engine::Task<> AccountChange::ReloadAsync(std::int64_t known)
{
    {
        const Shared::Online::NoReconnection pause(_with.Connection);
        // First, so that also a game that is killed from here on starts with the new account.
        _with.SignIn.SignOut();
        co_await _with.Cover.FadeInAsync(fade);
        co_await _with.Connection.Connect();
    }
    if (co_await OpenAccountAsync(known))
        co_return;
    _with.Errors.Show(Shared::ErrorPopupTypes::SomethingWentWrong);
    _tasks.Start(ReloadLaterAsync(known));
}

// Whoever is in a level then finds the account when he comes home. A server that can't tell its progress may
// need hours for it, in which the player isn't covered up.
Engine::Task<> AccountChange::ReloadLaterAsync(std::int64_t known)
{
    const Engine::Object& cover = _with.Cover.Owner();
    do
    {
        const bool isServerAtFault = _with.Connection.IsConnected();
        co_await _with.Stage.Clock.WaitUntilAsync(
            [&]
            {
                return _with.Connection.IsConnected() && (_hasProgress || !isServerAtFault) &&
                       _with.Scenes.Name() == "World" && !cover.IsActive() && !IsPlayerBusy();
            });
        if (_with.SignIn.UserId() == known)
            co_return;
        _with.Errors.Hide();
        co_await _with.Cover.FadeInAsync(fade);
    } while (!co_await OpenAccountAsync(known));
}

// Home's popups go with it. Those that all scenes share would stay above the cover, and in the new home.
bool AccountChange::IsPlayerBusy() const
{
    const Engine::Object& error = _with.Errors.Owner();
    return std::ranges::any_of(error.Parent()->AllInTree<Shared::Popup>(Engine::Inactive::Skip),
                               [&](const Shared::Popup* popup)
                               { return popup->IsShown() && &popup->Owner() != &error; });
}

Engine::Task<bool> AccountChange::OpenAccountAsync(std::int64_t known)
{
    const bool isKnown = _with.Connection.IsConnected() && _with.SignIn.UserId() == known;
    if (!isKnown && co_await LoadAccountAsync())
    {
        co_await _with.Scenes.LoadSceneAsync("Start");
        co_return true;
    }
    co_await _with.Cover.FadeOutAsync(fade);
    co_return isKnown;
}

// What the server hasn't told, whether its connection broke or it only failed, would look like a new
// player's.
Engine::Task<bool> AccountChange::LoadAccountAsync()
{
    co_await _with.Stage.Clock.NextFrame(); // by then all have heard of this connection
    bool isWhole = false;
    _hasProgress = false;
    const Engine::Connection reconnected =
        _with.Connection.OnConnected.Connect([&isWhole] { isWhole = false; });
    _loaded = _with.Progress.OnDataUpdated.Connect([this](const auto&) { _hasProgress = true; });
    for (int tries = 0; tries < mostTries && _with.Connection.IsConnected(); ++tries)
    {
        isWhole = true;
        co_await _with.Storages.ReloadStorage();
        if (isWhole && _hasProgress)
            break;
        co_await _with.Stage.Clock.DelayAsync(betweenTries);
    }
    const bool isKnown = _with.Connection.IsConnected() && isWhole && _hasProgress;
    co_return isKnown;
}

} // namespace Vorsk::World
