#pragma once

#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Developer
{

// Marks a scene in which a server plays levels.
class ServerConsole : public Engine::Component
{
};
BOOST_DESCRIBE_STRUCT(ServerConsole, (), ())

} // namespace Vorsk::Developer
