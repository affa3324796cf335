#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace Engine
{

// A text by its place in the tables, with what goes in for {0}, {1} and so on.
struct LocalizedString
{
    std::string Table = "default";
    std::string Key;
    std::vector<std::string> Arguments;

    bool operator==(const LocalizedString&) const = default;
};
BOOST_DESCRIBE_STRUCT(LocalizedString, (), (Table, Key, Arguments))

// The game's words: content/texts/LOCALE/TABLE.json, one object of keys and texts each.
class Localization
{
public:
    // Begins with the nearest there is to what the player's device speaks, such as "de_AT", or else with
    // English.
    Localization(std::filesystem::path folder, const std::string& preferred);

    // Identifiers such as "en" and "de".
    std::vector<std::string> Locales() const;
    const std::string& Locale() const { return _locale; }
    // An unknown one changes nothing.
    void SetLocale(const std::string& locale);
    Event<> LocaleChanged;

    // A missing text answers its key and is logged. Arguments go in as they are: braces in a player's name
    // are not read again, and one in Arabic or Hebrew doesn't turn the sentence.
    std::string Get(const LocalizedString& text) const { return Get(text.Table, text.Key, text.Arguments); }
    std::string Get(const std::string& table, const std::string& key,
                    const std::vector<std::string>& arguments = {}) const;
    bool Has(const std::string& table, const std::string& key) const { return Find(table, key); }

private:
    void Load(const std::string& locale);
    const std::string* Find(const std::string& table, const std::string& key) const;

    std::filesystem::path _folder;
    std::string _locale;
    std::map<std::string, std::map<std::string, std::string>> _tables;
    mutable std::set<std::string> _missing; // are logged once
};

// Writes a text of the tables into the Text beside it, and again when the text, its arguments or the locale
// change.
class LocalizedText : public Component
{
public:
    LocalizedString String;

    // Writes a change at once, for those who need its size now.
    void Refresh();

    void Construct(Localization& localization) { _localization = &localization; }
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Localization* _localization = nullptr;
    Connection _localeChanged;
    LocalizedString _shown;
};
BOOST_DESCRIBE_STRUCT(LocalizedText, (), (String))

} // namespace Engine
