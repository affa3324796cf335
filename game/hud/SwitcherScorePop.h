/*
 * A short-lived label that is filled and set moving by one call of Setup and destroys its own
 * object at the end.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

#include <functional>

namespace Vorsk::Game
{

// Rises and fades where a piece has scored.
class SwitcherScorePop : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> _rectTransform;
    Engine::Ref<Engine::Image> _image;
    Engine::Ref<Engine::Text> _text;
    // In seconds, for both the rise and the fade. The fade divides by it, so it must be above 0.
    float _duration = 1.5f;

    // It goes by itself.
    void Setup(Engine::Asset<Engine::Sprite> img, int amount, std::function<void()> onComplete);

    void OnUpdate() override;

private:
    float _currentTime = 0;
};
BOOST_DESCRIBE_STRUCT(SwitcherScorePop, (), (_rectTransform, _image, _text, _duration))

} // namespace Vorsk::Game
