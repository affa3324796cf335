#pragma once

#include "core/KeyValueStore.h"
#include "core/storage/Storage.h"
#include "engine/base/Json.h"

#include <string>
#include <utility>

namespace Vorsk::Shared
{

// Keeps its record in the preferences, as JSON text.
template <class T>
class LocalMutableStorage final : public IMutableStorage<T>
{
public:
    // The key is the short name of the record unless another is given.
    explicit LocalMutableStorage(Core::IKeyValueStore& keyValueStore, std::string key = {})
        : _keyValueStore(keyValueStore)
        , _key(key.empty() ? Engine::TypeName<T>() : std::move(key))
    {
    }

    void Load() override
    {
        const std::string json = _keyValueStore.GetString(_key, "");
        if (!json.empty())
            this->_data = Engine::FromJson<T>(json);
    }

    Engine::Task<> LoadAsync() override
    {
        Load();
        co_return;
    }

    void Save() override { _keyValueStore.SetString(_key, Engine::ToJson(this->_data)); }

    Engine::Task<> SaveAsync() override
    {
        Save();
        co_return;
    }

    void Reset() override
    {
        this->_data = T{};
        Save();
    }

private:
    Core::IKeyValueStore& _keyValueStore;
    std::string _key;
};

} // namespace Vorsk::Shared
