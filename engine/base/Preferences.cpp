#include "engine/base/Preferences.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"

#include <boost/json.hpp>

#include <exception>
#include <optional>
#include <utility>

// Every entry is a line of the file, so that a damaged one loses nothing but itself: ["key",value]. Values
// are the player's and never logged.
namespace Engine
{

namespace
{

using Entry = MemoryPreferences::Entry;

// Far more than the game ever keeps, and read in no time.
constexpr std::size_t MaximalSize = 16 << 20;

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
    _hasChanged = true;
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
    _hasChanged = true;
}

void MemoryPreferences::DeleteAll()
{
    _hasChanged |= !_entries.empty();
    _entries.clear();
}

Preferences::Preferences()
    : Preferences(UserDataFolder() / "preferences")
{
}

Preferences::Preferences(std::filesystem::path path)
    : _path(std::move(path))
{
    std::string problem;
    try
    {
        problem = Load();
    }
    catch (const std::exception& error)
    {
        problem = error.what();
    }
    if (problem.empty())
        return;
    Log(LogLevel::Error, "The preferences are damaged: " + problem);
    SetAside(_path);
    _hasChanged = true;
    Flush();
}

Preferences::~Preferences()
{
    Flush();
}

// Answers what is wrong with the file.
std::string Preferences::Load()
{
    const auto content = ReadStartOfFile(_path, MaximalSize + 1);
    if (!content)
        return {};
    std::size_t badLines = 0;
    std::string_view rest = *content;
    // A last line without its end may have been cut off in the middle of a number.
    for (std::size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1))
    {
        if (auto entry = ParseLine(rest.substr(0, end)))
            _entries.insert_or_assign(std::move(entry->first), std::move(entry->second));
        else
            ++badLines;
    }
    if (content->size() > MaximalSize)
        return "the file is too large";
    if (badLines > 0 || !rest.empty())
        return std::to_string(badLines + !rest.empty()) + " lines cannot be read";
    return {};
}

void Preferences::Flush()
{
    if (!_hasChanged)
        return;
    try
    {
        std::string content;
        for (const auto& [key, entry] : _entries)
        {
            const auto value = std::visit([](const auto& value) { return boost::json::value(value); }, entry);
            content += boost::json::serialize(boost::json::array{key, value}) + '\n';
        }
        WriteFileSafely(_path, content, FileAccess::OwnerOnly);
        _hasChanged = false;
    }
    catch (const std::exception& error)
    {
        Log(LogLevel::Error, std::string("Cannot save the preferences: ") + error.what());
    }
}

} // namespace Engine
