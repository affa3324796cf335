#pragma once

#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "world/screens/MetaScreenId.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Vorsk::World
{

// Home's pages side by side. Only those that can be seen are active.
class MetaScreensView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> canvasMoveTransform; // around all of them
    std::array<Engine::Ref<Engine::CanvasGroup>, MetaScreenCount> screens;

    // With all pages between them. Only the last one takes touches.
    void EnableScreenRange(MetaScreenId start, MetaScreenId end);
    void DisableAllScreensBut(MetaScreenId id);
    // Shows what is so many pages away from home.
    void Move(float pages);
};
BOOST_DESCRIBE_STRUCT(MetaScreensView, (), (canvasMoveTransform, screens))

} // namespace Vorsk::World
