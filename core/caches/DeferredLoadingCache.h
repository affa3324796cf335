#pragma once

#include "core/Debug.h"
#include "core/caches/AgingItems.h"
#include "core/caches/Cache.h"
#include "engine/base/Log.h"
#include "engine/base/TaskScope.h"

#include <exception>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// Keeps records that are slow to fetch, such as other players' profiles, and always answers at once: with the
// fresh value, or with the older copy, or with nothing, and then again when the cache behind it has answered.
// All who ask for a key meanwhile share one load.
template <class TKey, class TValue>
class DeferredLoadingCache final : public IDeferredCache<TKey, TValue>
{
public:
    using Storage = IKeyValueStorage<TKey, CacheItem<TValue>>;

    DeferredLoadingCache(std::unique_ptr<ICache<TKey, TValue>> backingCache, int maxItems,
                         Engine::DateTime::Duration maxItemAge, TimeProvider now = Engine::DateTime::UtcNow,
                         std::unique_ptr<Storage> storage =
                             std::make_unique<DictionaryKeyValueStorage<TKey, CacheItem<TValue>>>())
        : _backingCache(std::move(backingCache))
        , _items(std::move(storage), maxItems, maxItemAge, std::move(now))
    {
    }

    DeferredPtr<TKey, TValue> Load(const TKey& key) override
    {
        if (const TValue* fresh = _items.FindFresh(key))
            return std::make_shared<Direct<TKey, TValue>>(key, *fresh);
        return Refresh(key);
    }

    // Takes what it has for an older copy, however fresh that is.
    DeferredPtr<TKey, TValue> Refresh(const TKey& key)
    {
        const TValue* olderCopy = _items.Find(key);
        const auto deferred =
            std::make_shared<Waiting>(key, olderCopy ? std::optional(*olderCopy) : std::nullopt);
        std::vector<std::shared_ptr<Waiting>>& waiting = _inFlight[key];
        waiting.push_back(deferred);
        if (waiting.size() == 1)
            _loads.Start(LoadFromBackingAsync(key));
        return deferred;
    }

    Engine::Task<> Save(TKey key, TValue value) override
    {
        _items.Set(key, value);
        return _backingCache->Save(std::move(key), std::move(value));
    }

    // A load under way still stores what it brings.
    Engine::Task<> Invalidate(TKey key) override
    {
        _items.Remove(key);
        return _backingCache->Invalidate(std::move(key));
    }

    bool ContainsKey(const TKey& key) const override { return TryLoadLocal(key); }

    // Fresh or not; null when there is none. Never starts a load.
    const TValue* TryLoadLocal(const TKey& key) const { return _items.Find(key); }

private:
    using Waiting = Deferred<TKey, TValue>;

    Engine::Task<> LoadFromBackingAsync(TKey key)
    {
        std::optional<TValue> value;
        try
        {
            value = co_await _backingCache->Load(key);
            if (value)
                _items.Set(key, *value);
            else
                value = _inFlight[key].front()->CurrentValue();
        }
        catch (...)
        {
            value.reset();
            Debug::LogWarning("Could not load into the cache: " + Engine::Describe(std::current_exception()));
        }

        // The value is stored by now, so whoever asks again from an action finds it fresh.
        const auto waiting = std::exchange(_inFlight[key], {});
        _inFlight.erase(key);
        for (const std::shared_ptr<Waiting>& deferred : waiting)
            deferred->DataUpdated(value ? value : deferred->CurrentValue());
    }

    std::unique_ptr<ICache<TKey, TValue>> _backingCache;
    AgingItems<TKey, TValue> _items;
    std::unordered_map<TKey, std::vector<std::shared_ptr<Waiting>>> _inFlight;
    Engine::TaskScope _loads;
};

} // namespace Vorsk::Shared
