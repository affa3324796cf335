#pragma once

#include "economy/LifeManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Preferences.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <string>

namespace Vorsk::Tests
{

// The lives that a phone's player has lost, counted apart from the game by when all are back: each that is
// taken moves it by half an hour. It stands in the phone's preferences, so a kill takes it back too.
class MissingLives
{
public:
    MissingLives(Engine::IPreferences& preferences, const Engine::IClock& clock)
        : _preferences(preferences)
        , _clock(clock)
    {
    }

    int Count() const { return CountAt(_clock.Monotonic()); }

    void Return(int count)
    {
        const int missing = Count();
        const auto now = static_cast<std::int32_t>(_clock.Monotonic() / std::chrono::seconds(1));
        const std::int32_t full = missing > 0 ? _preferences.GetInt(fullKey) : now;
        _preferences.SetInt(fullKey, missing <= count ? 0 : full - count * halfHour);
    }

    // Empty when the game counts the same. It keeps whole seconds, so each life may come a second early.
    std::string Compare(Shared::LifeManager& lives) const
    {
        lives.CheckGenerateLife();
        const int missing = Shared::LifeManager::MaxLives - lives.Life();
        constexpr std::chrono::seconds early(Shared::LifeManager::MaxLives);
        return missing <= CountAt(_clock.Monotonic() - std::chrono::seconds(1)) &&
                       missing >= CountAt(_clock.Monotonic() + early)
                   ? ""
                   : "The player has " + std::to_string(lives.Life()) + " lives, and " +
                         std::to_string(Count()) + " are missing";
    }

private:
    int CountAt(std::chrono::nanoseconds now) const
    {
        const std::int64_t missing =
            _preferences.GetInt(fullKey) * std::int64_t{1'000} - now / std::chrono::milliseconds(1);
        constexpr std::int64_t time = halfHour * 1'000;
        return static_cast<int>(std::max<std::int64_t>((missing + time - 1) / time, 0));
    }

    static constexpr std::int32_t halfHour = 30 * 60;
    static constexpr auto fullKey = "Life Full"; // in seconds of the life

    Engine::IPreferences& _preferences;
    const Engine::IClock& _clock;
};

} // namespace Vorsk::Tests
