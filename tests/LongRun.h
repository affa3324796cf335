#pragma once

#include <cstdlib>

// Tests of many thousands of runs do a small share by default, and all of it with SWITCHER_LONG_TESTS=1.
inline const bool IsLongRun = std::getenv("SWITCHER_LONG_TESTS") != nullptr;
