/*
 * Opens the settings from home's button and runs signing in and out behind them. The popups load
 * at the first opening; from then on their events lead back here, and the sign-in manager's event
 * refreshes them. Two task holders prevent overlap: _opening admits one opening at a time,
 * _signingIn one sign-in or sign-out. A sign-in goes through the online check, the token of the
 * chosen source, the binding on the server and, if that leads to another account, a reload of the
 * game.
 */
#include "world/settings/SettingsPopupController.h"

#include "core/Debug.h"
#include "economy/ICurrencyInventory.h"
#include "engine/base/Application.h"
#include "engine/base/PlatformSignIn.h"
#include "online/ISignInManager.h"
#include "online/OnlineEnvironment.h"
#include "people/IUserProfileManager.h"
#include "people/SupportDeskService.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/OpenPopups.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/OnlineCheck.h"
#include "world/settings/AccountChange.h"
#include "world/settings/ChooseProgressView.h"
#include "world/settings/SaveProgressPopupView.h"
#include "world/settings/SettingsPopupView.h"
#include "world/settings/SignInStatusPopupView.h"

#include <cstdint>
#include <utility>

namespace Vorsk::World
{

using Shared::StateLock;
using Shared::Online::SignInResponseCode;
using Shared::Online::SignInSource;

void SettingsPopupController::Start()
{
    _connections.push_back(_with.Button.buttonView->AddListener([this] { Show(); }));
    // Sets the button alone, because ShowSupportNotification needs a view that isn't loaded yet.
    _with.Button.ShowNotification(_with.Support.HasUnreadMessages());
}

void SettingsPopupController::Show()
{
    // A second click during loading is dropped. Otherwise LazyInit could run twice and connect
    // each event twice.
    if (_opening.IsEmpty())
        _opening.Start(ShowAsync());
}

Engine::Task<> SettingsPopupController::ShowAsync()
{
    if (!_view)
        co_await LazyInit();
    const std::string version = _with.Application.Version();
    const std::int64_t player = _with.Profiles.LocalUserId(); // 0 before a server has given one
    // Made anew at each opening, since the id can arrive after the first one.
    _view->SetUserDataLabel(
        player == 0 ? _with.Texts.GetMetaString("Settings_Version", {version})
                    : _with.Texts.GetMetaString(
                          "Settings_Id", {std::to_string(player), _with.Environment.ProviderName, version}));
    _view->Show();
}

Engine::Task<> SettingsPopupController::LazyInit()
{
    const auto view = co_await _with.Popups.LoadAsync<SettingsPopupView>();
    _saveProgressPopupView = co_await _with.Popups.LoadAsync<SaveProgressPopupView>();
    // Set only when both popups are there. If the loading ends early, _view stays empty and the
    // next opening starts over; SignInDataUpdated below uses both.
    _view = view;
    view->Offer(_with.Environment.IsOnline() && _with.Platform.IsOffered(),
                !_with.SupportDesk.Domain.empty());
    SignInDataUpdated();
    ShowSupportNotification(_with.Support.HasUnreadMessages());

    _connections.push_back(view->SupportClicked.Connect([this] { OpenSupport(); }));
    _connections.push_back(view->OnSaveProgressClicked.Connect([this] { SaveProgressClicked(); }));
    _connections.push_back(_with.SignIn.OnSingInDataUpdated.Connect([this] { SignInDataUpdated(); }));
    _connections.push_back(_saveProgressPopupView->OnSignInClicked.Connect([this](SignInSource source)
                                                                           { SignInClicked(source); }));
}

void SettingsPopupController::ShowSupportNotification(bool show)
{
    _view->ShowSupportNotification(show);
    _with.Button.ShowNotification(show);
}

void SettingsPopupController::OpenSupport()
{
    ShowSupportNotification(false);
    _with.Support.Open();
}

void SettingsPopupController::SaveProgressClicked()
{
    _signingIn.End(); // the player has turned away from it
    // An ended sign-in no longer reaches its own refresh, so the waiting look is cleared here.
    SignInDataUpdated();
    _view->Hide();
    _saveProgressPopupView->Show();
}

void SettingsPopupController::SignInDataUpdated()
{
    const Shared::Online::SignInData& data = _with.SignIn.GetSignInData();
    _view->SetSaveProgressStatus(data.IsSignedIn());
    _saveProgressPopupView->SetButtonState(data);
}

void SettingsPopupController::SignInClicked(SignInSource source)
{
    // One task serves all sources, so a click on another source is dropped too. The task lasts
    // until its status popup is done.
    if (!_signingIn.IsEmpty())
        return;
    const bool isSignedIn = _with.SignIn.GetSignInData().IsSourceSignedIn(source);
    _signingIn.Start(isSignedIn ? SignOutAsync(source) : SignInAsync(source));
}

Engine::Task<> SettingsPopupController::SignOutAsync(SignInSource source)
{
    _with.SignIn.SignOut(source);
    const auto status = co_await _with.Popups.LoadAsync<SignInStatusPopupView>();
    status->ToggleSignedOut(source);
    _saveProgressPopupView->Hide();
    co_await status->Show();
}

Engine::Task<> SettingsPopupController::SignInAsync(SignInSource source)
{
    _saveProgressPopupView->SetWaiting(source);
    // Nothing is locked yet, so putting the buttons back is all there is to undo.
    if (!co_await _with.Online.PassAsync())
        co_return SignInDataUpdated();
    const Shared::Online::Result<std::string> token = co_await _with.SignIn.SignInAsync(source);
    // The player can close the popup while the token is on its way. Without a token nothing is
    // left to do in it, so it isn't brought back.
    if (token.Value)
        co_await BringWindowBackAsync();
    // The server may give the device to another account from here on, so the player stays where he is.
    std::optional<Shared::DeferredAction> lock(_with.Input.DisableInput(StateLock::World));
    _saveProgressPopupView->closeButton->Owner().SetActive(false); // it would look as if he could leave
    // Empty stands for failure: no token, or a binding that gave up. An empty optional equals no
    // code, so it skips the reload, shows the error and then returns at the test for Ok.
    std::optional<SignInResponseCode> outcome;
    if (token.Value)
        outcome = co_await BindAsync(source, *token.Value);
    else
        Debug::LogWarning("Could not sign in: " + token.ErrorMessage);
    if (outcome == SignInResponseCode::Found)
        co_await _with.Accounts.ReloadGameWithNewData();
    // The popup stays up through the second binding and the reload, and is put away only now. The
    // reference is empty as long as no conflict has come up.
    if (_chooseProgressView)
        _chooseProgressView->Hide();
    // Released by hand, because as a local it would last to the end of the task and keep the world
    // locked under the popups that follow.
    lock.reset();
    SignInDataUpdated();
    if (!outcome)
        _with.Errors.Show(Shared::ErrorPopupTypes::SomethingWentWrong);
    if (outcome != SignInResponseCode::Ok)
        co_return;
    const auto status = co_await _with.Popups.LoadAsync<SignInStatusPopupView>();
    status->ToggleSignedIn();
    _saveProgressPopupView->Hide();
    co_await status->Show();
}

Engine::Task<> SettingsPopupController::BringWindowBackAsync()
{
    const auto isPlayerBusy = [this]
    {
        return _with.Input.IsAnythingLocked() || _with.Cover.Owner().IsActive() ||
               Shared::IsAnyPopupShown(_with.Cover.Stage().Root());
    };
    // The first test ends the wait at once for a player who never closed the popup. For one who
    // did, it waits until no input is locked, the loading screen is gone and no popup is open, so
    // that it doesn't break into something else.
    co_await _saveProgressPopupView->Clock().WaitUntilAsync(
        [&] { return _saveProgressPopupView->IsShown() || !isPlayerBusy(); });
    _saveProgressPopupView->Show();
}

// Yields the code that SignInAsync acts on, or nothing on failure. The first request passes -1
// where the later ones pass the chosen user's id, and the choice repeats for as long as the answer
// is a conflict. The token is taken by value, so the coroutine keeps its own copy for those
// requests.
Engine::Task<std::optional<SignInResponseCode>> SettingsPopupController::BindAsync(SignInSource source,
                                                                                   std::string token)
{
    auto bound = co_await _with.SignIn.BindAsync(source, token, -1);
    bool hasChosen = false;
    while (bound.Value && bound.Value->code == SignInResponseCode::Conflict)
    {
        // Both profiles[0] and profiles[1] are read below, so a conflict with fewer counts as a
        // failure. Of more than two, only the first two are offered.
        if (bound.Value->profiles.size() < 2)
            co_return std::nullopt;
        // The corrected coins also count in the suggestion that SetData makes when the levels are
        // equal.
        for (Shared::Online::ProfileSummary& profile : bound.Value->profiles)
            if (profile.userId == _with.Profiles.LocalUserId()) // the server may not know his last coins yet
                profile.coins = _with.Inventory.Amount(Shared::Consumable::Coin);
        _chooseProgressView = co_await _with.Popups.LoadAsync<ChooseProgressView>();
        // The first profile goes to the local card and the second to the remote one, by their
        // place in the answer alone.
        _chooseProgressView->SetData(bound.Value->profiles[0], bound.Value->profiles[1]);
        _saveProgressPopupView->Hide();
        // SignInAsync holds the world locked, so the input is opened for this one answer and
        // closed again before the next request.
        std::optional<Shared::DeferredAction> open(_with.Input.EnableInput(StateLock::World));
        const std::int64_t chosen = co_await _chooseProgressView->Show();
        open.reset();
        bound = co_await _with.SignIn.BindAsync(source, token, chosen);
        hasChosen = true;
    }
    if (!bound.Value)
    {
        Debug::LogWarning("Could not bind the account: " + bound.ErrorMessage);
        // In doubt the server may have changed the account all the same, so a new login finds out.
        // The result is still a failure here.
        if (bound.IsInDoubt)
            co_await _with.Accounts.ReloadIfChanged();
        co_return std::nullopt;
    }
    // After a choice the account may be another than the one playing, so Ok is passed on as Found,
    // which makes SignInAsync reload. A conflict followed by Ok thus gives Found, while Ok at the
    // first request stays Ok and leads to the status popup.
    if (hasChosen && bound.Value->code == SignInResponseCode::Ok)
        co_return SignInResponseCode::Found;
    co_return bound.Value->code;
}

} // namespace Vorsk::World
