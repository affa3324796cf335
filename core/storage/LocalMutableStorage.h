#pragma once

#include "core/KeyValueStore.h"
#include "core/storage/Backend.h"
#include "core/storage/RecordOwner.h"
#include "core/storage/Storage.h"
#include "core/storage/StorageServices.h"
#include "engine/base/Json.h"

#include <string>
#include <utility>

namespace Vorsk::Shared
{

enum class PlayerChange
{
    StartsAnew,
    KeepsEach // a player who comes back finds what he left
};

// Keeps its record in the preferences, as JSON text. It starts anew when another player signs in, unless it
// is to keep a record for each.
template <class T>
class LocalMutableStorage final : public IMutableStorage<T>
{
public:
    // The key is the short name of the record unless another is given.
    explicit LocalMutableStorage(const StorageServices& services, std::string key = {},
                                 PlayerChange playerChange = PlayerChange::StartsAnew)
        : _preferences(services.Preferences)
        , _key(key.empty() ? Engine::TypeName<T>() : std::move(key))
        , _user(services.User)
        , _owner(services.Preferences, services.User, _key)
        , _playerChange(playerChange)
    {
        _connected = services.Connection.OnConnected.Connect(
            [this]
            {
                _owner.Claim();
                if (_owner.IsAnother())
                    LoadOrReset(*this);
            });
    }

    void Load() override
    {
        if (_owner.IsAnother())
            return ChangePlayer();
        const std::string json = _preferences.GetString(_key, "");
        if (!json.empty())
            this->_data = Engine::FromJson<T>(json);
        _owner.Claim();
    }

    Engine::Task<> LoadAsync() override
    {
        Load();
        co_return;
    }

    void Save() override
    {
        Write();
        _owner.Claim();
    }

    Engine::Task<> SaveAsync() override
    {
        Save();
        co_return;
    }

    void Reset() override
    {
        _owner.Forget();
        this->_data = T{};
        Write();
    }

private:
    void ChangePlayer()
    {
        if (_playerChange == PlayerChange::StartsAnew)
            return Reset();
        const auto keyOf = [this](std::int64_t player) { return _key + "-of-" + std::to_string(player); };
        _preferences.SetString(keyOf(_owner.Id()), _preferences.GetString(_key, ""));
        const std::string json = _preferences.GetString(keyOf(_user.UserId()), "");
        Reset();
        if (!json.empty())
            this->_data = Engine::FromJson<T>(json);
        Save();
    }

    void Write() { _preferences.SetString(_key, Engine::ToJson(this->_data)); }

    Core::IKeyValueStore& _preferences;
    std::string _key;
    const Online::ICurrentUser& _user;
    RecordOwner _owner;
    PlayerChange _playerChange;
    Engine::Connection _connected;
};

} // namespace Vorsk::Shared
