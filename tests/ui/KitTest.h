#pragma once

#include "core/VorskHaptics.h"
#include "engine/base/Container.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Content.h"
#include "engine/stage/Font.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Motion.h"
#include "ui/controls/Controls.h"

#include <gtest/gtest.h>

#include <chrono>
#include <memory>
#include <string>

namespace Vorsk::Shared
{

// A phone with the interface kit on it, and a finger.
class KitTest : public testing::Test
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
        const std::filesystem::path content = Engine::ContentFolder();
        Engine::AddPictures(Assets, content);
        Engine::AddStyles(Assets, content);
        Engine::AddClips(Assets, content);
        Engine::AddSkeletons(Assets, content);
        Engine::AddTemplates(Assets, content, Components);
        Engine::AddDrawing(Components);
        Engine::AddInterface(Components);
        Engine::AddMotion(Components);
        Engine::AddFigures(Components);
        AddControls(Components);
        Stage.Screen.Size = Stage.Screen.SafeMax = {540, 960};
        Stage.DefaultFont = Assets.Load<Engine::Font>("round");
        Stage.Root().SetServices(Services);
        Stage.Root().AddChild("Touches").Add<Engine::EventSystem>();
    }

    // Services of the test's own.
    void Provide(const Engine::Installer& install)
    {
        More = std::make_unique<Engine::Scope>(install, &Services);
        Stage.Root().SetServices(*More);
    }

    Engine::Object& Make(const std::string& path, Engine::Object& parent)
    {
        return Stage.Instantiate(*Assets.Load<Engine::Template>(path), parent);
    }

    Engine::Object& AddCanvas()
    {
        Engine::Object& canvas = Stage.Root().AddChild("Canvas");
        canvas.Add<Engine::Rect>();
        canvas.Add<Engine::Canvas>();
        return canvas;
    }

    void Wait(float seconds)
    {
        for (; seconds > 0; seconds -= 0.016f)
            Stage.Step(std::chrono::milliseconds(16));
    }

    void Tap(const Engine::Component& target)
    {
        const Engine::Vec3f place = target.Owner().WorldPosition();
        const Engine::Vec2f pixel = Engine::Canvas::ToScreen(Stage.Screen, {place.x, place.y});
        Stage.Input.Press(0, pixel);
        Wait(0.016f);
        Stage.Input.Lift(0, pixel);
        Wait(0.016f);
    }

    struct CountingMotor final : Engine::IHapticDevice
    {
        bool HasVibrator() const override { return true; }
        bool HasAmplitudeControl() const override { return true; }
        void Play(const Engine::HapticPulse&) override { ++Pulses; }
        int Pulses = 0;
    };

    Engine::Assets Assets;
    Engine::ComponentRegistry Components;
    Engine::Stage Stage;
    Engine::Localization Texts{Engine::ContentFolder() / "texts", "en"};
    CountingMotor Motor;
    Engine::MemoryPreferences Preferences;
    Core::VorskHaptics Haptics{Motor, Preferences, Stage.Clock};
    Engine::Scope Services;
    std::unique_ptr<Engine::Scope> More;
};

} // namespace Vorsk::Shared
