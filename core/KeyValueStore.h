#pragma once

#include "engine/base/Preferences.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Vorsk::Core
{

// What services and storages remember between runs. Whatever ends the game, a crash or an empty battery,
// costs at most the last second of what was set here. What may not even lose that, such as a purchase, a
// claimed reward or a change of the account, is saved at once when all of its records are:
//
//     _wallet.Save();
//     _claims.Save();
//     if (co_await _keyValueStore.SaveAtOnceAsync())
//         _shop.Confirm(purchase);
//
// All that one frame sets is saved together or not at all, so no reward is lost between its two records.
class IKeyValueStore
{
public:
    virtual ~IKeyValueStore() = default;

    virtual std::int32_t GetInt(std::string_view key, std::int32_t defaultValue) const = 0;
    virtual void SetInt(std::string_view key, std::int32_t value) = 0;
    virtual std::string GetString(std::string_view key, std::string_view defaultValue) const = 0;
    virtual void SetString(std::string_view key, std::string_view value) = 0;
    virtual float GetFloat(std::string_view key, float defaultValue) const = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;

    // Saves all that was set so far, in the background, and ends when nothing can take it away any more.
    // False when it can't be saved now, as on a full disk: it is tried again, but may still be lost.
    virtual Engine::Task<bool> SaveAtOnceAsync() = 0;
};

class PreferencesKeyValueStore final : public IKeyValueStore
{
public:
    explicit PreferencesKeyValueStore(Engine::IPreferences& preferences)
        : _preferences(preferences)
    {
    }

    std::int32_t GetInt(std::string_view key, std::int32_t defaultValue) const override
    {
        return _preferences.GetInt(key, defaultValue);
    }
    void SetInt(std::string_view key, std::int32_t value) override { _preferences.SetInt(key, value); }

    std::string GetString(std::string_view key, std::string_view defaultValue) const override
    {
        return _preferences.GetString(key, defaultValue);
    }
    void SetString(std::string_view key, std::string_view value) override
    {
        _preferences.SetString(key, value);
    }

    float GetFloat(std::string_view key, float defaultValue) const override
    {
        return _preferences.GetFloat(key, defaultValue);
    }
    void SetFloat(std::string_view key, float value) override { _preferences.SetFloat(key, value); }

    Engine::Task<bool> SaveAtOnceAsync() override { return _preferences.SaveAtOnceAsync(); }

private:
    Engine::IPreferences& _preferences;
};

} // namespace Vorsk::Core
