#include "events/OnlineEventStore.h"

#include "events/InstanceAnswer.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;
using Instance = WorldEventInstanceEntry;

namespace
{

// The best first, and of equal ones who was there earlier.
void Rank(std::vector<LeaderboardEntry>& rows)
{
    std::ranges::stable_sort(
        rows, {}, [](const LeaderboardEntry& row) { return std::pair(-row.score, row.finishedTs); });
}

// People write the offers by hand. Nobody can win a race without levels, nor join what ends before it begins.
bool CanTakePlace(PluginId plugin, const WorldEventOffer& offer)
{
    const bool isRace = plugin == PluginId::AGILITY_RACE || plugin == PluginId::ENDURANCE_RACE;
    return offer.startTime < offer.endTime && (!isRace || offer.goalNumberOfLevels > 0);
}

} // namespace

OnlineEventStore::OnlineEventStore(IMutableStorage<std::vector<OnlineEventInfo>>& infos,
                                   IMutableStorage<std::vector<Instance>>& instances)
    : _infos(infos)
    , _instances(instances)
{
    LoadOrReset(_infos);
    LoadOrReset(_instances);
    // Earlier versions took it for an event that was over when the player wasn't in one.
    std::erase_if(_instances.Data(), [](const Instance& instance) { return !IsInstance(instance); });
}

OnlineEventInfo* OnlineEventStore::FindInfo(const std::string& onlineEventId) const
{
    const auto info = std::ranges::find(_infos.Data(), onlineEventId, &OnlineEventInfo::eventId);
    return info == _infos.Data().end() ? nullptr : &*info;
}

Instance* OnlineEventStore::FindInstance(const std::string& onlineEventId) const
{
    const auto instance = std::ranges::find(_instances.Data(), onlineEventId, &Instance::eventId);
    return instance == _instances.Data().end() ? nullptr : &*instance;
}

void OnlineEventStore::SaveActivation(const std::string& onlineEventId, PluginId plugin,
                                      const std::optional<WorldEventOffer>& offer)
{
    OnlineEventInfo* info = FindInfo(onlineEventId);
    if (!offer || !CanTakePlace(plugin, *offer))
        std::erase_if(_infos.Data(),
                      [&](const OnlineEventInfo& old) { return old.eventId == onlineEventId; });
    else
    {
        const auto start = Engine::DateTime::FromUnixMilliseconds(offer->startTime);
        const bool isNew = !info || info->isNew || start >= info->eventEndTime;
        (info ? *info : _infos.Data().emplace_back()) = {
            .eventId = onlineEventId,
            .eventIdType = plugin,
            .startTime = start,
            .eventEndTime = Engine::DateTime::FromUnixMilliseconds(offer->endTime),
            .isActive = true,
            .tier = static_cast<std::int32_t>(offer->tier),
            .numberOfLevels = static_cast<std::int32_t>(offer->goalNumberOfLevels),
            .isNew = isNew};
    }
    _infos.Save();
}

void OnlineEventStore::Store(const std::string& onlineEventId, std::optional<Instance> instance)
{
    Instance* known = FindInstance(onlineEventId);
    const bool isNew = instance && !(known && known->eventInstanceId == instance->eventInstanceId);
    if (!instance)
        std::erase_if(_instances.Data(), [&](const Instance& old) { return old.eventId == onlineEventId; });
    else
    {
        instance->eventId = onlineEventId;
        Rank(instance->items);
        (known ? *known : _instances.Data().emplace_back()) = *std::move(instance);
    }
    _instances.Save();
    if (isNew)
        OnJoined.Raise(Instance(*FindInstance(onlineEventId)));
}

} // namespace Vorsk::Shared
