#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// The columns beside the yard for the icons of events and offers.
class MetaEventContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> EventIconParentLeft;
    Engine::Ref<Engine::Object> EventIconParentRight;
};
BOOST_DESCRIBE_STRUCT(MetaEventContainerView, (), (EventIconParentLeft, EventIconParentRight))

} // namespace Vorsk::World
