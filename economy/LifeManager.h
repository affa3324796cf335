#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <string>

namespace Engine
{
struct IClock;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
class IKeyValueStore;
class NotificationScheduler;
struct SharedEngineCallbacks;
} // namespace Vorsk::Core

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IPetYard;

// A level costs a life. There are five at most, and one grows back every half an hour, also while the game is
// closed.
class LifeManager
{
public:
    static constexpr int MaxLives = 5;
    static constexpr std::chrono::minutes RegenTime{30};
    // The longest time of infinite lives that is shown.
    static constexpr std::chrono::days MaxTimeSpan{3};

    LifeManager(const Core::IDateTimeProvider& dateTimeProvider, const Engine::IClock& clock,
                Core::IKeyValueStore& preferences, Dorvik::Events::Meta& tracking,
                Core::NotificationScheduler& reminders, const Core::SharedEngineCallbacks& callbacks);

    int Life() const;
    void SetLife(int life);
    bool HasMaxLives() const { return Life() >= MaxLives; }
    bool HasLives() const { return InfiniteLives || Life() > 0; }
    // False when there is none.
    bool TakeLife();

    // Until the next one; 0 when none grows.
    Engine::DateTime::Duration RemainingRegenTime() const;
    // Grants what has grown since the last time.
    void CheckGenerateLife();
    // When all are back; nothing to wait for with five.
    std::optional<Engine::DateTime> FullAt() const;

    bool InfiniteLives = false;
    Engine::Event<> OnLifeChanged;

private:
    std::optional<Engine::DateTime::Duration> Elapsed() const;
    void StartRegenerationAt(Engine::DateTime start);

    const Core::IDateTimeProvider& _dateTimeProvider;
    const Engine::IClock& _clock;
    Core::IKeyValueStore& _preferences;
    Dorvik::Events::Meta& _tracking;
    const std::string _bootId;
    Engine::Connection _focusLost;
    Engine::Connection _focusGained;
};

// Lives have no end while the wallet says so, and while the yard is full. A full yard stops the wallet's
// clock.
class InfiniteLifeManager final : public Engine::IStartable
{
public:
    InfiniteLifeManager(LifeManager& lives, ICurrencyInventory& inventory, IPetYard& yard);

    void Start() override;

private:
    void MaybeUpdateInfiniteState();

    LifeManager& _lives;
    ICurrencyInventory& _inventory;
    IPetYard& _yard;
    Engine::Connection _currencyChanged;
    Engine::Connection _yardChanged;
};

} // namespace Vorsk::Shared
