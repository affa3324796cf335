#pragma once

#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Marks the canvas that stays while scenes come and go: kit/CachedUIRoot. Popups that every scene shows are
// below it.
class CachedUIRoot : public Engine::Component
{
};
BOOST_DESCRIBE_STRUCT(CachedUIRoot, (), ())

} // namespace Vorsk::Shared
