#pragma once

#include "core/AbTestGroup.h"
#include "engine/base/Event.h"

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Dorvik::Events
{
class AbTestTracking;
}

namespace Vorsk::Shared
{

// The player's group in the test of different orders of levels. It stays the same for good.
class AbTestingHandler
{
public:
    static constexpr auto TestId = "LevelTest1";

    AbTestingHandler(Dorvik::Events::AbTestTracking& abTestTracking, Core::IKeyValueStore& preferences);

    AbTestGroup GetGroup() const;
    bool HasGroup() const { return GetGroup() != AbTestGroup::None; }

    // Draws a group for a player without one, and reports it.
    void TryAssignGroup();
    // Draws it only. False when there was one.
    bool AssignGroup();

    // The lists of levels have to be read again.
    const Engine::Event<AbTestGroup>& GroupAssigned() const { return _groupAssigned; }

private:
    Dorvik::Events::AbTestTracking& _abTestTracking;
    Core::IKeyValueStore& _preferences;
    Engine::Event<AbTestGroup> _groupAssigned;
};

} // namespace Vorsk::Shared
