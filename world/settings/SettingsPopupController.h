#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"
#include "online/SignInRecords.h"
#include "online/SignInSource.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class IApplication;
struct PlatformSignIn;
} // namespace Engine

namespace Vorsk::Shared
{
class ErrorPopupView;
class ICurrencyInventory;
class ISupportService;
class IUserProfileManager;
class LazyPrefabLoader;
class LoadingScreen;
class LocalizationUtil;
struct SupportSettings;
class WorldInputToggler;

namespace Online
{
class ISignInManager;
struct OnlineEnvironment;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class AccountChange;
class ChooseProgressView;
class HomeSettingsButtonView;
class OnlineCheck;
class SaveProgressPopupView;
class SettingsPopupView;

// Opens the settings when their button is touched, and from there the support desk and the player's accounts.
class SettingsPopupController final : public Engine::IStartable
{
public:
    struct Parties
    {
        HomeSettingsButtonView& Button;
        Shared::LazyPrefabLoader& Popups;
        const Shared::IUserProfileManager& Profiles;
        const Shared::ICurrencyInventory& Inventory;
        const Shared::Online::OnlineEnvironment& Environment;
        const Engine::IApplication& Application;
        const Shared::LocalizationUtil& Texts;
        const Engine::PlatformSignIn& Platform;
        Shared::Online::ISignInManager& SignIn;
        AccountChange& Accounts;
        Shared::ISupportService& Support;
        const Shared::SupportSettings& SupportDesk;
        const OnlineCheck& Online;
        Shared::ErrorPopupView& Errors;
        Shared::WorldInputToggler& Input;
        const Shared::LoadingScreen& Cover;
    };

    explicit SettingsPopupController(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;
    void Show();

private:
    Engine::Task<> ShowAsync();
    Engine::Task<> LazyInit();
    void ShowSupportNotification(bool show);
    void OpenSupport();

    void SaveProgressClicked();
    void SignInDataUpdated();
    void SignInClicked(Shared::Online::SignInSource source);
    Engine::Task<> SignOutAsync(Shared::Online::SignInSource source);
    Engine::Task<> SignInAsync(Shared::Online::SignInSource source);
    // He may have closed the window before the platform asked him. It shows that the server is being asked.
    Engine::Task<> BringWindowBackAsync();
    // "Found" when the game has to be loaded anew, also for the account that the player has chosen to keep.
    // Nothing when it has failed.
    Engine::Task<std::optional<Shared::Online::SignInResponseCode>>
    BindAsync(Shared::Online::SignInSource source, std::string token);

    const Parties _with;
    // Once they have been opened.
    Engine::Ref<SettingsPopupView> _view;
    Engine::Ref<SaveProgressPopupView> _saveProgressPopupView;
    Engine::Ref<ChooseProgressView> _chooseProgressView;
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _opening;
    Engine::TaskScope _signingIn;
};

} // namespace Vorsk::World
