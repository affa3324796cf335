#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <functional>

namespace Engine
{
class Camera;
}

namespace Vorsk::Shared
{

class TutorialArrowView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> self;

    // Its target may move: a bar slides, or the phone is unfolded.
    std::function<void()> Follow;

    void OnLayout() override
    {
        if (Follow)
            Follow();
    }
};
BOOST_DESCRIBE_STRUCT(TutorialArrowView, (), (self))

// Points the one arrow of a scene at things. Offsets keep it away from them; they are pixels of a screen that
// is 1920 wide. Angles turn it clockwise.
class ArrowPointerSystem
{
public:
    explicit ArrowPointerSystem(TutorialArrowView& tutorialArrowView)
        : _tutorialArrowView(tutorialArrowView)
    {
    }

    void ShowArrowPointerWorldToScreen(Engine::Object& go, const Engine::Camera& cam, Engine::Vec2f offset,
                                       float angle);
    // At a part of the interface.
    void ShowArrowPointerOnScreen(Engine::Object& go, const Engine::Camera& cam, Engine::Vec2f offset,
                                  float angle);
    void HideArrowPointer();

private:
    void EnableArrow(Engine::Object& go, std::function<Engine::Vec2f(Engine::Vec3f)> toPixel,
                     const Engine::Camera& cam, Engine::Vec2f offset, float angle);

    TutorialArrowView& _tutorialArrowView;
    bool _showingArrow = false;
};

} // namespace Vorsk::Shared
