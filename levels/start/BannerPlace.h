#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Where the banner of an event hangs below a popup. The popup moves up for it, and the banner gets smaller on
// a screen that is too short for both.
class BannerPlace : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> window;

    void OnLayout() override;
};
BOOST_DESCRIBE_STRUCT(BannerPlace, (), (window))

} // namespace Vorsk::Shared
