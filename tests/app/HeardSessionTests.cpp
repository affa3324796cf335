/*
 * Plays the first levels with the sound recorded, and measures it after each step of the game. The
 * listener is connected once the player has agreed, so what came before does not count. It keeps
 * the loudest sample, the longest silence and the longest time with more than one tune, and the
 * test checks these at the end.
 */
#include "app/PlayedGame.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace Vorsk::Shared
{

namespace
{

constexpr int framesPerSecond = 60;

// Listens to a game, frame by frame.
class Listener
{
public:
    // The handler keeps a pointer to this object, which therefore has to stay where it was made.
    explicit Listener(PlayedGame& game)
        : _game(game)
        , _stepped(game.Stepped.Connect([this] { Listen(); }))
    {
    }

    float Peak = 0;
    float LongestSilence = 0; // in seconds
    float LongestMix = 0;     // of two tunes

private:
    void Listen()
    {
        constexpr float audible = 0.003f;
        float loudest = 0;
        // Records a sixtieth of a second for each frame, so that sound and game keep the same
        // pace.
        for (const float sample : _game.Root->Sound().Record(1.0f / framesPerSecond))
            loudest = std::max(loudest, std::abs(sample));
        Peak = std::max(Peak, loudest);
        Count(loudest < audible, _silence, LongestSilence);
        Count(CountTunes() > 1, _mix, LongestMix);
    }

    // Both groups are counted together: one tune in each, both louder than 0.03, make two.
    int CountTunes()
    {
        constexpr float faint = 0.03f;
        int tunes = 0;
        for (const char* group : {"Music", "Story"})
            for (const auto& [name, loudness] : _game.Root->Sound().Heard(group))
                tunes += loudness > faint;
        return tunes;
    }

    // Thirty frames in a row give half a second. A frame that breaks the row sets it back to 0,
    // while the longest one stays.
    static void Count(bool goesOn, int& frames, float& longest)
    {
        frames = goesOn ? frames + 1 : 0;
        longest = std::max(longest, static_cast<float>(frames) / framesPerSecond);
    }

    PlayedGame& _game;
    Engine::Connection _stepped;
    int _silence = 0;
    int _mix = 0;
};

} // namespace

// From the consent through the first levels: lessons, wins, a loss, a rescue, and home between them.
TEST(HeardSession, HasOneTuneAfterTheOtherAndNoSilence)
{
    PlayedGame game(
        {.Content = Engine::ContentFolder(), .Sound = Engine::SoundTarget::Recording, .Seed = 11});
    ASSERT_TRUE(game.Agree());
    Listener heard(game);
    ASSERT_TRUE(game.StepUntilIn("Game"));
    const auto playLevel = [&]
    {
        game.PlayLevel([](Switcher::SwitcherSimulation& simulation)
                       { return Switcher::FindPossibleSwaps(simulation.Grid()).front(); });
        return game.StepUntilIn("World");
    };
    ASSERT_TRUE(playLevel());
    ASSERT_TRUE(game.MakePet());
    // A lost level leaves the number as it is and is played again.
    while (game.Get<ILevelProgressionManager>().CurrentLevel() < 5)
    {
        ASSERT_TRUE(game.StepUntilHome());
        ASSERT_TRUE(game.OpenLevel());
        ASSERT_TRUE(playLevel());
    }
    EXPECT_LT(heard.LongestSilence, 1);
    EXPECT_LT(heard.LongestMix, 1) << "more than while one fades into the other";
    // One decibel below full scale, about 0.89.
    EXPECT_LT(heard.Peak, std::pow(10.0f, -1.0f / 20));
    // A recording that is nearly silent would pass the limit above, but not this one.
    EXPECT_GT(heard.Peak, 0.5f);
}

} // namespace Vorsk::Shared
