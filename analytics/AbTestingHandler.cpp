/*
 * Draws a test group at random for a player without one and keeps it in the key-value store.
 * GetGroup reads the store each time, so no copy here can go stale. TryAssignGroup announces and
 * reports a group only when AssignGroup has just drawn it.
 */
#include "analytics/AbTestingHandler.h"

#include "analytics/events/AbTestTracking.h"
#include "core/KeyValueStore.h"

#include <random>

namespace Vorsk::Shared
{

AbTestingHandler::AbTestingHandler(Dorvik::Events::AbTestTracking& abTestTracking,
                                   Core::IKeyValueStore& preferences)
    : _abTestTracking(abTestTracking)
    , _preferences(preferences)
{
}

AbTestGroup AbTestingHandler::GetGroup() const
{
    return static_cast<AbTestGroup>(_preferences.GetInt(AbTestingGroupPrefKey, 0));
}

void AbTestingHandler::TryAssignGroup()
{
    if (!AssignGroup())
        return;
    // Raised after the store is written, so a listener that calls GetGroup already sees the new
    // group.
    _groupAssigned.Raise(GetGroup());
    _abTestTracking.AbCaseAssigned(TestId, 0, static_cast<std::int64_t>(GetGroup()));
}

bool AbTestingHandler::AssignGroup()
{
    if (HasGroup())
        return false;
    std::random_device random;
    // Both ends are included: Control and GroupC can be drawn as well.
    std::uniform_int_distribution groups(static_cast<int>(AbTestGroup::Control),
                                         static_cast<int>(AbTestGroup::GroupC));
    _preferences.SetInt(AbTestingGroupPrefKey, groups(random));
    return true;
}

} // namespace Vorsk::Shared
