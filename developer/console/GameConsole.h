#pragma once

#include "engine/base/Errors.h"
#include "engine/base/ParseNumber.h"
#include "engine/base/Record.h"

#include <boost/algorithm/string/predicate.hpp>

#include <charconv>
#include <concepts>
#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

namespace Vorsk::Console
{

struct ConsoleCommandAttribute
{
    std::string Description{};
    bool CloseConsoleAfterExecution = false;
};

struct ConsoleButtonAttribute
{
    std::string DisplayName{};
    bool CloseConsoleAfterExecution = false;
};

// One registered command or button.
struct ConsoleCommandInfo
{
    std::string Name;
    std::string DisplayName;
    std::string Description;
    bool CloseConsoleAfterExecution = false;
    // For each parameter the names that it takes; none unless it is an enumeration.
    std::vector<std::vector<std::string_view>> ParameterNames;
    // With the words that follow the name. Answers what there is to tell.
    std::function<std::optional<std::string>(const std::vector<std::string>&)> Invoke;
};

// What a developer can type: commands with arguments, their completion and their history; and the buttons
// that do the same for a thumb.
//
//     _sell = console.RegisterCommand("Sell", {"Sell so many of a product"},
//                                     [this](int count, Product product) { return Sell(count, product); });
//
// Words become numbers, flags, texts or described enumerations, whatever the command takes. A command is
// there for as long as somebody keeps what its registration has answered.
class GameConsole
{
public:
    using Registration = std::shared_ptr<const ConsoleCommandInfo>;
    using Infos = std::vector<Registration>;

    template <class Command>
    [[nodiscard]] Registration RegisterCommand(const std::string& name, ConsoleCommandAttribute attribute,
                                               Command command)
    {
        return Add(_commands,
                   {.Name = name,
                    .DisplayName = name,
                    .Description = std::move(attribute.Description),
                    .CloseConsoleAfterExecution = attribute.CloseConsoleAfterExecution},
                   std::function(std::move(command)));
    }

    // Its key is the type's full name, a dot and the name.
    template <class Owner>
    [[nodiscard]] Registration RegisterButton(const std::string& name, ConsoleButtonAttribute attribute,
                                              std::function<void()> press)
    {
        return Add(_buttons,
                   {.Name = Engine::FullTypeName<Owner>() + "." + name,
                    .DisplayName = attribute.DisplayName.empty() ? name : attribute.DisplayName,
                    .CloseConsoleAfterExecution = attribute.CloseConsoleAfterExecution},
                   std::move(press));
    }

    // Words that don't fit the command are an ArgumentError. A command that doesn't exist is logged.
    std::optional<std::string> ExecuteCommand(const std::string& line);
    void ExecuteButton(std::string_view name) const;

    Infos GetCommands() const { return Alive(_commands); }
    Infos GetButtons() const { return Alive(_buttons); }
    // That of the line's first word; none when there is no such command.
    Registration GetCommand(const std::string& line) const;

    // The line with its last word completed, each time by the next candidate.
    std::string GetNextAutoComplete(const std::string& currentInput);
    std::string GetPreviousCommand();
    std::string GetNextCommand();

private:
    using Table = std::vector<std::weak_ptr<const ConsoleCommandInfo>>;

    template <class Argument>
    static Argument Convert(const std::string& word);
    template <class Argument>
    static std::vector<std::string_view> NamesOf();

    template <class Result, class... Arguments>
    static Registration Add(Table& table, ConsoleCommandInfo info, std::function<Result(Arguments...)> run);
    static Registration AddTo(Table& table, ConsoleCommandInfo info);
    static Infos Alive(const Table& table);
    static Registration Find(const Table& table, std::string_view name);
    [[noreturn]] static void RefuseWord(const std::string& word);
    [[noreturn]] static void RefuseCount(const std::string& name, std::size_t wanted, std::size_t given);

    std::string GetCommandAutoComplete(const std::string& input);
    std::string Recall() const;

    Table _commands;
    Table _buttons;
    int _autoCompleteIndex = -1;
    std::string _originalInput;
    std::vector<std::string> _commandHistory;
    int _historyIndex = -1;
};

template <class Argument>
Argument GameConsole::Convert(const std::string& word)
{
    if constexpr (std::same_as<Argument, std::string>)
        return word;
    else if constexpr (std::same_as<Argument, bool>)
    {
        if (boost::algorithm::iequals(word, "true"))
            return true;
        if (!boost::algorithm::iequals(word, "false"))
            RefuseWord(word);
        return false;
    }
    else if constexpr (std::integral<Argument>)
    {
        if (const auto number = Engine::ParseNumber<Argument>(word))
            return *number;
        RefuseWord(word);
    }
    else if constexpr (std::floating_point<Argument>)
    {
        Argument number{};
        const char* const end = word.data() + word.size();
        if (const auto [rest, error] = std::from_chars(word.data(), end, number);
            error != std::errc() || rest != end)
            RefuseWord(word);
        return number;
    }
    else
    {
        static_assert(Engine::DescribedEnum<Argument>, "A word can't become this.");
        for (const auto& value : Engine::NamedValues<Argument>)
            if (boost::algorithm::iequals(value.Name, word))
                return value.Value;
        RefuseWord(word);
    }
}

template <class Argument>
std::vector<std::string_view> GameConsole::NamesOf()
{
    std::vector<std::string_view> names;
    if constexpr (Engine::DescribedEnum<Argument>)
        for (const auto& value : Engine::NamedValues<Argument>)
            names.push_back(value.Name);
    return names;
}

template <class Result, class... Arguments>
GameConsole::Registration GameConsole::Add(Table& table, ConsoleCommandInfo info,
                                           std::function<Result(Arguments...)> run)
{
    info.ParameterNames = {NamesOf<std::decay_t<Arguments>>()...};
    info.Invoke = [name = info.Name,
                   run = std::move(run)](const std::vector<std::string>& words) -> std::optional<std::string>
    {
        if (words.size() != sizeof...(Arguments))
            RefuseCount(name, sizeof...(Arguments), words.size());
        const auto call = [&]<std::size_t... Index>(std::index_sequence<Index...>)->Result
        {
            return run(Convert<std::decay_t<Arguments>>(words[Index])...);
        };
        if constexpr (std::is_void_v<Result>)
            call(std::index_sequence_for<Arguments...>());
        else
            return call(std::index_sequence_for<Arguments...>());
        return std::nullopt;
    };
    return AddTo(table, std::move(info));
}

} // namespace Vorsk::Console
