#pragma once

#include "engine/base/Files.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

namespace Engine
{

class FrameClock;
class Worker;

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

    // What is set is saved a moment later by itself. This saves all of it now, and ends when no end of the
    // process can take it away any more. Answers false when that fails, as on a full disk; then it is tried
    // again until it succeeds.
    virtual Task<bool> SaveAtOnceAsync() = 0;
    // The same in one go, for when the platform is about to stop the game.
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

    Task<bool> SaveAtOnceAsync() override { co_return true; }
    void Flush() override {}

protected:
    using Entries = std::map<std::string, Entry, std::less<>>;

    virtual void OnChanged() {}

    Entries _entries;

private:
    template <class T, class Default>
    T Get(std::string_view key, Default defaultValue) const;
    void Set(std::string_view key, Entry entry);
};

// Keeps the entries in a file that only its owner can read, and in a copy of it for when that is damaged. A
// change is written right after its frame, and those of the next few frames together, in the background. Its
// folder is locked for as long as it lives, since a second game would write over what the first one saves.
class Preferences final : public MemoryPreferences
{
public:
    // In the user's data folder.
    Preferences(Worker& worker, FrameClock& clock);
    // Raises an error when there is a file that can't be opened: to start without it would lose all of it.
    Preferences(Worker& worker, FrameClock& clock, const std::filesystem::path& path);
    ~Preferences() override;
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    Task<bool> SaveAtOnceAsync() override;
    void Flush() override;

private:
    class File;

    void OnChanged() override;
    Task<> SaveSoonAsync();

    Worker& _worker;
    FrameClock& _clock;
    FolderLock _lock;
    std::shared_ptr<File> _file; // writes in the background may outlive us
    std::uint64_t _version = 0;  // rises with every change
    bool _isSaving = false;
    TaskScope _tasks;
};

} // namespace Engine
