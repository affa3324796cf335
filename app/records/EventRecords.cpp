#include "app/records/StoredRecords.h"
#include "core/storage/StorageRegistration.h"
#include "events/EventParticipation.h"
#include "events/EventPromotedData.h"
#include "events/OnlineEventRecords.h"
#include "events/WorldMissionManager.h"

#include <vector>

namespace Vorsk::Shared
{

using Engine::ContainerBuilder;
using enum PlayerChange;

void InstallEventRecords(ContainerBuilder& builder)
{
    using namespace Online;
    RegisterLocalStorage<PluginClientState>(builder, "PluginClientState");
    RegisterLocalStorage<std::vector<EventParticipation>>(builder, "List`1", KeepsEach);
    RegisterLocalStorage<std::vector<OnlineEventInfo>>(builder, "OnlineEventInfos", KeepsEach);
    RegisterLocalStorage<std::vector<WorldEventInstanceEntry>>(builder, "WorldEventInstances", KeepsEach);
    RegisterLocalStorage<std::vector<OnlineEventOfflineProgress>>(builder, "OnlineOfflineStatus", KeepsEach);
    RegisterLocalStorage<std::vector<WorldEventDuelResponse>>(builder, "CachedServerDuels");
    RegisterLocalStorage<std::vector<WorldEventDuelLeveProgress>>(builder, "UnsentDuelResults", KeepsEach);
    RegisterLocalStorage<DuelMetaData>(builder, "DuelMetaData");
    RegisterLocalStorage<std::vector<EventPromotedData>>(builder, "EventPromotionData", KeepsEach);
    RegisterLocalStorage<EoCLureData>(builder, "EoCLureData", KeepsEach);
    RegisterLocalStorage<WorldMissionParticipation>(builder, "WorldMissionParticipation", KeepsEach);
}

} // namespace Vorsk::Shared
