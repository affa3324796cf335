#pragma once

#include "core/storage/JsonDataStore.h"
#include "core/storage/KeyValueStorage.h"
#include "engine/base/FrameClock.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/TaskScope.h"

#include <chrono>
#include <cstdint>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

// Answers from memory and mirrors itself to a file. A burst of changes becomes one write.
template <class TValue>
class PersistentKeyValueStorage final : public IKeyValueStorage<std::int64_t, TValue>
{
public:
    using typename IKeyValueStorage<std::int64_t, TValue>::Pairs;

    // The file has the short name of the value's type unless another is given.
    PersistentKeyValueStorage(Engine::Worker& worker, Engine::FrameClock& clock, std::string filename = {})
        : _clock(clock)
        , _store(worker, filename.empty() ? Engine::TypeName<TValue>() : filename)
    {
        for (const auto& [text, value] : _store.LoadSync())
            if (const auto key = Engine::ParseNumber<std::int64_t>(text))
                _cache.insert_or_assign(*key, value);
    }

    const Pairs& Items() const override { return _cache; }

    void Set(const std::int64_t& key, TValue value) override
    {
        _cache.insert_or_assign(key, std::move(value));
        _flushes.Start(FlushToDisk());
    }

    bool Remove(const std::int64_t& key) override
    {
        if (_cache.erase(key) == 0)
            return false;
        _flushes.Start(FlushToDisk());
        return true;
    }

private:
    Engine::Task<> FlushToDisk()
    {
        if (_saveInProgress)
            co_return;
        _saveInProgress = true;
        co_await _clock.DelayAsync(std::chrono::milliseconds(256));

        typename JsonDataStore<TValue>::Dictionary snapshot;
        for (const auto& [key, value] : _cache)
            snapshot.insert_or_assign(std::to_string(key), value);
        Engine::Task<> save = _store.Save(snapshot);
        co_await save.WhenDone();
        _saveInProgress = false;
        co_await std::move(save);
    }

    Engine::FrameClock& _clock;
    JsonDataStore<TValue> _store;
    Pairs _cache;
    bool _saveInProgress = false;
    Engine::TaskScope _flushes;
};

} // namespace Vorsk::Shared
