#pragma once

#include "core/KeyValueStore.h"
#include "core/caches/Cache.h"
#include "engine/base/Json.h"

#include <sstream>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

// The preferences as a cache: each value is stored as JSON under the text of its key.
// Nothing in the game uses this.
template <class TKey, class TValue>
class KeyValueStoreCacheAdapter final : public ICache<TKey, TValue>
{
public:
    using typename ICache<TKey, TValue>::Value;
    using typename ICache<TKey, TValue>::Values;

    explicit KeyValueStoreCacheAdapter(Core::IKeyValueStore& keyValueStore)
        : _keyValueStore(keyValueStore)
    {
    }

    // Absent when nothing is stored.
    Value TryLoadLocal(const TKey& key) const
    {
        const std::string json = _keyValueStore.GetString(StoreKey(key), "");
        return json.empty() ? Value{} : Engine::FromJson<Value>(json);
    }

    // A new value when nothing is stored.
    Engine::Task<Value> Load(TKey key) override
    {
        Value value = TryLoadLocal(key);
        co_return value ? std::move(value) : Value(TValue{});
    }

    Engine::Task<Values> BatchLoad(std::vector<TKey> keys) override
    {
        Values values;
        for (const TKey& key : keys)
            if (Value value = TryLoadLocal(key))
                values[key] = std::move(value);
        co_return values;
    }

    Engine::Task<> Save(TKey key, Value value) override
    {
        _keyValueStore.SetString(StoreKey(key), Engine::ToJson(value));
        co_return;
    }

    Engine::Task<> Invalidate(TKey key) override
    {
        _keyValueStore.SetString(StoreKey(key), "");
        co_return;
    }

private:
    static std::string StoreKey(const TKey& key)
    {
        std::ostringstream text;
        text << key;
        return text.str();
    }

    Core::IKeyValueStore& _keyValueStore;
};

} // namespace Vorsk::Shared
