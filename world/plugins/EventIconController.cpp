#include "world/plugins/EventIconController.h"

#include "analytics/events/Meta.h"
#include "engine/stage/Object.h"
#include "events/CollectEvents.h"
#include "events/EventIdExtensions.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/RewardLadderView.h"
#include "ui/controls/FadingView.h"
#include "world/screens/MetaEventContainerView.h"
#include "world/screens/WorldUIController.h"

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::Online::EventId;

EventIconController::EventIconController(const WorldUIController& views, Shared::EventPopups& popups,
                                         MetaEventContainerView& columns,
                                         const Shared::WorldEventManager& events,
                                         Dorvik::Events::Meta& tracking)
    : _views(views)
    , _popups(popups)
    , _columns(columns)
    , _events(events)
    , _tracking(tracking)
{
}

// Any of them may begin while the player is at home.
void EventIconController::PostStart()
{
    for (const Shared::CollectEvent& event : Shared::CollectEvents())
        _clicks.push_back(OpenOnTouch(event.Id, event.IconName));
    _clicks.push_back(OpenOnTouch(EventId::Nurture, "SaveEventIcon"));
}

Engine::Connection EventIconController::OpenOnTouch(EventId id, const char* trackedAs)
{
    Shared::EventBarView& bar = *_views.QueryEventView(id);
    RegisterEventIconView(Shared::ToFeatureId(id), bar, IconParentType::PreAttached);
    return bar.OnClicked.Connect(
        [this, id, trackedAs]
        {
            if (!_events.IsParticipating(id))
                return;
            _tracking.UiInteraction(trackedAs, "Clicked");
            OpenRewardLadder(id);
        });
}

void EventIconController::RegisterEventIconView(FeatureId id, Shared::BaseEventIconView& view,
                                                IconParentType parentType)
{
    if (_addedIcons.contains(id))
        return;
    _addedIcons[id] = view;
    if (parentType == IconParentType::PreAttached)
        return;
    view.Owner().SetParent(parentType == IconParentType::Left ? *_columns.EventIconParentLeft
                                                              : *_columns.EventIconParentRight,
                           Engine::Keep::Local);
    SortIcons();
}

void EventIconController::UnRegisterEventIconView(FeatureId id)
{
    if (Shared::BaseEventIconView* view = GetEventIconView(id))
        view->Owner().SetActive(false);
    _addedIcons.erase(id);
}

Shared::BaseEventIconView* EventIconController::GetEventIconView(FeatureId id) const
{
    const auto found = _addedIcons.find(id);
    return found == _addedIcons.end() ? nullptr : found->second.Get();
}

void EventIconController::SortIcons()
{
    if (const Shared::BaseEventIconView* show = GetEventIconView(FeatureId::EndOfContent))
        show->Owner().SetSiblingIndex(1);
}

void EventIconController::Toggle(bool isShown)
{
    for (const auto& column : {_columns.EventIconParentLeft, _columns.EventIconParentRight})
        if (auto& view = column->Get<Shared::FadingView>(); isShown)
            view.Show();
        else
            view.Hide();
}

void EventIconController::OpenRewardLadder(EventId id)
{
    if (_ladder.IsEmpty())
        _ladder.Start(OpenRewardLadderAsync(id));
}

Engine::Task<> EventIconController::OpenRewardLadderAsync(EventId id)
{
    const auto event = _events.GetWorldEvent(id);
    const auto state = _events.GetWorldEventState(id);
    if (!event || !state)
        co_return;
    _opened = co_await _popups.QueryRewardLadderView(id);
    if (_opened)
        co_await _opened->Show(*state, *event);
}

void EventIconController::CloseRewardLadder()
{
    _ladder.End();
    if (_opened)
        _opened->Hide();
}

} // namespace Vorsk::World
