#pragma once

#include <string>

namespace Vorsk::Shared
{

struct RootSettings;

// Empty when the environment doesn't name it.
std::string Setting(const char* name);

// The content beside the program, and the servers and pages that the environment names.
RootSettings SettingsOfEnvironment();

} // namespace Vorsk::Shared
