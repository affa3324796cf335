#pragma once

#include "developer/bots/LevelSequence.h"

namespace Vorsk::Shared
{
class Root;
}

namespace Vorsk::Developer
{

// Has bots play each level of the sequence so many times, in a game that hasn't started yet, and then ends
// it.
void LetBotsPlay(Shared::Root& root, LevelSequence sequence, int rounds);

} // namespace Vorsk::Developer
