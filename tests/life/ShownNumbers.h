#pragma once

#include <string>

namespace Vorsk::Shared
{
class PlayedGame;
}

namespace Vorsk::Tests
{

// Where home shows something else than the player has. It is empty once everything has arrived.
std::string FindWrongNumbers(Shared::PlayedGame& game);

} // namespace Vorsk::Tests
