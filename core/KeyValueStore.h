#pragma once

#include "engine/base/Preferences.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Vorsk::Core
{

// What services and storages remember between runs.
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

private:
    Engine::IPreferences& _preferences;
};

} // namespace Vorsk::Core
