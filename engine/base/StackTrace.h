#pragma once

#include <string>

namespace Engine
{

// Where the calling thread is, a line for each call: "./switcher(+0x2f41c) [0x563c8f02f41c]". addr2line finds
// the line of code to the first number, also on another machine.
std::string StackTrace();

} // namespace Engine
