/*
 * Plays levels from 25 on with a simple greedy player, starts the game music at each opening and
 * gathers the recorded sound of each frame in one long buffer. The test then measures this buffer
 * for loudness and for its highest peak. A step and a recording of 1/60 second go in pairs, so a
 * minute of frames yields a minute of sound.
 */
#include "core/audio/AudioService.h"
#include "engine/stage/sound/SoundOutput.h"
#include "game/GameTest.h"
#include "tools/music/Loudness.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

namespace Vorsk::Game::Testing
{

class PlayAloud : public GameTest
{
protected:
    PlayAloud()
        : GameTest(Engine::SoundTarget::Recording)
    {
    }

    // A player who takes a moment for each move, and plays one level after the other.
    void PlayFor(int seconds)
    {
        constexpr int thinking = 30; // frames
        int level = 25;
        int still = 0;
        OpenAloud(level);
        for (int frame = 0; frame < seconds * 60; ++frame)
        {
            if (Controller().GoalsHandler().IsLevelCompleted() || !Simulation().Moves().HasMovesLeft())
                OpenAloud(++level);
            // Idle frames alone are counted, so the swipe falls on the 31st of them, however long
            // the pieces fell in between.
            if (Simulation().IdleState().IsGridIdle() && ++still > thinking)
            {
                const auto swaps = Switcher::FindPossibleSwaps(Simulation().Grid());
                const auto best = std::ranges::max_element(swaps, {},
                                                           [](const Switcher::MatchFound& swap)
                                                           { return swap.coordinatesInvolved.size(); });
                // Without a possible swap max_element gives the end, and the player waits for
                // another 31 idle frames.
                if (best != swaps.end())
                    Controller().Input().Swipe(best->first, best->second);
                still = 0;
            }
            Step();
            std::ranges::copy(flow.Sound().Record(1.0f / 60), std::back_inserter(heard));
        }
    }

    std::vector<float> heard;

private:
    void OpenAloud(int level)
    {
        Open(level);
        flow.Services().Get<Audio::IAudioService>().PlayEvent(Audio::AudioEvents::GameMusic);
    }
};

TEST_F(PlayAloud, IsAsLoudAsOtherGamesAndNeverTorn)
{
    PlayFor(60);
    constexpr double secondLoudspeaker = 3;
    // A measured -20 becomes -17 and passes, so the raw value must lie between -21 and -19.
    const double loudness = Engine::MeasureLoudness(heard, 44100) + secondLoudspeaker;
    EXPECT_GT(loudness, -18);
    EXPECT_LT(loudness, -16);
    // The projection compares magnitudes, but max returns the sample with its sign, hence the
    // outer abs. A peak of 0.89 is just below -1 dB.
    const float peak = std::abs(std::ranges::max(heard, {}, [](float sample) { return std::abs(sample); }));
    EXPECT_LT(20 * std::log10(peak), -1);
}

} // namespace Vorsk::Game::Testing
