#pragma once

#include "engine/base/Errors.h"
#include "engine/base/OrderedMap.h"

#include <utility>

namespace Vorsk::Shared
{

template <class TKey, class TValue>
class IKeyValueStorage
{
public:
    using Pairs = Engine::OrderedMap<TKey, TValue>;

    virtual ~IKeyValueStorage() = default;

    virtual const Pairs& Items() const = 0;
    virtual void Set(const TKey& key, TValue value) = 0;
    // Answers whether there was such a key.
    virtual bool Remove(const TKey& key) = 0;

    int Count() const { return static_cast<int>(Items().size()); }

    // Null when the key is absent.
    const TValue* TryGetValue(const TKey& key) const
    {
        const auto found = Items().find(key);
        return found == Items().end() ? nullptr : &found->second;
    }

    const TValue& Get(const TKey& key) const
    {
        if (const TValue* value = TryGetValue(key))
            return *value;
        throw Engine::KeyNotFoundError("The key is not in the storage.");
    }

    const TValue& operator[](const TKey& key) const { return Get(key); }
};

// Lives as long as its owner.
template <class TKey, class TValue>
class DictionaryKeyValueStorage final : public IKeyValueStorage<TKey, TValue>
{
public:
    using typename IKeyValueStorage<TKey, TValue>::Pairs;

    const Pairs& Items() const override { return _store; }
    void Set(const TKey& key, TValue value) override { _store.insert_or_assign(key, std::move(value)); }
    bool Remove(const TKey& key) override { return _store.erase(key) > 0; }

private:
    Pairs _store;
};

} // namespace Vorsk::Shared
