#include "engine/base/Preferences.h"

#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/base/Worker.h"

#include <boost/crc.hpp>
#include <boost/json.hpp>

#include <exception>
#include <mutex>
#include <optional>
#include <utility>

// Every entry is a line of the file, so that a damaged one loses nothing but itself: ["key",value]. Values
// are the player's and never logged. The last line is a checksum of the others: [3141592653]. Without its
// number they are taken as they are, as in files that were written by hand or before there were checksums.
namespace Engine
{

namespace
{

using Entry = MemoryPreferences::Entry;

// Far more than the game ever keeps, and read in no time.
constexpr std::size_t maximalSize = 16 << 20;

constexpr std::string_view uncheckedEnd = "[]\n";

std::string EndOf(std::string_view lines)
{
    boost::crc_32_type checksum;
    checksum.process_bytes(lines.data(), lines.size());
    return '[' + std::to_string(checksum.checksum()) + "]\n";
}

std::optional<std::pair<std::string, Entry>> ParseLine(std::string_view line)
{
    boost::json::parse_options options;
    options.allow_invalid_utf8 = true;
    boost::json::error_code error;
    const boost::json::value parsed = boost::json::parse(line, error, {}, options);
    const boost::json::array* pair = parsed.if_array();
    if (error || !pair || pair->size() != 2 || !pair->front().is_string())
        return std::nullopt;

    const std::string key(pair->front().get_string());
    const boost::json::value& value = pair->back();
    if (const auto* text = value.if_string())
        return std::pair(key, Entry(std::string(*text)));
    if (const auto* number = value.if_double())
        return std::pair(key, Entry(static_cast<float>(*number)));
    const auto* number = value.if_int64();
    if (!number || !std::in_range<std::int32_t>(*number))
        return std::nullopt;
    return std::pair(key, Entry(static_cast<std::int32_t>(*number)));
}

// Takes what can be read, and answers what can't.
std::string Parse(std::string_view content, std::map<std::string, Entry, std::less<>>& entries)
{
    std::size_t badLines = 0;
    std::string_view rest = content;
    const std::size_t last = content.rfind('\n', content.size() - 2) + 1;
    const std::string_view end = content.substr(last);
    const bool isComplete = end == uncheckedEnd || end == EndOf(content.substr(0, last));
    if (isComplete)
        rest.remove_suffix(end.size());
    // A last line without its end may have been cut off in the middle of a number.
    for (std::size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1))
    {
        if (auto entry = ParseLine(rest.substr(0, end)))
            entries.insert_or_assign(std::move(entry->first), std::move(entry->second));
        else
            ++badLines;
    }
    if (content.size() > maximalSize)
        return "the file is too large";
    if (badLines > 0 || !rest.empty())
        return std::to_string(badLines + !rest.empty()) + " lines cannot be read";
    return isComplete ? "" : "the end is missing";
}

} // namespace

std::int32_t MemoryPreferences::GetInt(std::string_view key, std::int32_t defaultValue) const
{
    return Get<std::int32_t>(key, defaultValue);
}

float MemoryPreferences::GetFloat(std::string_view key, float defaultValue) const
{
    return Get<float>(key, defaultValue);
}

std::string MemoryPreferences::GetString(std::string_view key, std::string_view defaultValue) const
{
    return Get<std::string>(key, defaultValue);
}

template <class T, class Default>
T MemoryPreferences::Get(std::string_view key, Default defaultValue) const
{
    const auto found = _entries.find(key);
    const T* value = found != _entries.end() ? std::get_if<T>(&found->second) : nullptr;
    return value ? *value : T(defaultValue);
}

void MemoryPreferences::SetInt(std::string_view key, std::int32_t value)
{
    Set(key, value);
}

void MemoryPreferences::SetFloat(std::string_view key, float value)
{
    Set(key, value);
}

void MemoryPreferences::SetString(std::string_view key, std::string_view value)
{
    Set(key, std::string(value));
}

void MemoryPreferences::Set(std::string_view key, Entry entry)
{
    const auto found = _entries.find(key);
    if (found != _entries.end() && found->second == entry)
        return;
    _entries.insert_or_assign(std::string(key), std::move(entry));
    OnChanged();
}

bool MemoryPreferences::Has(std::string_view key) const
{
    return _entries.contains(key);
}

void MemoryPreferences::Delete(std::string_view key)
{
    const auto found = _entries.find(key);
    if (found == _entries.end())
        return;
    _entries.erase(found);
    OnChanged();
}

void MemoryPreferences::DeleteAll()
{
    if (_entries.empty())
        return;
    _entries.clear();
    OnChanged();
}

// The file and its copy. Any thread may write; the newest entries win.
class Preferences::File
{
public:
    explicit File(std::filesystem::path path)
        : _path(std::move(path))
    {
    }

    // Answers whether the entries have to be written afresh.
    bool Read(Entries& entries);

