/*
 * Plays one swipe after another in the same open view and checks, for each type, the two texts it
 * shows and when its task ends. Because the view is opened only once, a swipe has to leave it fit
 * for the next.
 */
#include "RaceAtHome.h"
#include "events/races/RaceSwipeView.h"

namespace Vorsk::Shared
{

class RaceSwipe : public RaceAtHome
{
};

TEST_F(RaceSwipe, SaysHowTheRaceGoesOn)
{
    HideHome();
    auto& swipe = Open<RaceSwipeView>("events/RaceSwipe", *Game.Home().Scene.FindPath("Popups"));
    using enum RaceSwipeTypes;
    const std::pair<RaceSwipeTypes, const char*> cases[] = {
        {SwipeWon, "You won the race!/"},
        {SwipePosition, "Your place: 3/"},
        {SwipeTimeOutHeadline, "Time is up/Only finishers win prizes."},
        {SwipeTimeOutSub, "Time is up/Only finishers win prizes."},
        {SwipeLevelFailedHeadline, "Out of the race/You can try again."},
        {SwipeLevelFailedSub, "Out of the race/You can try again."},
        {SwipeRestart, "A new race starts/"},
        {SwipeBackInRace, "Back in the race/"},
        {SwipeOutOfRace, "Out of the race/"},
    };
    for (const auto& [type, texts] : cases)
    {
        // The same "3" goes to each type, but only the expected text of SwipePosition contains it.
        const Engine::Task<> played = swipe.Play(Game.Get<Audio::IAudioService>(), type, "3");
        Game.Step(20);
        EXPECT_EQ(swipe.mainText->Content + "/" + swipe.subText->Content, texts);
        EXPECT_FALSE(played.IsDone());
        // The swipe must still run after 20 steps and be over after 110.
        Game.Step(90);
        EXPECT_TRUE(played.IsDone());
    }
}

} // namespace Vorsk::Shared
