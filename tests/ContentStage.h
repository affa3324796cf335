/*
 * Gives tests a stage with the pictures, clips, skeletons and templates of the content folder
 * loaded and the component kinds registered, whose time moves only when a test steps it.
 */
#pragma once

#include "core/VorskHaptics.h"
#include "engine/base/Haptics.h"
#include "engine/base/Preferences.h"
#include "engine/stage/Content.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/motion/Motion.h"

#include <chrono>

namespace Vorsk::Shared
{

// A stage for the templates in content/, with a motor that counts its pulses.
struct ContentStage
{
    ContentStage()
    {
        const std::filesystem::path content = Engine::ContentFolder();
        Engine::AddPictures(Assets, content);
        Engine::AddClips(Assets, content);
        Engine::AddSkeletons(Assets, content);
        Engine::AddTemplates(Assets, content, Components);
        Engine::AddDrawing(Components);
        Engine::AddInterface(Components);
        Engine::AddMotion(Components);
        Engine::AddFigures(Components);
    }

    void Wait(float seconds)
    {
        // Steps have a fixed length, so the time is rounded up: Wait(0.05f) runs four steps, 64 ms
        // in all, and Wait(0) none.
        for (; seconds > 0; seconds -= 0.016f)
            Stage.Step(std::chrono::milliseconds(16));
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
    CountingMotor Motor;
    Engine::MemoryPreferences Preferences;
    // Stays last: members are built in the order of declaration, and this one needs the motor, the
    // preferences and the stage's clock.
    Core::VorskHaptics Haptics{Motor, Preferences, Stage.Clock};
};

} // namespace Vorsk::Shared
