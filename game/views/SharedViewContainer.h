#pragma once

namespace Vorsk::Core
{
class RandomSource;
class VorskHaptics;
} // namespace Vorsk::Core

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Switcher
{
class SwitcherSimulation;
}

namespace Vorsk::Game
{

class SwitcherGridView;
class VfxFactory;
struct SwitcherGameSettings;

// What the item views of a level work with. It owns nothing.
struct SharedViewContainer
{
    SwitcherGridView& GridView;
    Switcher::SwitcherSimulation& Simulation; // to listen to and to read, never to change
    const SwitcherGameSettings& Settings;
    Game::VfxFactory& VfxFactory;
    Audio::IAudioService& Audio;
    Core::VorskHaptics& Haptics;
    Core::RandomSource& Random; // for looks. Never the level's own: views must not change how a level ends.
};

} // namespace Vorsk::Game
