#include "online/SignInManager.h"

#include "core/Debug.h"
#include "core/KeyValueStore.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Timeout.h"
#include "online/ISignInService.h"

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

#include <chrono>
#include <utility>

namespace Vorsk::Shared::Online
{

namespace
{
const Engine::SignInAnswer failed{.Error = "Error"};

// The identity whose link is open, and who has begun it.
constexpr auto boundSourceKey = "BoundSource";
constexpr auto boundByKey = "BoundBy";
constexpr auto canReturnKey = "BoundCanReturn"; // to the account that has begun it

// Whether the server may have given the device to another account, which the next login brings.
bool MayHaveMoved(const Result<BindResponse>& answer, bool hasChosen)
{
    if (!answer.Value)
        return answer.IsInDoubt;
    return answer.Value->code == SignInResponseCode::Found ||
           (hasChosen && answer.Value->code == SignInResponseCode::Ok);
}
} // namespace

SignInManager::SignInManager(IMutableStorage<SignInData>& storage, ISignInService& signInService,
                             const Engine::PlatformSignIn& platform, Engine::FrameClock& clock,
                             Core::IKeyValueStore& keyValueStore)
    : _storage(storage)
    , _signInService(signInService)
    , _platform(platform)
    , _clock(clock)
    , _keyValueStore(keyValueStore)
{
    LoadOrReset(_storage);
    LinkFoundAccount(); // if the last run was killed on the way
    if (_keyValueStore.GetInt(boundSourceKey, 0) != 0)
        _signInService.SignOut(); // or he would play on in an account that the device may have lost
    _loggedIn = _signInService.OnNewSignIn.Connect(
        [this](bool, bool)
        {
            LinkFoundAccount();
            if (!_isBinding)
                _keyValueStore.SetInt(boundSourceKey, 0);
        });
    if (_platform.Facebook)
        _gameHidden = _platform.Facebook->OnGameHidden.Connect([this](bool isHidden)
                                                               { _clock.TimeScale = isHidden ? 0 : 1; });
}

void SignInManager::LinkFoundAccount()
{
    const auto source = static_cast<SignInSource>(_keyValueStore.GetInt(boundSourceKey, 0));
    const std::string left = _keyValueStore.GetString(boundByKey, "");
    if (source == SignInSource::None || left == std::to_string(_signInService.UserId()))
        return;
    _keyValueStore.SetInt(boundSourceKey, 0);
    if (_keyValueStore.GetInt(canReturnKey, 1) == 0)
        _keyValueStore.SetString(givenUpAccountKey, left);
    LoadOrReset(_storage);
    _storage.Data().SignIn(source);
    SaveAndTell();
}

Engine::Task<Result<std::string>> SignInManager::SignInAsync(SignInSource source)
{
    Engine::SignInAnswer answer = failed;
    if (source == SignInSource::Google && _platform.Google)
        answer = co_await SignInWithGoogleAsync();
    else if (source == SignInSource::Apple && _platform.Apple)
        answer = co_await _platform.Apple->SignInAsync();
    else if (source == SignInSource::Meta && _platform.Facebook)
        answer = co_await SignInWithFacebookAsync();
    else if (source == SignInSource::Editor)
        answer = {.Token = to_string(boost::uuids::random_generator()())};
    else
        Debug::LogWarning("This device offers no sign-in with \"" + std::string(NamesOf(source).Text) +
                          "\".");
    if (answer.Error.empty() && answer.Token.empty())
        answer = failed;
    co_return answer.Error.empty() ? Result<std::string>::Success(std::move(answer.Token))
                                   : Result<std::string>::Error(std::move(answer.Error));
}

Engine::Task<Engine::SignInAnswer> SignInManager::SignInWithGoogleAsync()
{
    try
    {
        // Of the game's time, which stands still while another window lets the player choose his account.
        co_return co_await Engine::WithTimeout(_clock, std::chrono::seconds(5),
                                               _platform.Google->SignInAsync());
    }
    catch (const Engine::TimeoutError&)
    {
        co_return failed;
    }
}

Engine::Task<Engine::SignInAnswer> SignInManager::SignInWithFacebookAsync()
{
    Engine::IFacebookSignIn& facebook = *_platform.Facebook;
    if (!facebook.IsInitialised())
        co_await facebook.InitialiseAsync();
    if (!facebook.IsInitialised())
        co_return failed;
    facebook.ActivateApp();
    const Engine::SignInAnswer answer = co_await facebook.SignInAsync("public_profile");
    co_return answer.Error.empty() ? answer : failed;
}

Engine::Task<Result<BindResponse>> SignInManager::BindAsync(SignInSource source, std::string token,
                                                            std::int64_t selectedProfile)
{
    _keyValueStore.SetInt(boundSourceKey, static_cast<std::int32_t>(source));
    _keyValueStore.SetString(boundByKey, std::to_string(_signInService.UserId()));
    _keyValueStore.SetInt(canReturnKey, _storage.Data().CanBeFoundAgain() ? 1 : 0);
    _isBinding = true;
    co_await _keyValueStore.SaveAtOnceAsync(); // before the server hears of it
    Result<BindResponse> result = co_await _signInService.Bind(source, std::move(token), selectedProfile);
    _isBinding = false;
    if (!MayHaveMoved(result, selectedProfile != -1))
        _keyValueStore.SetInt(boundSourceKey, 0);
    if (result.Value &&
        (result.Value->code == SignInResponseCode::Ok || result.Value->code == SignInResponseCode::Found))
    {
        _storage.Data().SignIn(source);
        SaveAndTell();
    }
    co_return result;
}

void SignInManager::SignOut(SignInSource source)
{
    _storage.Data().SignOut(source);
    SaveAndTell();
}

void SignInManager::SaveAndTell()
{
    _storage.Save();
    _saves.Start(_keyValueStore.SaveAtOnceAsync());
    OnSingInDataUpdated.Raise();
}

} // namespace Vorsk::Shared::Online
