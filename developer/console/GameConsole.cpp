/*
 * Finds commands and buttons by name, runs them, completes what is being typed and recalls earlier
 * lines. The tables hold weak pointers, so every lookup goes through Alive, which passes over
 * registrations that nobody keeps any more. ExecuteCommand splits a line into words, and the first
 * one picks the command that receives the rest. Completion and history each keep an index between
 * calls, so their answers depend on the calls before.
 */
#include "developer/console/GameConsole.h"

#include "core/Debug.h"

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/split.hpp>
#include <boost/algorithm/string/trim.hpp>

#include <regex>

namespace Vorsk::Console
{

using boost::algorithm::istarts_with;

namespace
{

// A phrase in quotes is one word, without them.
std::vector<std::string> SplitWords(const std::string& line)
{
    // The quoted form is tried first: Sell 5 "Red Box" gives Sell, 5 and Red Box. A quote that is
    // never closed falls to the second form, and its text is split at the spaces.
    static const std::regex word(R"(["].+?["]|[^ ]+)");
    std::vector<std::string> words;
    for (std::sregex_iterator found(line.begin(), line.end(), word), end; found != end; ++found)
        words.push_back(boost::algorithm::trim_copy_if(found->str(), boost::algorithm::is_any_of("\"")));
    return words;
}

} // namespace

GameConsole::Registration GameConsole::AddTo(Table& table, ConsoleCommandInfo info)
{
    // Compares without regard to case and only with living entries, so a name is free again once
    // its registration has been dropped.
    if (Find(table, info.Name))
        throw Engine::ArgumentError("The console already has " + info.Name + ".");
    std::erase_if(table, [](const auto& entry) { return entry.expired(); });
    auto registration = std::make_shared<const ConsoleCommandInfo>(std::move(info));
    // The table keeps only a weak pointer. The returned one owns the command, which is gone as
    // soon as the caller lets it go.
    table.push_back(registration);
    return registration;
}

// Locks each entry, so the commands in the answer live at least as long as the answer does. They
// keep their order of registration.
GameConsole::Infos GameConsole::Alive(const Table& table)
{
    Infos infos;
    for (const auto& entry : table)
        if (Registration info = entry.lock())
            infos.push_back(std::move(info));
    return infos;
}

GameConsole::Registration GameConsole::Find(const Table& table, std::string_view name)
{
    for (Registration& info : Alive(table))
        if (boost::algorithm::iequals(info->Name, name))
            return std::move(info);
    return nullptr;
}

void GameConsole::RefuseWord(const std::string& word)
{
    throw Engine::ArgumentError("\"" + word + "\" is not what the command takes.");
}

void GameConsole::RefuseCount(const std::string& name, std::size_t wanted, std::size_t given)
{
    // The name itself isn't counted: "Sell 5" for a command with two parameters gives "Sell takes
    // 2 words, not 1."
    throw Engine::ArgumentError(name + " takes " + std::to_string(wanted) + " words, not " +
                                std::to_string(given) + ".");
}

std::optional<std::string> GameConsole::ExecuteCommand(const std::string& line)
{
    // Kept before the lookup, so a mistyped or refused line can be recalled and corrected.
    _commandHistory.push_back(line);
    // One past the newest line, so the first GetPreviousCommand answers with the line just
    // entered.
    _historyIndex = static_cast<int>(_commandHistory.size());
    std::vector<std::string> words = SplitWords(line);
    const std::string name = words.empty() ? "" : words.front();
    // This shared pointer keeps the command alive while it runs, even if it drops its own
    // registration.
    const Registration command = Find(_commands, name);
    if (!command)
    {
        Debug::Log("Command not found: " + name);
        return std::nullopt;
    }
    words.erase(words.begin());
    return command->Invoke(words);
}

void GameConsole::ExecuteButton(std::string_view name) const
{
    if (const Registration button = Find(_buttons, name))
        button->Invoke({});
    else
        Debug::Log("Button not found: " + std::string(name));
}

GameConsole::Registration GameConsole::GetCommand(const std::string& line) const
{
    const std::vector<std::string> words = SplitWords(line);
    return words.empty() ? nullptr : Find(_commands, words.front());
}

std::string GameConsole::GetCommandAutoComplete(const std::string& input)
{
    // A round goes on while the input is a beginning of the text that started it. With Sell and
    // Send registered, repeated calls with "se" answer Sell, Send and Sell again; other text
    // begins a new round.
    if (_autoCompleteIndex == -1 || !istarts_with(_originalInput, input) || input.empty())
    {
        _originalInput = input;
        _autoCompleteIndex = -1;
    }
    Infos candidates = GetCommands();
    std::erase_if(candidates, [this](const Registration& command)
                  { return !istarts_with(command->Name, _originalInput); });
    if (candidates.empty())
        return input;
    // Starts from -1, so the first answer is candidate 0. The remainder wraps around, and keeps
    // the index in range if there are fewer candidates than last time.
    _autoCompleteIndex = (_autoCompleteIndex + 1) % static_cast<int>(candidates.size());
    return candidates[static_cast<std::size_t>(_autoCompleteIndex)]->Name;
}

std::string GameConsole::GetNextAutoComplete(const std::string& currentInput)
{
    std::vector<std::string> pieces;
    // Empty pieces are kept: "Sell " becomes "Sell" and "", which asks for the first parameter
    // with nothing typed yet.
    boost::algorithm::split(pieces, currentInput, boost::algorithm::is_any_of(" "));
    if (pieces.size() < 2)
        return GetCommandAutoComplete(currentInput);
    const Registration command = Find(_commands, pieces.front());
    if (!command)
        throw Engine::KeyNotFoundError("There is no command " + pieces.front() + " to complete.");
    // Leaves out the command and counts from zero: "Sell 5 Ap" has three pieces, so the word being
    // completed belongs to parameter 1.
    const std::size_t parameter = pieces.size() - 2;
    if (parameter >= command->ParameterNames.size())
        return currentInput;

    const std::string& word = pieces.back();
    if (_autoCompleteIndex == -1 || (!_originalInput.empty() && !istarts_with(_originalInput, word)))
    {
        _originalInput = word;
        _autoCompleteIndex = -1;
    }
    std::vector<std::string_view> candidates = command->ParameterNames[parameter];
    // An empty word keeps every name. A parameter that isn't an enumeration has no names, and the
    // input comes back unchanged.
    std::erase_if(candidates, [&word](std::string_view name) { return !istarts_with(name, word); });
    if (candidates.empty())
        return currentInput;
    _autoCompleteIndex = (_autoCompleteIndex + 1) % static_cast<int>(candidates.size());
    std::string completed;
    // Puts the words before the last one back with a single space after each, and drops the empty
    // pieces that repeated spaces leave.
    for (std::size_t index = 0; index + 1 < pieces.size(); ++index)
        if (!pieces[index].empty())
            completed += pieces[index] + " ";
    return completed.append(candidates[static_cast<std::size_t>(_autoCompleteIndex)]);
}

std::string GameConsole::Recall() const
{
    const auto index = static_cast<std::size_t>(_historyIndex);
    // Answers an empty text when the index points at no line: before the first command, or just
    // after one has run.
    return _historyIndex >= 0 && index < _commandHistory.size() ? _commandHistory[index] : "";
}

std::string GameConsole::GetPreviousCommand()
{
    // Stops at the oldest line, which is then repeated.
    if (_historyIndex > 0)
        --_historyIndex;
    return Recall();
}

std::string GameConsole::GetNextCommand()
{
    // Stops at the newest line. After two commands the index is 2; two steps back make it 0, one
    // forward makes it 1, and there it stays.
    if (_historyIndex < static_cast<int>(_commandHistory.size()) - 1)
        ++_historyIndex;
    return Recall();
}

} // namespace Vorsk::Console
