#pragma once

#include <string>

namespace Vorsk::Tests
{

class Life;

// Holds what the server and both phones have beside what was booked and what is due, once all of them have
// told each other. Empty when all agree.
std::string Audit(Life& life);

// What the player has reached, and where all that he owns has come from.
std::string Tell(Life& life);

} // namespace Vorsk::Tests
