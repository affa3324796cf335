#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

// The files with the extension ".ds" in the player's data folder.
namespace Vorsk::Shared
{

std::filesystem::path DataPathOf(std::string_view filename);

// Takes one line "key=JSON", and throws when it can't read the JSON.
using LineReader = std::function<void(const std::string& key, std::string_view json)>;

// No damage stops the game: what can be read stays in the file, and a copy of the damaged one is kept.
void ReadDataLines(const std::filesystem::path& path, const LineReader& read);

// The same for a file that is one JSON text.
void ReadWholeData(const std::filesystem::path& path, const std::function<void(std::string_view json)>& read);

} // namespace Vorsk::Shared
