#pragma once

#include "engine/base/Vector.h"

#include <string>

namespace Engine
{
class IApplication;
class IDevice;
} // namespace Engine

namespace Vorsk::Core
{

// On what the game runs, a line for each fact, for logs and reports of bugs. What the device doesn't tell is
// empty, or 0.
std::string GetDeviceInfoString(const Engine::IApplication& application, const Engine::IDevice& device,
                                Engine::Vec2f screen);

} // namespace Vorsk::Core
