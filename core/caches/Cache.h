#pragma once

#include "core/caches/Deferred.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Task.h"

#include <optional>
#include <vector>

namespace Vorsk::Shared
{

// A cache in front of something slower, which may be another cache. A value that nobody has is absent.
template <class TKey, class TValue>
class ICache
{
public:
    using Value = std::optional<TValue>;
    using Values = Engine::OrderedMap<TKey, Value>;

    virtual ~ICache() = default;

    virtual Engine::Task<Value> Load(TKey key) = 0;
    // Keys without a value may be missing from the answer.
    virtual Engine::Task<Values> BatchLoad(std::vector<TKey> keys) = 0;
    virtual Engine::Task<> Save(TKey key, Value value) = 0;
    virtual Engine::Task<> Invalidate(TKey key) = 0;
};

// A cache that answers at once with what it has, and again when it knows better.
template <class TKey, class TValue>
class IDeferredCache
{
public:
    virtual ~IDeferredCache() = default;

    virtual DeferredPtr<TKey, TValue> Load(const TKey& key) = 0;
    virtual Engine::Task<> Save(TKey key, TValue value) = 0;
    virtual Engine::Task<> Invalidate(TKey key) = 0;
    // Fresh or not.
    virtual bool ContainsKey(const TKey& key) const = 0;
};

} // namespace Vorsk::Shared
