#pragma once

#include "core/caches/AgingItems.h"
#include "core/caches/Cache.h"

#include <utility>

namespace Vorsk::Shared
{

// Answers from memory while a value is fresh and asks the cache behind it for all others. That nobody has a
// value is remembered like a value.
// Nothing in the game uses this.
template <class TKey, class TValue>
class ExpiringCache final : public ICache<TKey, TValue>
{
public:
    using typename ICache<TKey, TValue>::Value;
    using typename ICache<TKey, TValue>::Values;

    ExpiringCache(ICache<TKey, TValue>& backingCache, int maxItems, std::chrono::milliseconds maxItemAge,
                  TimeProvider now = Engine::DateTime::Now)
        : _backingCache(backingCache)
        , _items(std::make_unique<DictionaryKeyValueStorage<TKey, CacheItem<Value>>>(), maxItems, maxItemAge,
                 std::move(now))
    {
    }

    // Null unless there is a fresh answer, which may be that there is no value.
    const Value* TryLoadLocal(const TKey& key) const { return _items.FindFresh(key); }

    Engine::Task<Value> Load(TKey key) override
    {
        if (const Value* value = TryLoadLocal(key))
            co_return *value;
        Value value = co_await _backingCache.Load(key);
        _items.Set(key, value);
        co_return value;
    }

    Engine::Task<Values> BatchLoad(std::vector<TKey> keys) override
    {
        Values values;
        if (keys.size() == 1)
        {
            values[keys[0]] = co_await Load(keys[0]);
            co_return values;
        }

        std::vector<TKey> others;
        for (const TKey& key : keys)
        {
            if (const Value* value = TryLoadLocal(key))
                values[key] = *value;
            else
                others.push_back(key);
        }
        if (others.empty())
            co_return values;

        const Values refreshed = co_await _backingCache.BatchLoad(others);
        for (const auto& [key, value] : refreshed)
        {
            _items.Set(key, value);
            values[key] = value;
        }
        for (const TKey& key : others)
            if (!refreshed.contains(key))
                _items.Set(key, {});
        co_return values;
    }

    Engine::Task<> Save(TKey key, Value value) override
    {
        _items.Set(key, value);
        return _backingCache.Save(std::move(key), std::move(value));
    }

    Engine::Task<> Invalidate(TKey key) override
    {
        _items.Remove(key);
        return _backingCache.Invalidate(std::move(key));
    }

private:
    ICache<TKey, TValue>& _backingCache;
    AgingItems<TKey, Value> _items;
};

} // namespace Vorsk::Shared
