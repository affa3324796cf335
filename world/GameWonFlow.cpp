#include "world/GameWonFlow.h"

#include "economy/GameToWorldContext.h"
#include "economy/Rewards.h"
#include "events/CollectionManager.h"
#include "levels/FeatureUnlockManager.h"
#include "ui/screen/GlobalInputHandler.h"
#include "world/LevelAwards.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/plugins/WorldRewardDelivery.h"
#include "world/yard/HomeScreenController.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::GameToWorldContext;

bool GameWonFlow::CanSkip() const
{
    constexpr FeatureId lessons[] = {FeatureId::FirstRescue, FeatureId::SecondRescue, FeatureId::FirstLure,
                                     FeatureId::NurtureEvent, FeatureId::FirstFeeding};
    return std::ranges::none_of(lessons, [this](FeatureId feature)
                                { return _with.Features.UnlocksAtCurrentLevel(feature); });
}

Engine::Task<> GameWonFlow::PlayAsync(const GameToWorldContext& context)
{
    Engine::Completion<> skip;
    Engine::Connection tapped;
    if (CanSkip())
        tapped = _with.Input.OnPointerDownOnce.Connect([&] { skip.Complete(); });
    co_await HandOutAsync(context, skip);
    if (skip.IsDone())
        co_await SummariseAsync();
    else
        co_await _with.Rewards.DeliverRewards(skip);
}

// After a skip each of these does without its show.
Engine::Task<> GameWonFlow::HandOutAsync(const GameToWorldContext& context, Engine::Completion<>& skip)
{
    if (_with.Features.HasUnlocked(FeatureId::ForeshadowLadder, false))
        co_await _with.Awards.AwardPetToken(context);
    co_await _with.Plugins.OnEventHandout(context, skip);
    co_await _with.Awards.VisualiseCollectEvent(context, skip);
    co_await _with.Awards.VisualiseCoins(context, skip);
}

Engine::Task<> GameWonFlow::SummariseAsync()
{
    std::vector<Shared::Reward> rewards;
    for (const auto& [event, reached] : _with.Collection.Rewards)
        rewards.insert(rewards.end(), reached.begin(), reached.end());
    _with.Collection.Rewards.clear(); // or the next popup would show them again
    co_await _with.Home.QuickGameWonSequence(std::move(rewards), _with.Collection.EventGains,
                                             _with.Collection.GatheredCurrencies());
}

} // namespace Vorsk::World
