#pragma once

#include "online/ISignInService.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine
{
class FrameClock;
class IApplication;
class IHttpClient;
class ISecretStore;
struct HttpRequest;
} // namespace Engine

namespace Vorsk::Core
{
class IDateTimeProvider;
class IKeyValueStore;
} // namespace Vorsk::Core

namespace Vorsk::Dorvik::Client
{
class ISessionIdProvider;
}

namespace Vorsk::Shared::Online
{

class CookieManager;
class DeviceIdProvider;
struct OnlineEnvironment;

// Signs the device in over HTTPS. The login outlives the run, among the secrets of the platform.
class SignInService final : public ISignInService
{
public:
    SignInService(const OnlineEnvironment& environment, Core::IKeyValueStore& keyValueStore,
                  Engine::ISecretStore& secrets, Dorvik::Client::ISessionIdProvider& sessionIdProvider,
                  CookieManager& cookieManager, DeviceIdProvider& deviceIdProvider,
                  const Core::IDateTimeProvider& dateTimeProvider, const Engine::IApplication& application,
                  Engine::IHttpClient& http, Engine::FrameClock& clock);

    bool IsSignedIn() const override { return !_login.token.empty(); }
    const LoginResponse& Login() const override { return _login; }
    std::int64_t UserId() const override { return _userId; }

    Engine::Task<Result<LoginResponse>> SignIn() override;
    void SignOut() override;
    void ResetUserId() override { _userId = 0; }
    Engine::Task<Result<BindResponse>> Bind(SignInSource source, std::string token,
                                            std::int64_t selectedProfile) override;

private:
    void RestoreLogin();
    void StoreLogin(std::string_view json);
    void Accept(LoginResponse login);
    Engine::HttpRequest Post(const std::string& url, std::string json) const;

    const OnlineEnvironment& _environment;
    Core::IKeyValueStore& _keyValueStore;
    Engine::ISecretStore& _secrets;
    Dorvik::Client::ISessionIdProvider& _sessionIdProvider;
    CookieManager& _cookieManager;
    DeviceIdProvider& _deviceIdProvider;
    const Core::IDateTimeProvider& _dateTimeProvider;
    const Engine::IApplication& _application;
    Engine::IHttpClient& _http;
    Engine::FrameClock& _clock;
    LoginResponse _login;
    std::int64_t _userId = 0;
};

} // namespace Vorsk::Shared::Online
