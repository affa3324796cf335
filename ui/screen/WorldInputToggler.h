#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/EventSystem.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <utility>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{

// Who keeps the player from touching the world. Each is a bit.
enum class StateLock : std::int32_t
{
    None = 0,
    Home = 1,
    World = 2,
    WorldBanner = 4,
    WorldEntry = 8,
    Social = 16,
    PetLock = 32,
    Reward = 64,
    Tutorial = 128
};

constexpr StateLock operator|(StateLock a, StateLock b)
{
    return static_cast<StateLock>(static_cast<std::int32_t>(a) | static_cast<std::int32_t>(b));
}

// Runs an action when it ends.
class [[nodiscard]] DeferredAction
{
public:
    explicit DeferredAction(std::function<void()> action)
        : _action(std::move(action))
    {
    }
    DeferredAction(DeferredAction&& other) noexcept
        : _action(std::exchange(other._action, nullptr))
    {
    }
    ~DeferredAction()
    {
        if (_action)
            _action();
    }

private:
    std::function<void()> _action;
};

// Keeps the player's fingers off the world while it plays something by itself. Input is on again when the
// last lock is gone. Locks are not counted: two holders of the same one share it, and the first who lets go
// opens it for both.
class WorldInputToggler
{
public:
    explicit WorldInputToggler(Engine::Stage& stage)
        : _stage(stage)
    {
    }
    // Nothing that is locked here stays so for the next scene.
    ~WorldInputToggler() { ToggleWorldInput(true); }
    WorldInputToggler(const WorldInputToggler&) = delete;
    WorldInputToggler& operator=(const WorldInputToggler&) = delete;

    // The camera that the player pushes around follows it.
    Engine::Event<bool> SnappingInputToggled;

    // False locks.
    void ToggleInput(StateLock state, bool value);
    DeferredAction DisableInput(StateLock state);
    // For what the player may touch while somebody else holds the lock. It does nothing when nobody does. The
    // lock is back when the last who has lifted it is done, unless its holder has let go meanwhile.
    DeferredAction EnableInput(StateLock state);

    bool IsLocked(StateLock state) const { return (Bits(state) & ~_stateLock) == 0; }
    bool IsAnythingLocked() const { return _stateLock != 0; }

    // Whatever is locked.
    void ToggleWorldInput(bool state);
    void ToggleSnappingInput(bool state) { SnappingInputToggled.Raise(state); }
    // Input stays as it is.
    void ClearAllStates()
    {
        _stateLock = 0;
        _lifts.clear();
    }

private:
    static constexpr std::int32_t Bits(StateLock state) { return static_cast<std::int32_t>(state); }

    Engine::Stage& _stage;
    std::int32_t _stateLock = 0;
    std::map<StateLock, std::shared_ptr<int>> _lifts; // how many scopes of EnableInput share each
    Engine::Ref<Engine::EventSystem> _eventSystem;
};

} // namespace Vorsk::Shared
