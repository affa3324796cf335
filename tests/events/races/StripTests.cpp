/*
 * Shows the race strips below the play popup and checks who is in their rows, how the pets feel,
 * how tall a strip is and how it looks. A test fills Races.Instances, and in one case News, and
 * then calls Open, which replaces the strip under the popup and shows it; Faces turns the rows
 * into a short string to compare. The races have to be set before Open, because it shows the strip
 * at once.
 */
#include "RaceAtHome.h"
#include "events/races/PlayPopupBottomRace.h"
#include "events/races/PlayPopupBottomRaceLeaderboard.h"

#include <string_view>

namespace Vorsk::Shared
{

// Below the play popup.
class RaceStrips : public RaceAtHome
{
protected:
    RaceStrips()
    {
        Game.Tap(Game.Home().Play);
        EXPECT_TRUE(Game.StepUntil([&] { return _popup.IsShown(); }, 300));
        // Comes last, because the popup is opened by a tap on the home's own button.
        HideHome();
    }

    template <class Strip>
    Strip& Open(const std::string& path)
    {
        // The strip of the case before would otherwise stay beside the new one. References to it
        // must not be used after this.
        _popup.bottomAttachmentPoint->DestroyChildren();
        auto& strip = RaceAtHome::Open<Strip>(path, *_popup.bottomAttachmentPoint);
        strip.Show();
        Game.Step(60);
        return strip;
    }

    // The faces that the rows show, one a letter: the player, others, nobody.
    static std::string Faces(const PlayPopupBottomRace& strip)
    {
        std::string faces;
        // Asks first whether there is a face at all, so a row without one counts as nobody
        // whatever its background shows.
        for (const auto& row : strip.items)
            faces += !row->profileBgContainer->IsActive() ? '.' : row->ownBackground->IsActive() ? 'P' : 'o';
        return faces;
    }

private:
    PlayPopupView& _popup = Game.Get<PlayPopupView>();
};

TEST_F(RaceStrips, ShowThePlayerWhereverHeIs)
{
    struct Case
    {
        std::vector<int> Scores;
        int Player;
        const char* Faces;
    };
    // Two rows are shown. Alone, the player leaves the second one empty; as the last of five he
    // stands in the second, below one other racer.
    for (const auto& [scores, player, faces] :
         {Case{{3}, 0, "P."}, {{3, 2}, 0, "Po"}, {{4, 3, 2, 1, 1}, 4, "oP"}})
    {
        Races.Instances[EventId::AgilityRace].items = Racers(scores, player);
        auto& strip = Open<PlayPopupBottomRace>("events/HurdleStrip");
        EXPECT_EQ(Faces(strip), faces);
        // The position of P in the expected string is also the index of his row.
        const auto own = std::string_view(faces).find('P');
        EXPECT_EQ(&strip.GetSelfTransform()->Owner(), &strip.items[own]->PetHolder());
    }
}

TEST_F(RaceStrips, ShowThePlayerAlsoBehindWhoHasLeftTheGame)
{
    constexpr std::int64_t unknown = 77;
    // The racer nobody knows still takes the first row, so the player comes second and is not
    // shown alone.
    Races.Instances[EventId::AgilityRace].items = {{.userId = unknown, .score = 3},
                                                   {.userId = Player(), .score = 2}};
    EXPECT_EQ(Faces(Open<PlayPopupBottomRace>("events/HurdleStrip")), "oP");
}

TEST_F(RaceStrips, TellWhoHasOvertakenThePlayerMeanwhile)
{
    // Before the news the player leads with 3 against 2; after it somebody else has 4 and he is
    // second with his 3. The news gets in only through Refresh, so the strips have to ask for it
    // themselves.
    for (const EventId event : {EventId::AgilityRace, EventId::EndOfContent})
    {
        Races.Instances[event].items = Racers({3, 2}, 0);
        Races.News[event].items = Racers({4, 3}, 1);
    }
    EXPECT_EQ(Faces(Open<PlayPopupBottomRace>("events/HurdleStrip")), "oP");
    const auto& show = Open<PlayPopupBottomRaceLeaderboard>("events/ShowStrip");
    EXPECT_EQ(show.items[0]->amount->Content, "4");
}

// Out of the race, and back in it.
TEST_F(RaceStrips, FeelWithThePlayer)
{
    Races.Instances[EventId::AgilityRace].items = Racers({3, 2}, 0);
    auto& strip = Open<PlayPopupBottomRace>("events/HurdleStrip");
    const auto moods = [&]
    {
        Game.Step(5);
        return strip.items[0]->Pet().Current()->Name + " " + strip.items[1]->Pet().Current()->Name;
    };
    EXPECT_EQ(moods(), "HappyIdle HappyIdle");
    // A mood outlasts the next Show: the pets stay sad until SetAllAsHappy, and happy after it.
    strip.SetupAsSad();
    strip.Show();
    EXPECT_EQ(moods(), "Sad Sad");
    strip.SetAllAsHappy();
    EXPECT_EQ(moods(), "HappyIdle HappyIdle");
    strip.Show();
    EXPECT_EQ(moods(), "HappyIdle HappyIdle");
}

// Who comes first to a show stands alone.
TEST_F(RaceStrips, AreAsTallAsTheirRows)
{
    Races.Instances[EventId::EndOfContent].items = Racers({0}, 0);
    const auto& strip = Open<PlayPopupBottomRaceLeaderboard>("events/ShowStrip");
    // Twice the height of a row would mean that room is kept for a second racer who is not there.
    EXPECT_LT(strip.Owner().Get<Engine::Rect>().Height(),
              2 * strip.items[0]->Owner().Get<Engine::Rect>().Height());
}

TEST_F(RaceStrips, LookAsTheyShould)
{
    // The player is second of five here, then fifth of seven and at last seventh of seven, so the
    // pictures show him at different places in the race.
    Races.Instances[EventId::AgilityRace].items = Racers({3, 2, 2, 1, 0}, 1);
    Open<PlayPopupBottomRace>("events/HurdleStrip");
    Expect("hurdle-strip");
    Races.Instances[EventId::EnduranceRace].items = Racers({9, 5, 3, 3, 2, 1, 0}, 4);
    Open<PlayPopupBottomRace>("events/RunStrip");
    Expect("run-strip");
    Races.Instances[EventId::EndOfContent].items = Racers({420, 399, 180, 160, 150, 30, 7}, 6);
    Open<PlayPopupBottomRaceLeaderboard>("events/ShowStrip");
    Expect("show-strip");
}

} // namespace Vorsk::Shared
