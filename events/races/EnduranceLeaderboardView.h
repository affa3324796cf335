#pragma once

#include "events/races/EnduranceTopPlaceView.h"
#include "events/races/RaceLeaderboardView.h"

namespace Vorsk::Shared
{

// The long run, which the first three win who have all levels behind them: events/LongRun.
class EnduranceLeaderboardView final : public RaceLeaderboardView
{
public:
    std::vector<Engine::Ref<EnduranceTopPlaceView>> topPlaceViews; // the first place first

    EnduranceLeaderboardView()
        : RaceLeaderboardView(
              {.TrackedName = UIElementNames::EnduranceLeaderboardPopup, .PrizePlaces = 3, .FewestLanes = 9})
    {
    }
    void OnCreate() override;

private:
    int LevelCount() const override;
    void SetupPrizes() override;
    Arrival ArrivalOf(std::size_t place) const override;
    void SetupWinners(const RacerProfiles& profiles) override;
    void Celebrate() override;
    void ReturnToRace() override { Hide(); }

    const Reward& PrizeOf(std::size_t place) const;
    void ShowPrizeOf(std::size_t place);

    std::vector<Engine::Connection> _prizeClicks;
};
BOOST_DESCRIBE_STRUCT(EnduranceLeaderboardView, (RaceLeaderboardView), (topPlaceViews))

} // namespace Vorsk::Shared
