#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"
#include "levels/FeatureId.h"
#include "online/EventId.h"
#include "ui/views/EventIconView.h"
#include "world/yard/IEventIcons.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{
class EventPopups;
class RewardLadderView;
class WorldEventManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaEventContainerView;
class WorldUIController;

enum class IconParentType : std::int32_t
{
    Left = 0,
    Right = 1,
    PreAttached = 2 // stays where it is
};

// The icons of the live events, in two columns beside the yard. A touch on what the player collects for opens
// its ladder of rewards.
class EventIconController final : public Engine::IPostStartable, public IEventIcons
{
public:
    EventIconController(const WorldUIController& views, Shared::EventPopups& popups,
                        MetaEventContainerView& columns, const Shared::WorldEventManager& events,
                        Dorvik::Events::Meta& tracking);

    void PostStart() override;

    // One icon a feature: another one changes nothing.
    void RegisterEventIconView(Shared::FeatureId id, Shared::BaseEventIconView& view,
                               IconParentType parentType);
    void UnRegisterEventIconView(Shared::FeatureId id);
    Shared::BaseEventIconView* GetEventIconView(Shared::FeatureId id) const override;
    // The show after the last level comes second.
    void SortIcons();

    // Both columns.
    void Show() override { Toggle(true); }
    void Hide() override { Toggle(false); }

    // One at a time.
    void OpenRewardLadder(Shared::Online::EventId id);
    // Also one that is about to open.
    void CloseRewardLadder();

private:
    Engine::Connection OpenOnTouch(Shared::Online::EventId id, const char* trackedAs);
    void Toggle(bool isShown);
    Engine::Task<> OpenRewardLadderAsync(Shared::Online::EventId id);

    const WorldUIController& _views;
    Shared::EventPopups& _popups;
    MetaEventContainerView& _columns;
    const Shared::WorldEventManager& _events;
    Dorvik::Events::Meta& _tracking;
    Engine::OrderedMap<Shared::FeatureId, Engine::Ref<Shared::BaseEventIconView>> _addedIcons;
    std::vector<Engine::Connection> _clicks;
    Engine::Ref<Shared::RewardLadderView> _opened;
    Engine::TaskScope _ladder; // while it is open
};

} // namespace Vorsk::World
