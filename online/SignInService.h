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
    struct Parties
    {
        const OnlineEnvironment& Environment;
        Core::IKeyValueStore& KeyValueStore;
        Engine::ISecretStore& Secrets;
        Dorvik::Client::ISessionIdProvider& SessionIdProvider;
        CookieManager& Cookies;
        DeviceIdProvider& DeviceIds;
        const Core::IDateTimeProvider& Dates;
        const Engine::IApplication& Application;
        Engine::IHttpClient& Http;
        Engine::FrameClock& Clock;
    };

    explicit SignInService(const Parties& parties);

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
    void StoreSecret(std::string_view name, std::string_view secret);
    void Accept(LoginResponse login);
    Engine::HttpRequest Post(const std::string& url, std::string json) const;

    const Parties _with;
    LoginResponse _login;
    std::int64_t _userId = 0;
    int _signOuts = 0;
};

} // namespace Vorsk::Shared::Online
