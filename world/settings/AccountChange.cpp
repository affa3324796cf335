#include "world/settings/AccountChange.h"

#include "core/storage/Backend.h"
#include "core/storage/Storage.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "online/ISignInService.h"
#include "online/NoReconnection.h"
#include "online/PlayerRecords.h"
#include "online/ProgressRecords.h"
#include "online/SocialRecords.h"
#include "online/StorageReloadHandler.h"
#include "scenes/SceneLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/Popup.h"

#include <algorithm>
#include <cstddef>
#include <iterator>

namespace Vorsk::World
{

namespace
{

constexpr float fade = 0.2f; // seconds
constexpr std::int64_t nobody = 0;
constexpr int mostTries = 5;
constexpr auto betweenTries = std::chrono::seconds(2);

} // namespace

AccountChange::AccountChange(const Parties& parties)
    : _with(parties)
{
    const auto follow = [this](std::size_t record, auto& storage)
    {
        _loaded[record] = storage.OnDataUpdated.Connect([this, record](const auto&)
                                                        { _owners[record] = _with.SignIn.UserId(); });
    };
    follow(0, _with.Progress);
    follow(1, _with.Wallet);
    follow(2, _with.Profile);
    follow(3, _with.Friends);
}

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
        _owners = {}; // what they had here before may be put away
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
                return _with.Connection.IsConnected() && (HasProgress() || !isServerAtFault) &&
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
// player's. A connection that breaks again and again tells a little each time.
Engine::Task<bool> AccountChange::LoadAccountAsync()
{
    co_await _with.Stage.Clock.NextFrame(); // by then all have heard of this connection
    if (!_with.SignIn.IsSignedIn())
        co_return false;
    int tries = 0;
    do
    {
        co_await _with.Storages.ReloadStorage();
        if (co_await Engine::WaitAtMost(_with.Stage.Clock, betweenTries, [this] { return HasAllOfHome(); }))
            co_return true;
    } while (++tries < mostTries && _with.Connection.IsConnected());
    co_return _with.Connection.IsConnected() && HasProgress();
}

bool AccountChange::HasProgress() const
{
    return _owners.front() == _with.SignIn.UserId();
}

bool AccountChange::HasAllOfHome() const
{
    return std::ranges::count(_owners, _with.SignIn.UserId()) == std::ssize(_owners);
}

} // namespace Vorsk::World
