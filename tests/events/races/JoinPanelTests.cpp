/*
 * Opens the two join panels one after the other with the home hidden and compares each with its
 * picture, after the hurdle race has been set to tier 1 and 5 levels.
 */
#include "RaceAtHome.h"
#include "events/races/RaceJoinPanelView.h"

#include <utility>

namespace Vorsk::Shared
{

using RaceJoinPanels = RaceAtHome;

TEST_F(RaceJoinPanels, SayWhatARaceAsksAndPays)
{
    HideHome();
    Game.Get<AgilityRaceManager>().SetupConfig({.tier = 1, .numberOfLevels = 5});
    for (const auto& [name, picture] :
         {std::pair("HurdleRace", "hurdle-race-join"), {"LongRun", "long-run-join"}})
    {
        auto& panel =
            Open<RaceJoinPanelView>(std::string("events/Join") + name, *Game.Home().Scene.FindPath("Popups"));
        panel.Owner().SetActive(true);
        panel.OnShow();
        // Written after OnShow, so that this fixed time stands and the picture does not depend on
        // the time left.
        panel.countdownText->SetText("1d 6h");
        Expect(picture);
        panel.OnHide();
        panel.Owner().Destroy();
    }
}

} // namespace Vorsk::Shared
