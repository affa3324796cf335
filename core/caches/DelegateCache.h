/*
 * Turns up to three functions into an ICache. Single reads go to the read function, batches to the
 * batch function or else key by key to the read function, and saves to the write function if there
 * is one. Calls change nothing in the object, so they need no order.
 */
#pragma once

#include "core/caches/Cache.h"

#include <functional>
#include <utility>

namespace Vorsk::Shared
{

// The bottom of a stack of caches: asks its owner's functions and keeps nothing. Only reading is required.
template <class TKey, class TValue>
class DelegateCache final : public ICache<TKey, TValue>
{
public:
    using typename ICache<TKey, TValue>::Value;
    using typename ICache<TKey, TValue>::Values;
    using ReadThrough = std::function<Engine::Task<Value>(TKey)>;
    using WriteThrough = std::function<Engine::Task<>(TKey, Value)>;
    using BatchReadThrough = std::function<Engine::Task<Values>(std::vector<TKey>)>;

    explicit DelegateCache(ReadThrough readThrough, WriteThrough writeThrough = {},
                           BatchReadThrough batchReadThrough = {})
        : _readThrough(std::move(readThrough))
        , _writeThrough(std::move(writeThrough))
        , _batchReadThrough(std::move(batchReadThrough))
    {
    }

    Engine::Task<Value> Load(TKey key) override { return _readThrough(std::move(key)); }

    Engine::Task<Values> BatchLoad(std::vector<TKey> keys) override
    {
        return _batchReadThrough ? _batchReadThrough(std::move(keys))
                                 : LoadEach(_readThrough, std::move(keys));
    }

    Engine::Task<> Save(TKey key, Value value) override
    {
        if (_writeThrough)
            return _writeThrough(std::move(key), std::move(value));
        return Done();
    }

    Engine::Task<> Invalidate(TKey) override { return Done(); }

private:
    static Engine::Task<> Done() { co_return; }

    // Static and with both parameters by value: the coroutine holds them in its own frame, so the
    // loop can outlive the cache.
    static Engine::Task<Values> LoadEach(ReadThrough readThrough, std::vector<TKey> keys)
    {
        Values values;
        // One load at a time: keys a, b, a cost three loads and leave two entries. A key without a
        // value gets an empty entry.
        for (const TKey& key : keys)
            values[key] = co_await readThrough(key);
        co_return values;
    }

    ReadThrough _readThrough;
    WriteThrough _writeThrough;
    BatchReadThrough _batchReadThrough;
};

} // namespace Vorsk::Shared
