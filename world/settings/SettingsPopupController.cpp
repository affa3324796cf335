#include "world/settings/SettingsPopupController.h"

#include "engine/base/Application.h"
#include "online/OnlineEnvironment.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/LazyPrefab.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/settings/SettingsPopupView.h"

#include <string>

namespace Vorsk::World
{

void SettingsPopupController::Start()
{
    _clicked = _with.Button.buttonView->AddListener([this] { Show(); });
}

void SettingsPopupController::Show()
{
    if (_opening.IsEmpty())
        _opening.Start(ShowAsync());
}

Engine::Task<> SettingsPopupController::ShowAsync()
{
    if (!_view)
        co_await LazyInit();
    _view->Show();
}

Engine::Task<> SettingsPopupController::LazyInit()
{
    const auto view = co_await _with.Popups.LoadAsync<SettingsPopupView>();
    view->SetUserDataLabel(_with.Texts.GetMetaString(
        "Settings_Id", {std::to_string(_with.Profiles.LocalUserId()), _with.Environment.ProviderName,
                        _with.Application.Version()}));
    _view = view;
}

} // namespace Vorsk::World
