#pragma once

#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Comes out of what lies below it, and goes back into it. The later call has the last word. Once it goes,
// touches reach what lies behind it. It needs a CanvasGroup.
class FadingView : public Engine::Component
{
public:
    float Seconds = 0.2f;

    void Show();
    void Hide();
};
BOOST_DESCRIBE_STRUCT(FadingView, (), (Seconds))

} // namespace Vorsk::Shared