    // Answers whether these entries, or newer ones, are on the disk.
    bool Write(const Entries& entries, std::uint64_t version);

private:
    std::filesystem::path Beside(const char* ending) const;
    std::optional<std::string> ReadCopy() const;
    void WriteWithCopy(const std::string& content);

    std::filesystem::path _path;
    std::mutex _mutex;
    std::uint64_t _version = 0; // on the disk
    bool _isWhole = false;      // the file, so that the copy is only a reserve
    bool _hasFailed = false;
};

bool Preferences::File::Read(Entries& entries)
{
    Entries copied;
    const std::optional<std::string> copy = ReadCopy();
    const bool isCopyWhole = copy && Parse(*copy, copied).empty();
    try
    {
        const auto content = ReadStartOfFile(_path, maximalSize + 1);
        const std::string problem = content ? Parse(*content, entries) : "";
        _isWhole = content && problem.empty();
        if (_isWhole)
            return content != copy;
        if (content)
        {
            Log(LogLevel::Error, "The preferences are damaged: " + problem);
            KeepDamaged(_path);
        }
        if (!isCopyWhole)
        {
            entries.merge(std::move(copied)); // each may have lost other lines
            return content || copy;
        }
    }
    catch (const std::exception& error)
    {
        if (!isCopyWhole)
            throw;
        Log(LogLevel::Error, std::string("The preferences can't be read: ") + error.what());
    }
    // It may be a moment older, but its entries belong together.
    entries = std::move(copied);
    return true;
}

std::optional<std::string> Preferences::File::ReadCopy() const
{
    try
    {
        return ReadStartOfFile(Beside(".copy"), maximalSize + 1);
    }
    catch (const std::exception&)
    {
        return std::nullopt;
    }
}

bool Preferences::File::Write(const Entries& entries, std::uint64_t version)
{
    const std::lock_guard lock(_mutex);
    if (version <= _version)
        return true;
    std::string content;
    for (const auto& [key, entry] : entries)
    {
        const auto value = std::visit([](const auto& value) { return boost::json::value(value); }, entry);
        content += boost::json::serialize(boost::json::array{key, value}) + '\n';
    }
    content += EndOf(content);
    try
    {
        WriteWithCopy(content);
    }
    catch (const std::exception& error)
    {
        if (!std::exchange(_hasFailed, true))
            Log(LogLevel::Error, std::string("Cannot save the preferences: ") + error.what());
        return false;
    }
    _version = version;
    _hasFailed = false;
    return true;
}

void Preferences::File::WriteWithCopy(const std::string& content)
{
    const auto write = [&](const std::filesystem::path& path)
    {
        try
        {
            WriteFileSafely(path, content, FileAccess::OwnerOnly);
        }
        catch (const std::exception&)
        {
            if (!_isWhole)
                throw;
            // On a full disk the old copy makes room.
            std::filesystem::remove(Beside(".copy"));
            std::filesystem::remove(Beside(".damaged"));
            WriteFileSafely(path, content, FileAccess::OwnerOnly);
        }
    };
    write(_path);
    _isWhole = true;
    try
    {
        write(Beside(".copy"));
    }
    catch (const std::exception&)
    {
        // Nobody misses it until the file is damaged, and the next write tries again.
    }
}

std::filesystem::path Preferences::File::Beside(const char* ending) const
{
    std::filesystem::path path = _path;
    return path += ending;
}

Preferences::Preferences(Worker& worker, FrameClock& clock)
    : Preferences(worker, clock, UserDataFolder() / "preferences")
{
}

Preferences::Preferences(Worker& worker, FrameClock& clock, const std::filesystem::path& path)
    : _worker(worker)
    , _clock(clock)
    , _lock(path.parent_path())
    , _file(std::make_shared<File>(path))
{
    if (_file->Read(_entries))
        OnChanged();
}

Preferences::~Preferences()
{
    Flush();
}

void Preferences::OnChanged()
{
    ++_version;
    if (!std::exchange(_isSaving, true))
        _tasks.Start(SaveSoonAsync());
}

Task<> Preferences::SaveSoonAsync()
{
    while (_isSaving)
    {
        co_await _clock.FramesAsync(2); // at least one whole frame, whose changes belong together
        const std::uint64_t version = _version;
        const bool isSaved = co_await SaveAtOnceAsync();
        // A sixth of a second, or one before the next attempt.
        co_await _clock.FramesAsync(isSaved ? 10 : 60);
        _isSaving = !isSaved || version != _version;
    }
}

Task<bool> Preferences::SaveAtOnceAsync()
{
    const auto isSaved = std::make_shared<bool>();
    co_await _worker.RunAsync([=, file = _file, entries = _entries, version = _version]
                              { *isSaved = file->Write(entries, version); });
    co_return *isSaved;
}

void Preferences::Flush()
{
    _file->Write(_entries, _version);
}

} // namespace Engine
