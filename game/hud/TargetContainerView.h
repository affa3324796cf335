#pragma once

#include "engine/stage/Component.h"
#include "switcher/items/Goals.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Game
{

// What is left to collect, as pictures with numbers. The offer of more moves shows it too.
class TargetContainerView : public Engine::Component
{
public:
    void SetupGoals(const std::vector<Switcher::Goal>&) {}
};
BOOST_DESCRIBE_STRUCT(TargetContainerView, (), ())

} // namespace Vorsk::Game
