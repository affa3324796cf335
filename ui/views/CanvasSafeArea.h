#pragma once

#include "engine/base/Application.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Moves a bar at the top or bottom of the screen away from notches and system bars. What AboveDimmer lifts
// can't have one itself, only its parent: it would move in the wrong place, and its copy twice.
class CanvasSafeArea : public Engine::Component
{
public:
    bool topSide = true;
    Engine::Ref<Engine::Rect> self;

    void Construct(const Engine::IApplication& application) { _application = &application; }
    void OnCreate() override;

private:
    void Place();

    const Engine::IApplication* _application = nullptr;
    float _move = 0;
    Engine::Connection _resized;
};
BOOST_DESCRIBE_STRUCT(CanvasSafeArea, (), (topSide, self))

} // namespace Vorsk::Shared
