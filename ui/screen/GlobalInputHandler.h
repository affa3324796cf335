#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/Vector.h"

namespace Engine
{
class Input;
struct Screen;
} // namespace Engine

namespace Vorsk::Shared
{

// Tells of fingers anywhere on the screen, whatever lies under them and also while a palm rests on its edge.
// Places count from the upper left corner in pixels.
class GlobalInputHandler final : public Engine::ITickable
{
public:
    GlobalInputHandler(const Engine::Input& input, const Engine::Screen& screen)
        : _input(input)
        , _screen(screen)
    {
    }

    Engine::Event<Engine::Vec3f> OnPointerDown;
    // All its handlers are dropped after one press, those that join meanwhile too.
    Engine::Event<> OnPointerDownOnce;
    Engine::Event<Engine::Vec3f> OnPointerUp;

    // The next press; one that is being handled doesn't count.
    Engine::Task<> AwaitablePointerDown();

    void Tick() override;

private:
    const Engine::Input& _input;
    const Engine::Screen& _screen;
};

} // namespace Vorsk::Shared
