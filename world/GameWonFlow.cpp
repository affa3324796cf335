#include "world/GameWonFlow.h"

#include "core/Attempt.h"
#include "economy/GameToWorldContext.h"
#include "levels/FeatureUnlockManager.h"
#include "ui/screen/FastForward.h"
#include "ui/screen/GlobalInputHandler.h"
#include "world/LevelAwards.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/plugins/WorldRewardDelivery.h"

#include <algorithm>
#include <utility>

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::GameToWorldContext;

bool GameWonFlow::CanSkip() const
{
    constexpr FeatureId lessons[] = {FeatureId::FirstRescue, FeatureId::SecondRescue, FeatureId::FirstLure,
                                     FeatureId::NurtureEvent, FeatureId::FirstFeeding};
    return std::ranges::none_of(lessons, [this](FeatureId feature)
                                { return _features.UnlocksAtCurrentLevel(feature); });
}

Engine::Task<> GameWonFlow::PlayAsync(const GameToWorldContext& context, Engine::Task<> homeInPlace)
{
    Engine::Completion<> skip;
    Engine::Connection tapped;
    if (CanSkip())
        tapped = _input.OnPointerDownOnce.Connect([&] { skip.Complete(); });
    {
        const Shared::DeferredAction hurry = _fastForward.Allow();
        co_await Attempt(std::move(homeInPlace));
        co_await HandOutAsync(context, skip);
        if (skip.IsDone())
            co_return co_await _awards.QuickGameWonSequence();
    }
    co_await _rewards.DeliverRewards(skip);
}

// After a skip each of these does without its show. Whatever fails, the counters end with what he owns.
Engine::Task<> GameWonFlow::HandOutAsync(const GameToWorldContext& context, Engine::Completion<>& skip)
{
    if (_features.HasUnlocked(FeatureId::ForeshadowLadder, false))
        co_await Attempt(_awards.AwardPetToken(context));
    co_await Attempt(_plugins.OnEventHandout(context, skip));
    co_await Attempt(_awards.VisualiseCollectEvent(context, skip));
    co_await _awards.VisualiseCoins(context, skip);
}

} // namespace Vorsk::World
