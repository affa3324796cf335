#pragma once

#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Shows whether the button beside it can be used, and while its touch is being answered, dots instead of the
// words.
class ButtonLook : public Engine::Component
{
public:
    Engine::Asset<Engine::Sprite> Rest;
    Engine::Asset<Engine::Sprite> Off;
    Engine::Color OffLabel; // darkens the words
    Engine::Ref<Engine::Text> Label;
    Engine::Ref<Engine::Object> Dots;
    bool IsWaiting = false;

    // The colours of another kind of button, with the own words.
    void WearColorsOf(const ButtonLook& other);
    // Takes no touches meanwhile.
    void SetWaiting(bool isWaiting);

    void OnCreate() override { SetWaiting(IsWaiting); }
    void OnLateUpdate() override;
};
BOOST_DESCRIBE_STRUCT(ButtonLook, (), (Rest, Off, OffLabel, Label, Dots, IsWaiting))

} // namespace Vorsk::Shared
