/*
 * Offers a bounded list of alerts that lies in a storage given from outside, which must outlive
 * the manager, as only a reference is kept.
 */
#pragma once

#include "core/storage/Storage.h"
#include "engine/base/TaskScope.h"
#include "people/AlertData.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{

// The latest that happened between the player and others, the oldest first.
class AlertManager
{
public:
    static constexpr std::size_t MaxAlerts = 30;

    AlertManager(IMutableStorage<std::vector<AlertData>>& storage, const Core::IDateTimeProvider& dates,
                 Engine::FrameClock& clock);

    // The stored list itself, not a copy: AddAlert may move its elements, so keep no iterator or
    // reference to one across it.
    const std::vector<AlertData>& Alerts() const { return _storage.Data(); }
    void AddAlert(AlertType type, std::int64_t fromId, std::int64_t toId, std::int64_t extraData = 0);

private:
    Engine::Task<> SaveSoonAsync();

    IMutableStorage<std::vector<AlertData>>& _storage;
    const Core::IDateTimeProvider& _dates;
    Engine::FrameClock& _clock;
    bool _pendingSave = false;
    // Last, so it is destroyed before the flag that SaveSoonAsync uses.
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
