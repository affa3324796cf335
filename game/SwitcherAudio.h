#pragma once

#include "engine/base/Event.h"

#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Switcher
{
class SwitcherSimulation;
struct LevelConfigData;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

// The sounds of the board's own events: swaps, matches and shuffles. Items have theirs in their views.
class SwitcherAudio
{
public:
    SwitcherAudio(Switcher::SwitcherSimulation& simulation, Audio::IAudioService& audio,
                  Core::VorskHaptics& haptics);

private:
    std::vector<Engine::Connection> _connections;
};

// Levels with a pet have music of their own.
void PlayLevelMusic(Audio::IAudioService& audio, const Switcher::LevelConfigData& level);
void StopLevelMusic(Audio::IAudioService& audio);

// Ends what would play on when its level is gone.
void StopAllLoopingSounds(Audio::IAudioService& audio);

} // namespace Vorsk::Game
