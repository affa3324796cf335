#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Shows the world as large as canvases are: a unit of it covers a hundred of theirs.
class CanvasCamera : public Engine::Component
{
public:
    void OnCreate() override;

private:
    void FitScreen();

    Engine::Connection _resized;
};
BOOST_DESCRIBE_STRUCT(CanvasCamera, (), ())

} // namespace Vorsk::Shared
