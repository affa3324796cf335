#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace Engine
{

// Small settings and records of the player that outlive the run. A key holds one entry: setting it as another
// type replaces it, and getting it as another type gives the default. For the main thread.
struct IPreferences
{
    virtual ~IPreferences() = default;

    virtual std::int32_t GetInt(std::string_view key, std::int32_t defaultValue = 0) const = 0;
    virtual float GetFloat(std::string_view key, float defaultValue = 0) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view defaultValue = {}) const = 0;

    virtual void SetInt(std::string_view key, std::int32_t value) = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;
    virtual void SetString(std::string_view key, std::string_view value) = 0;

    virtual bool Has(std::string_view key) const = 0;
    virtual void Delete(std::string_view key) = 0;
    virtual void DeleteAll() = 0;

    // Sees to it that what was set so far survives the process.
    virtual void Flush() = 0;
};

// Forgets everything when it dies.
class MemoryPreferences : public IPreferences
{
public:
    using Entry = std::variant<std::int32_t, float, std::string>;

    std::int32_t GetInt(std::string_view key, std::int32_t defaultValue = 0) const override;
    float GetFloat(std::string_view key, float defaultValue = 0) const override;
    std::string GetString(std::string_view key, std::string_view defaultValue = {}) const override;

    void SetInt(std::string_view key, std::int32_t value) override;
    void SetFloat(std::string_view key, float value) override;
    void SetString(std::string_view key, std::string_view value) override;

    bool Has(std::string_view key) const override;
    void Delete(std::string_view key) override;
    void DeleteAll() override;

    void Flush() override {}

protected:
    std::map<std::string, Entry, std::less<>> _entries;
    bool _hasChanged = false;

private:
    template <class T, class Default>
    T Get(std::string_view key, Default defaultValue) const;
    void Set(std::string_view key, Entry entry);
};

// Keeps the entries in a file that only its owner can read. It is written by Flush and at the end, when
// something has changed. A damaged file never stops a start: what can be read is kept, and the file is set
// aside.
class Preferences final : public MemoryPreferences
{
public:
    // In the user's data folder.
    Preferences();
    explicit Preferences(std::filesystem::path path);
    ~Preferences() override;
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    // A failure is logged, and the next call tries again.
    void Flush() override;

private:
    std::string Load();

    std::filesystem::path _path;
};

} // namespace Engine
