/*
 * Loads the text tables of one locale at a time and answers texts from them by table and key, with
 * the arguments filled in. Load replaces all tables at once; SetLocale raises LocaleChanged only
 * after that, so that each LocalizedText that refreshes itself then reads the new words.
 * LocalizedText also compares its String with what it showed last, once a frame, and needs
 * Construct before OnCreate.
 */
#include "engine/stage/interface/Localization.h"

#include "engine/base/FillIn.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"

#include <boost/algorithm/string/erase.hpp>
#include <boost/locale/encoding_utf.hpp>

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string_view>
#include <unicode/ubidi.h>

namespace Engine
{

namespace
{

// Throws at the first value that is not a text, so a table is taken as a whole or not at all.
std::map<std::string, std::string> ReadTable(const std::filesystem::path& file)
{
    std::map<std::string, std::string> table;
    const DataValue data = ReadDataFile(file);
    const auto* texts = data.As<DataValue::Members>();
    if (!texts)
        throw ContentError(file.string() + ": needs keys and texts in braces");
    for (const auto& [key, value] : *texts)
        if (const auto* text = value.As<std::string>())
            table[key] = *text;
        else
            throw ContentError(file.string() + ":" + std::to_string(value.Line) + ": needs a text");
    return table;
}

// A text that begins with a name takes its direction, unless the name stands between these two signs. It must
// not bring any of its own.
std::string Isolated(std::string argument)
{
    constexpr std::string_view begin = "\u2068";
    constexpr std::string_view end = "\u2069";
    // ICU reads UTF-16. Its base direction is that of the first strongly directed letter, so
    // digits or signs alone are neutral and the argument returns unchanged.
    const auto text = boost::locale::conv::utf_to_utf<char16_t>(argument);
    if (ubidi_getBaseDirection(text.data(), std::int32_t(text.size())) != UBIDI_RTL)
        return argument;
    boost::erase_all(argument, begin);
    boost::erase_all(argument, end);
    return argument.insert(0, begin).append(end);
}

} // namespace

Localization::Localization(std::filesystem::path folder, const std::string& preferred)
    : _folder(std::move(folder))
{
    const std::vector<std::string> locales = Locales();
    // "de_AT" gives "de"; without a separator the whole name stays. The first of the three that
    // has a folder wins, as _locale is no longer empty after it. If none has, _locale and the
    // tables stay empty, and Get answers with keys.
    const std::string language = preferred.substr(0, preferred.find_first_of("-_"));
    for (const std::string& locale : {preferred, language, std::string("en")})
        if (_locale.empty() && std::ranges::find(locales, locale) != locales.end())
            Load(locale);
}

std::vector<std::string> Localization::Locales() const
{
    std::vector<std::string> locales;
    // With an error code, a folder that can't be opened gives an empty list instead of an
    // exception.
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(_folder, ignored))
        if (entry.is_directory())
            locales.push_back(entry.path().filename().string());
    std::ranges::sort(locales);
    return locales;
}

void Localization::SetLocale(const std::string& locale)
{
    const std::vector<std::string> locales = Locales();
    if (locale == _locale || std::ranges::find(locales, locale) == locales.end())
        return;
    Load(locale);
    LocaleChanged.Raise();
}

void Localization::Load(const std::string& locale)
{
    _locale = locale;
    _tables.clear();
    // Lets a key that is missing in the new locale be logged again.
    _missing.clear();
    for (const auto& entry : std::filesystem::directory_iterator(_folder / locale))
        if (entry.path().extension() == ".json")
            Guard([&] { _tables[entry.path().stem().string()] = ReadTable(entry.path()); });
}

// The pointer leads into _tables and is good only until the next Load.
const std::string* Localization::Find(const std::string& table, const std::string& key) const
{
    const auto texts = _tables.find(table);
    if (texts == _tables.end())
        return nullptr;
    const auto text = texts->second.find(key);
    return text == texts->second.end() ? nullptr : &text->second;
}

std::string Localization::Get(const std::string& table, const std::string& key,
                              const std::vector<std::string>& arguments) const
{
    if (const std::string* text = Find(table, key))
    {
        std::vector<std::string> isolated;
        std::ranges::transform(arguments, std::back_inserter(isolated), Isolated);
        return FillIn(*text, isolated);
    }
    // The insertion succeeds only the first time, which keeps a text that is asked for in every
    // frame from filling the log.
    if (_missing.insert(table + "/" + key).second)
        Log(LogLevel::Error, "There is no text \"" + key + "\" in the table \"" + table + "\".");
    return key;
}

void LocalizedText::Refresh()
{
    Owner().Get<Text>().Content = _localization->Get(String);
    // Keeps a copy of table, key and arguments, so that a change to any of them shows in
    // OnLateUpdate.
    _shown = String;
}

void LocalizedText::OnCreate()
{
    Refresh();
    _localeChanged = _localization->LocaleChanged.Connect([this] { Refresh(); });
}

void LocalizedText::OnLateUpdate()
{
    if (String != _shown)
        Refresh();
}

} // namespace Engine
