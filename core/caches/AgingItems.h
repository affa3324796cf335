#pragma once

#include "core/DateTimeProvider.h"
#include "core/storage/CacheItem.h"
#include "core/storage/KeyValueStorage.h"
#include "engine/base/DateTime.h"

#include <functional>
#include <memory>
#include <optional>
#include <utility>

namespace Vorsk::Shared
{

using TimeProvider = std::function<Engine::DateTime()>;

// The items of a cache that forgets: an item is fresh up to a maximum age, and a full storage makes room by
// dropping one expired item, or else the oldest.
template <class TKey, class TValue>
class AgingItems
{
public:
    using Storage = IKeyValueStorage<TKey, CacheItem<TValue>>;
    using Age = Engine::DateTime::Duration;

    AgingItems(std::unique_ptr<Storage> storage, int maxItems, Age maxItemAge, TimeProvider now)
        : _storage(std::move(storage))
        , _maxItems(maxItems)
        , _maxItemAge(maxItemAge)
        , _now(std::move(now))
    {
    }

    // Fresh or not; null when there is none.
    const TValue* Find(const TKey& key) const
    {
        const CacheItem<TValue>* item = _storage->TryGetValue(key);
        return item ? &item->Data : nullptr;
    }

    const TValue* FindFresh(const TKey& key) const
    {
        const CacheItem<TValue>* item = _storage->TryGetValue(key);
        return item && Core::TimeSince(item->Timestamp, _now()) <= _maxItemAge ? &item->Data : nullptr;
    }

    void Set(const TKey& key, TValue value)
    {
        // Also when the key is there already: room is made before anyone looks what is replaced.
        if (_storage->Count() >= _maxItems)
            EvictItem();
        _storage->Set(key, {std::move(value), _now()});
    }

    void Remove(const TKey& key) { _storage->Remove(key); }

private:
    void EvictItem()
    {
        const Engine::DateTime now = _now();
        std::optional<TKey> oldest;
        Age greatest{};
        for (const auto& [key, item] : _storage->Items())
        {
            const Age age = Core::TimeSince(item.Timestamp, now);
            if (!oldest || age > greatest || age >= _maxItemAge)
            {
                oldest = key;
                greatest = age;
            }
            if (age >= _maxItemAge)
                break;
        }
        if (oldest)
            _storage->Remove(*oldest);
    }

    std::unique_ptr<Storage> _storage;
    int _maxItems;
    Age _maxItemAge;
    TimeProvider _now;
};

} // namespace Vorsk::Shared
