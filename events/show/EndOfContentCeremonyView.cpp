/*
 * Plays the closing scene of the show for one player: place, prize, tap, and the prize's flight.
 * StartPanel hands PlayAsync to Run; it sets up everything that depends on the place, lets Spawn
 * make one icon for each amount, and then waits for the clip and the tap. The icons and the
 * amounts go on to the reward flights together, and the object is switched off when these are
 * done.
 */
#include "events/show/EndOfContentCeremonyView.h"

#include "core/VorskHaptics.h"
#include "engine/stage/Stage.h"
#include "events/ladder/IRewardFlights.h"

#include <algorithm>
#include <cstddef>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

constexpr float iconScale = 1.5f;

} // namespace

Engine::Task<> EndOfContentCeremonyView::StartPanel(Reward reward, std::int32_t placement)
{
    return Run(PlayAsync(std::move(reward), placement));
}

Engine::Task<> EndOfContentCeremonyView::PlayAsync(Reward reward, std::int32_t placement)
{
    // Places count from 1: with three entries, place 3 still gets the trophy and place 4 doesn't.
    const bool isTopThree = placement <= std::ssize(topThreePlacement);
    trophyWrapper->SetActive(isTopThree);
    belowTopThreeWrapper->SetActive(!isTopThree);
    // Index 0 stands for place 1, so place 2 switches on index 1 alone; below the top three none
    // matches.
    for (std::size_t index = 0; index < topThreePlacement.size(); ++index)
        topThreePlacement[index]->SetActive(std::cmp_equal(index + 1, placement));
    belowTopThreeText->String = {.Table = "Meta",
                                 .Key = "Event_EndOfContentPlacementBelowTopThree",
                                 .Arguments = {std::to_string(placement)}};
    Owner().SetActive(true);
    // Must come before the amounts are moved out of the reward further down.
    std::vector<Engine::Ref<RewardItemView>> icons = Spawn(reward, isTopThree);
    _haptics->MediumHaptic();
    co_await animation->PlayAndWaitAsync("Show");
    co_await AwaitClick(*fullButton);

    // Not awaited, so the panel leaves while the prize is flying.
    animation->Play("Hide");
    co_await _flights->RewardSequence(std::move(icons), std::move(reward.CurrencyAmounts), false, true);
    Owner().SetActive(false);
}

std::vector<Engine::Ref<RewardItemView>> EndOfContentCeremonyView::Spawn(const Reward& reward,
                                                                         bool isTopThree)
{
    std::vector<Engine::Ref<RewardItemView>> icons;
    for (const ConsumableAmount& amount : reward.CurrencyAmounts)
    {
        auto& icon = Stage()
                         .Instantiate(itemTemplate, isTopThree ? *container : *belowTopThreeSpawnPoints)
                         .Get<RewardItemView>();
        _icons->CreateIcon(icon, amount);
        icon.Owner().LocalScale = {iconScale, iconScale, 1};
        if (isTopThree)
        {
            // The icons made so far give the next place: with three points the fourth icon gets
            // min(3, 2) = 2 and joins the third. The list needs at least one point.
            const std::size_t place = std::min(icons.size(), topThreeSpawnPoints.size() - 1);
            icon.Owner().SetWorldPosition(topThreeSpawnPoints[place]->WorldPosition());
        }
        icon.PlayAnimation(*_audio);
        icons.emplace_back(icon);
    }
    return icons;
}

} // namespace Vorsk::Shared
