#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

class Text;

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
    Localization(std::filesystem::path folder, const std::string& locale);

    // Identifiers such as "en" and "de".
    std::vector<std::string> Locales() const;
    const std::string& Locale() const { return _locale; }
    void SetLocale(const std::string& locale);
    Event<> LocaleChanged;

    // A missing text answers its key and is logged. Arguments go in as they are: braces in a player's name
    // are not read again.
    std::string Get(const LocalizedString& text) const;
    std::string Get(const std::string& table, const std::string& key,
                    const std::vector<std::string>& arguments = {}) const;
    bool Has(const std::string& table, const std::string& key) const;

private:
    std::filesystem::path _folder;
    std::string _locale;
    std::map<std::string, std::map<std::string, std::string>> _tables;
};

// Writes a text of the tables into the Text beside it, and again when the text, its arguments or the locale
// change.
class LocalizedText : public Component
{
public:
    LocalizedString String;

    void Construct(Localization& localization);
    void SetArguments(std::vector<std::string> arguments);

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Localization* _localization = nullptr;
    Connection _localeChanged;
    LocalizedString _shown;
};
BOOST_DESCRIBE_STRUCT(LocalizedText, (), (String))

} // namespace Engine
