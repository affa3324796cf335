#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "events/OnlineEventRecords.h"
#include "online/EventRecords.h"

#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// What the device remembers of the server's events: which are offered, and the instances that the player is
// in.
class OnlineEventStore
{
public:
    using Instance = Online::WorldEventInstanceEntry;

    OnlineEventStore(IMutableStorage<std::vector<OnlineEventInfo>>& infos,
                     IMutableStorage<std::vector<Instance>>& instances);

    std::vector<OnlineEventInfo>& Infos() const { return _infos.Data(); }
    std::vector<Instance>& Instances() const { return _instances.Data(); }
    // None for an event that isn't known.
    OnlineEventInfo* FindInfo(const std::string& onlineEventId) const;
    Instance* FindInstance(const std::string& onlineEventId) const;

    // The device learns of an instance that it hasn't known.
    Engine::Event<const Instance&> OnJoined;

    // Nothing takes the stored one away, and so does one that can't take place.
    void SaveActivation(const std::string& onlineEventId, Online::PluginId plugin,
                        const std::optional<Online::WorldEventOffer>& offer);
    void Store(const std::string& onlineEventId, std::optional<Instance> instance);

    void SaveInfos() { _infos.Save(); }
    void SaveInstances() { _instances.Save(); }

private:
    IMutableStorage<std::vector<OnlineEventInfo>>& _infos;
    IMutableStorage<std::vector<Instance>>& _instances;
};

} // namespace Vorsk::Shared
