#pragma once

#include "analytics/SessionInfoTracker.h"
#include "analytics/events/IEventProducer.h"
#include "engine/base/Application.h"
#include "engine/base/Device.h"
#include "online/IRPCHandler.h"
#include "online/ISignInService.h"

#include <string>
#include <utility>
#include <vector>

// What analytics see of a player and their device, and a record of what they report.
namespace Vorsk::Tests
{

class ScriptedSignIn final : public Shared::Online::ISignInService
{
public:
    void SignInAs(std::int64_t user)
    {
        _login.userId = user;
        OnNewSignIn.Raise(false, false);
    }

    bool IsSignedIn() const override { return _login.userId != 0; }
    std::int64_t UserId() const override { return _login.userId; }
    const Shared::Online::LoginResponse& Login() const override { return _login; }
    Engine::Task<Shared::Online::Result<Shared::Online::LoginResponse>> SignIn() override
    {
        co_return Shared::Online::Result<Shared::Online::LoginResponse>::Success(_login);
    }
    void SignOut() override { _login = {}; }
    void ResetUserId() override { _login = {}; }
    Engine::Task<Shared::Online::Result<Shared::Online::BindResponse>>
    Bind(Shared::Online::SignInSource, std::string, std::int64_t) override
    {
        co_return Shared::Online::Result<Shared::Online::BindResponse>::Error("There is no backend");
    }

private:
    Shared::Online::LoginResponse _login;
};

// Calls fail while it is offline.
class ScriptedBackend final : public Shared::Online::IConnectionHandler, public Shared::Online::IRequestSender
{
public:
    void GoOnline()
    {
        _isConnected = true;
        OnConnected.Raise();
    }
    void GoOffline() { _isConnected = false; }

    Engine::Task<> Connect() override { co_return; }
    bool IsConnected() const override { return _isConnected; }

    std::vector<std::string> Calls;
    Shared::Online::NotificationHandlerRegistry Notifications;
    Shared::Online::IRPCHandler Rpc{*this, Notifications};

private:
    Engine::Task<Shared::Online::Result<std::string>> SendTextAsync(std::string_view method,
                                                                    std::string request) override
    {
        if (!_isConnected)
            co_return Shared::Online::Result<std::string>::Error("Offline");
        Calls.push_back(std::string(method) + " " + request);
        co_return Shared::Online::Result<std::string>::Success("{}");
    }

    bool _isConnected = false;
};

struct ScriptedApplication final : Engine::IApplication
{
    std::string Version() const override { return "1.24.3"; }
    std::string DeviceModel() const override { return "Phone 3"; }
    std::string DeviceId() const override { return "device"; }
    bool OpenLink(const std::string&) override { return true; }
    void Quit() override {}
};

inline Engine::ScriptedDevice SomePhone()
{
    Engine::ScriptedDevice phone;
    phone.Told = {
        .Brand = "Brand", .Platform = "Android", .OperatingSystem = "Android 14", .MemoryMegabytes = 4096};
    phone.Charge.Level = 0.5f;
    return phone;
}

struct EnglishOnAGoodPhone final : Shared::ISessionDetails
{
    std::string Language() const override { return "en"; }
    std::string DeviceTier() const override { return "Standard"; }
};

// "Meta 11: newAmount=4 amount=-1 reason=play"
struct ReportedTexts final : Dorvik::Client::IEventProducer
{
    void Submit(std::int64_t id, std::int32_t, std::string group, Dorvik::Client::Fields fields) override
    {
        std::string text = std::move(group) + " " + std::to_string(id) + ":";
        for (const auto& [name, value] : fields)
            text += " " + name + "=" + TextOf(value).value_or("none");
        Events.push_back(std::move(text));
    }

    std::vector<std::string> Events;
};

} // namespace Vorsk::Tests
