#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// Closes the picture round the pet when a rescue or lure level is failed, and opens it again.
class LooneyTunesCircleManager : public Engine::Component
{
public:
    Engine::Task<> LooneyToonsSequence(bool /*lure*/) { co_return; }
    Engine::Task<> ReverseLooneyToonsSequence(bool /*stillFailed*/) { co_return; }
};
BOOST_DESCRIBE_STRUCT(LooneyTunesCircleManager, (), ())

} // namespace Vorsk::Game
