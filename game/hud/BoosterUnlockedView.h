#pragma once

#include "economy/FeatureId.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Game
{

// Tells of a booster that opens with this level.
class BoosterUnlockedView : public Engine::Component
{
public:
    // Ends when the player may go on.
    Engine::Task<> Show(std::vector<Shared::FeatureId>) { co_return; }
};
BOOST_DESCRIBE_STRUCT(BoosterUnlockedView, (), ())

} // namespace Vorsk::Game
