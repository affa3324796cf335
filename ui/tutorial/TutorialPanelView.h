#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Layout.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Explains something. Write its text first: it takes its size from it.
class TutorialPanelView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::Rect> rect;
    Engine::Ref<Engine::Object> Tap; // says that any touch goes on

    void Show()
    {
        Owner().SetActive(true);
        Engine::LayOutNow(rect->Owner());
    }
    void Close() { Owner().SetActive(false); }
};
BOOST_DESCRIBE_STRUCT(TutorialPanelView, (), (text, rect, Tap))

} // namespace Vorsk::Shared
