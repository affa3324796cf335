#pragma once

#include "core/caches/Cache.h"
#include "engine/base/TaskScope.h"

#include <memory>
#include <utility>

namespace Vorsk::Shared
{

// Two caches as one. The first is always asked first and waited for; what is only passed on runs by itself.
// Nothing in the game uses this.
template <class TKey, class TValue>
class ChainedCache final : public ICache<TKey, TValue>
{
public:
    using typename ICache<TKey, TValue>::Value;
    using typename ICache<TKey, TValue>::Values;
    using Cache = ICache<TKey, TValue>;

    // With read-through, the second answers what the first can't, and the first keeps a copy. With
    // write-through, saves and invalidations reach the second.
    ChainedCache(Cache& first, Cache& second, bool readThrough, bool writeThrough)
        : _first(first)
        , _second(second)
        , _readThrough(readThrough)
        , _writeThrough(writeThrough)
    {
    }

    Engine::Task<Value> Load(TKey key) override
    {
        Value value = co_await _first.Load(key);
        if (value || !_readThrough)
            co_return value;
        value = co_await _second.Load(key);
        if (value)
            _passedOn.Start(_first.Save(key, value));
        co_return value;
    }

    Engine::Task<Values> BatchLoad(std::vector<TKey> keys) override
    {
        Values values = co_await _first.BatchLoad(keys);
        if (!_readThrough || values.size() == keys.size())
            co_return values;
        std::erase_if(keys, [&](const TKey& key) { return values.contains(key); });
        const Values others = co_await _second.BatchLoad(std::move(keys));
        for (const auto& [key, value] : others)
        {
            _passedOn.Start(_first.Save(key, value));
            values[key] = value;
        }
        co_return values;
    }

    Engine::Task<> Save(TKey key, Value value) override
    {
        co_await _first.Save(key, value);
        if (_writeThrough)
            _passedOn.Start(_second.Save(key, value));
    }

    Engine::Task<> Invalidate(TKey key) override
    {
        co_await _first.Invalidate(key);
        if (_writeThrough)
            _passedOn.Start(_second.Invalidate(key));
    }

private:
    Cache& _first;
    Cache& _second;
    bool _readThrough;
    bool _writeThrough;
    Engine::TaskScope _passedOn;
};

// Ways to put one cache in front of another.
namespace ChainedCacheExtension
{

template <class TKey, class TValue>
ChainedCache<TKey, TValue> Chain(ICache<TKey, TValue>& first, ICache<TKey, TValue>& second)
{
    return {first, second, true, true};
}

template <class TKey, class TValue>
ChainedCache<TKey, TValue> ReadThrough(ICache<TKey, TValue>& first, ICache<TKey, TValue>& second)
{
    return {first, second, true, false};
}

template <class TKey, class TValue>
ChainedCache<TKey, TValue> WriteThrough(ICache<TKey, TValue>& first, ICache<TKey, TValue>& second)
{
    return {first, second, false, true};
}

} // namespace ChainedCacheExtension

} // namespace Vorsk::Shared
