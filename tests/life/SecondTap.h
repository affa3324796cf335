#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace Vorsk::Developer
{
class PlayerByTouch;
}

namespace Vorsk::Tests
{

// Many people tap everything twice. From where the game was closed the player goes the same way two times,
// and taps a button that he finds there once, and then twice. Answers what the second tap has cost him, or
// nothing. The game's data stay as they are.
std::string FindCostOfSecondTap(Developer::PlayerByTouch& player, const std::filesystem::path& data,
                                std::uint32_t luck);

} // namespace Vorsk::Tests
