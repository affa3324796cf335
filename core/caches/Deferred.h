#pragma once

#include "core/Debug.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/Task.h"

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

namespace Vorsk::Shared
{

// A value that is known now, or as an older copy, or not yet, and may be replaced once by a fresh one.
template <class TKey, class TValue>
class IDeferred
{
public:
    using Action = std::function<void(const TKey&, const std::optional<TValue>&)>;

    virtual ~IDeferred() = default;

    // Calls the action with what is known now, and again with the fresh value for as long as the connection
    // lives.
    virtual Engine::Connection Then(Action action) = 0;
    // The final value.
    virtual Engine::Task<std::optional<TValue>> Result() = 0;
    virtual const std::optional<TValue>& CurrentValue() const = 0;
};

template <class TKey, class TValue>
using DeferredPtr = std::shared_ptr<IDeferred<TKey, TValue>>;

// Still waits for the fresh value.
template <class TKey, class TValue>
class Deferred final : public IDeferred<TKey, TValue>
{
public:
    using typename IDeferred<TKey, TValue>::Action;

    Deferred(TKey key, std::optional<TValue> value)
        : _key(std::move(key))
        , _value(std::move(value))
    {
    }

    Engine::Connection Then(Action action) override
    {
        Engine::Connection connection = _onDataUpdated.Connect(
            [action](const TKey& key, const std::optional<TValue>& value) { Call(action, key, value); });
        if (_value)
            action(_key, _value);
        return connection;
    }

    Engine::Task<std::optional<TValue>> Result() override { co_return co_await _completion; }
    const std::optional<TValue>& CurrentValue() const override { return _value; }

    // The actions run first, then those who await the result.
    void DataUpdated(std::optional<TValue> value)
    {
        _value = std::move(value);
        auto actions = std::exchange(_onDataUpdated, {}); // each gets one update
        actions.Raise(_key, _value);
        _completion.Complete(_value);
    }

private:
    // Whoever fails keeps nobody else from hearing of the value.
    static void Call(const Action& action, const TKey& key, const std::optional<TValue>& value)
    {
        try
        {
            action(key, value);
        }
        catch (...)
        {
            Debug::LogError("An action failed on a loaded value: " +
                            Engine::Describe(std::current_exception()));
        }
    }

    TKey _key;
    std::optional<TValue> _value;
    Engine::Event<const TKey&, const std::optional<TValue>&> _onDataUpdated;
    Engine::Completion<std::optional<TValue>> _completion;
};

// Known from the start.
template <class TKey, class TValue>
class Direct final : public IDeferred<TKey, TValue>
{
public:
    using typename IDeferred<TKey, TValue>::Action;

    Direct(TKey key, std::optional<TValue> value)
        : _key(std::move(key))
        , _value(std::move(value))
    {
    }

    Engine::Connection Then(Action action) override
    {
        action(_key, _value);
        return {};
    }

    Engine::Task<std::optional<TValue>> Result() override { co_return _value; }
    const std::optional<TValue>& CurrentValue() const override { return _value; }

private:
    TKey _key;
    std::optional<TValue> _value;
};

} // namespace Vorsk::Shared
