#pragma once

#include "engine/stage/Component.h"
#include "world/plugins/IWorldPlugin.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// Keeps the place of an event to come: it takes part in nothing yet.
class PetPlaytimeWorldPlugin : public Engine::Component, public IWorldPlugin
{
public:
    Engine::Task<> Configure(Shared::Online::PluginConfig) override { co_return; }
};
BOOST_DESCRIBE_STRUCT(PetPlaytimeWorldPlugin, (), ())

} // namespace Vorsk::World
