#include "online/ReleaseMetaDataCache.h"

#include "core/DateTimeProvider.h"

#include <algorithm>

namespace Vorsk::Shared::Online
{

ReleaseMetaDataCache::ReleaseMetaDataCache(IMutableStorage<std::vector<ReleaseMetadata>>& storage,
                                           const Core::IDateTimeProvider& dateTimeProvider)
    : _storage(storage)
    , _dateTimeProvider(dateTimeProvider)
{
    LoadOrReset(_storage);
}

ReleaseMetadata ReleaseMetaDataCache::GetActiveData() const
{
    const std::vector<ReleaseMetadata>& releases = _storage.Data();
    if (releases.empty())
        return {.maxLevel = EveryLevel, .latest = Version(), .minimum = Version()};

    const std::int64_t now = _dateTimeProvider.UtcNow().UnixMilliseconds();
    const ReleaseMetadata* active = nullptr;
    for (const ReleaseMetadata& release : releases)
        if (release.nextRelease < now && (!active || release.nextRelease > active->nextRelease))
            active = &release;
    return active ? *active : releases.front();
}

void ReleaseMetaDataCache::NewDataReceived(const ReleaseMetadata& data)
{
    // Any JSON object reads as a release. One without levels would end the game for everybody.
    if (data.maxLevel < 1)
        return;
    std::vector<ReleaseMetadata>& releases = _storage.Data();
    if (data.nextRelease < _dateTimeProvider.UtcNow().UnixMilliseconds())
    {
        std::erase_if(releases, [&](const auto& other) { return other.nextRelease <= data.nextRelease; });
        releases.insert(releases.begin(), data);
    }
    else
    {
        if (std::ranges::find(releases, data.nextRelease, &ReleaseMetadata::nextRelease) != releases.end())
            return;
        releases.push_back(data);
    }
    _storage.Save();
    OnReleaseMetaDataUpdated.Raise();
}

} // namespace Vorsk::Shared::Online
