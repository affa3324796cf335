#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "online/ReleaseMetadata.h"

#include <cstdint>
#include <limits>
#include <vector>

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared::Online
{

// The releases that the backend has announced: the one in force and those to come.
class ReleaseMetaDataCache
{
public:
    // Until the server has named a last level, all that are here can be played.
    static constexpr std::int64_t EveryLevel = std::numeric_limits<std::int32_t>::max();

    ReleaseMetaDataCache(IMutableStorage<std::vector<ReleaseMetadata>>& storage,
                         const Core::IDateTimeProvider& dateTimeProvider);

    // The release in force; before the first is out, the first that was announced.
    ReleaseMetadata GetActiveData() const;
    void NewDataReceived(const ReleaseMetadata& data);

    Engine::Event<> OnReleaseMetaDataUpdated;

private:
    IMutableStorage<std::vector<ReleaseMetadata>>& _storage;
    const Core::IDateTimeProvider& _dateTimeProvider;
};

} // namespace Vorsk::Shared::Online
