/*
 * Gives interface tests a stage with a phone's screen, the kit's controls, the services they ask
 * for and a finger to tap with. The constructor sets all this up, so a test only adds a canvas,
 * makes templates on it and taps components. A test that needs more services calls Provide before
 * it makes the objects that use them.
 */
#pragma once

#include "ContentStage.h"
#include "engine/base/Container.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Font.h"
#include "engine/stage/Rect.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Localization.h"
#include "ui/controls/Registration.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace Vorsk::Shared
{

// A phone with the interface kit on it, and a finger.
class KitTest : public testing::Test, protected ContentStage
{
protected:
    KitTest()
        : Services(
              [this](Engine::ContainerBuilder& builder)
              {
                  builder.Instance(Stage);
                  builder.Instance(Assets);
                  builder.Instance(Texts);
                  builder.Instance(Haptics);
              })
    {
        AddControls(Components);
        Stage.Screen.Size = Stage.Screen.SafeMax = {540, 960};
        Stage.DefaultFont = Assets.Load<Engine::Font>("round");
        Stage.Root().SetServices(Services);
        Stage.Root().AddChild("Touches").Add<Engine::EventSystem>();
    }

    // Services of the test's own.
    void Provide(const Engine::Installer& install)
    {
        // The new scope has Services as its parent, so what the test doesn't install itself is
        // still found there.
        More = std::make_unique<Engine::Scope>(install, &Services);
        Stage.Root().SetServices(*More);
    }

    Engine::Object& Make(const std::string& path, Engine::Object& parent)
    {
        return Stage.Instantiate(Assets.Load<Engine::Template>(path), parent);
    }

    Engine::Object& AddCanvas()
    {
        Engine::Object& canvas = Stage.Root().AddChild("Canvas");
        canvas.Add<Engine::Rect>();
        canvas.Add<Engine::Canvas>();
        return canvas;
    }

    void Tap(const Engine::Component& target)
    {
        // The target's world position is turned into a pixel, so the finger goes through the same
        // input as a real one. A frame passes after the press and another after the lift, so that
        // they are seen as two events and handled before the test goes on.
        const Engine::Vec3f place = target.Owner().WorldPosition();
        const Engine::Vec2f pixel = Engine::Canvas::ToScreen(Stage.Screen, {place.x, place.y});
        Stage.Input.Press(0, pixel);
        Wait(0.016f);
        Stage.Input.Lift(0, pixel);
        Wait(0.016f);
    }

    // Texts has to stand before Services, whose installer hands it over. More comes last, so it is
    // gone before the scope it builds on.
    Engine::Localization Texts{Engine::ContentFolder() / "texts", "en"};
    Engine::Scope Services;
    std::unique_ptr<Engine::Scope> More;
};

} // namespace Vorsk::Shared
