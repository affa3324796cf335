#pragma once

#include "analytics/events/IEventProducer.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "economy/Device.h"
#include "economy/Registration.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Notifications.h"
#include "engine/base/ScriptedStore.h"
#include "engine/base/Worker.h"
#include "online/IRPCHandler.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

// The server's wallets and levels, without a network.
struct FakeBackend
{
    struct Account
    {
        Online::ConsumablesInventory Wallet;
        Online::LevelProgression Progression;
        Online::PurchaseHistory Purchases;
        std::set<std::string> Receipts;
    };

    virtual ~FakeBackend() = default;
    virtual std::string Answer(std::int64_t user, std::string_view method, const std::string& request,
                               Engine::DateTime now);

    std::map<std::int64_t, Account> Accounts;
    int DeviceCount = 0;
};

// A player's device: the economy as the game builds it, on a scripted clock, connection and store.
class Player final : public Online::IRequestSender,
                     public Online::IConnectionHandler,
                     public Online::ICurrentUser,
                     public Dorvik::Client::IEventProducer
{
public:
    // What else the game is built of comes from the installer.
    Player(FakeBackend& backend, std::int64_t user, Engine::ManualClock& clock, Engine::Installer more = {});

    // The game is closed, or killed, and started again.
    void Restart();
    void Kill();
    // With what this device, or another one, had written.
    void StartFrom(const DevicePreferences& written);

    void GoOnline();
    void GoOffline() { _isConnected = false; }
    void SignInAs(std::int64_t user, bool connects = true);

    void Play(Engine::FrameClock::Duration time);
    // At the same time on both devices.
    static void PlayTogether(Player& one, Player& other, Engine::FrameClock::Duration time);
    // The server knows everything then.
    void Settle();

    template <class T>
    T& Get()
    {
        return _scope->Get<T>();
    }

    enum class Fate
    {
        Answered,
        AnsweredLate,
        LostOnTheWay,
        LostOnTheWayBack
    };
    std::function<Fate()> NextFate = [] { return Fate::Answered; };
    // The first two lots are the unlucky ones.
    static Fate FateOf(int lot)
    {
        return lot == 0 ? Fate::LostOnTheWay : lot == 1 ? Fate::LostOnTheWayBack : Fate::Answered;
    }

    DevicePreferences Preferences;
    Engine::FrameClock GameTime;
    Engine::ScriptedStore Store;
    Engine::ScriptedNotifications Notifications;
    std::vector<std::string> Tracked;

    Engine::Task<> Connect() override { co_return; }
    bool IsConnected() const override { return _isConnected; }
    std::int64_t UserId() const override { return _user; }
    void Submit(std::int64_t id, std::int32_t priority, std::string group,
                Dorvik::Client::Fields fields) override;

private:
    Engine::Task<Online::Result<std::string>> SendTextAsync(std::string_view method,
                                                            std::string request) override;
    void Install(Engine::ContainerBuilder& builder);
    void PlayFrame(Engine::FrameClock::Duration time);

    FakeBackend& _backend;
    const int _seed;
    std::int64_t _user;
    Engine::ManualClock& _clock;
    Engine::Installer _more;
    bool _isConnected = false;
    Engine::Worker _worker;
    std::unique_ptr<Engine::Scope> _scope;
};

} // namespace Vorsk::Shared
