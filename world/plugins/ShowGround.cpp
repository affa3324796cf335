#include "world/plugins/ShowGround.h"

#include "engine/base/DateTime.h"
#include "events/EndOfContentManager.h"
#include "events/GrandShow.h"
#include "events/OnlineEventManager.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/TakeoverPopupView.h"
#include "events/show/EndOfContentCeremonyView.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/plugins/EventIconController.h"
#include "world/screens/EndOfContentBarView.h"
#include "world/screens/EventBars.h"
#include "world/screens/MetaNavigationController.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/HomeView.h"
#include "world/yard/LuredPet.h"
#include "world/yard/NextLevelButton.h"

#include <algorithm>
#include <string>

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::StateLock;
using Shared::Online::EventId;

void ShowGround::PutUpIcon(Shared::EventBarView& icon)
{
    _icon = icon;
    icon.SetBarData(*_with.Events.GetWorldEvent(EventId::EndOfContent),
                    *_with.Events.GetWorldEventState(EventId::EndOfContent), false, false);
    icon.SetupEndOfContentSkin(_with.Gradients);
    _with.EventIcons.RegisterEventIconView(FeatureId::EndOfContent, icon, IconParentType::Left);
    icon.Start(icon.Show(true));
    ShowRound();
}

// The place that the player knows, until he sees that he has a better one.
void ShowGround::ShowRound()
{
    if (!_icon) // he is just entering
        return;
    const auto round = _with.OnlineEvents.Status(EventId::EndOfContent);
    const auto offer = _with.OnlineEvents.GetNextAvailableEvent(EventId::EndOfContent);
    const auto opening = _with.OnlineEvents.OpensAt(EventId::EndOfContent);
    if (round)
        _icon->SetExpiration(Shared::EndForPlayer(*round));
    else if (offer)
        _icon->SetExpiration(opening.value_or(offer->eventEndTime));
    else
        _icon->SetExpiration({}); // the server has withdrawn it
    if (!round && opening && _opening.IsEmpty())
        _opening.Start(AwaitOpeningAsync());
    const std::int32_t known = _with.EndOfContent.GetLastKnownPlacement();
    ShowPlace(round ? std::max(known, _with.EndOfContent.GetSelfPlacement()) : 0);
}

void ShowGround::ShowPlace()
{
    if (_icon && _with.OnlineEvents.Status(EventId::EndOfContent))
        ShowPlace(_with.EndOfContent.GetSelfPlacement());
}

void ShowGround::ShowPlace(std::int32_t place)
{
    if (place > 0)
        _icon->UpdateEndOfContentPlacement(std::to_string(place), false);
    else
        _icon->HideEndOfContentPlacement();
}

Engine::Task<> ShowGround::AwaitOpeningAsync()
{
    co_await _icon->Clock().WaitUntilAsync([this]
                                           { return !_with.OnlineEvents.OpensAt(EventId::EndOfContent); });
    ShowRound();
}

Engine::Task<> ShowGround::EnterAsync(Shared::EventBarView& icon)
{
    const auto lock = _with.Input.DisableInput(StateLock::WorldEntry);
    if (_with.Navigation.CurrentScreenId() != MetaScreenId::Home)
        co_await _with.Navigation.NavigateTo(MetaScreenId::Home);
    if (!_with.Show.Enter())
        co_return;
    if (auto* takeover = co_await _with.EventPopups.QueryPopupTakeoverView(FeatureId::EndOfContent))
    {
        const auto open = _with.Input.EnableInput(StateLock::WorldEntry);
        co_await takeover->Show();
    }
    _with.EventIcons.UnRegisterEventIconView(FeatureId::NurtureEvent);
    PutUpIcon(icon);
    co_await _with.Home.PlayEndOfContentTransition();
    _with.Yard.ShowPlayerPet(true);
}

Engine::Task<> ShowGround::CelebrateAsync()
{
    const auto won = _with.Show.TakePrize();
    if (!won)
        co_return;
    const auto open = _with.Input.EnableInput(StateLock::WorldEntry);
    const auto ceremony = co_await _with.Popups.LoadAsync<Shared::EndOfContentCeremonyView>();
    co_await ceremony->StartPanel(won->Prize, won->Place);
}

Engine::Task<> ShowGround::ClearAsync()
{
    co_await CelebrateAsync();
    ShowRound();
    _with.Steps.UpdateBar(false);
    _with.NextLevel.SetUpPlayButton();
    const auto guests = _with.Yard.CollectedPetsByUserId();
    for (const auto& [owner, pet] : guests)
        _with.Yard.TriggerPetRunOut(owner);
    if (const Engine::Object* own = _with.Yard.GetPlayerPetView(); own && !own->IsActive())
        co_await _with.OwnPet.PlayerPetSavedAnimation();
    co_await _with.EndOfContent.LearnOfReleasesAsync();
    if (!_with.EndOfContent.IsInEndOfContent())
        co_await LeaveAsync();
}

void ShowGround::LeaveForNewLevels()
{
    if (_with.Show.HasEntered() && !_with.EndOfContent.IsInEndOfContent())
        _tasks.Start(LeaveAsync());
}

Engine::Task<> ShowGround::LeaveAsync()
{
    _with.Show.Leave();
    _with.EventIcons.UnRegisterEventIconView(FeatureId::EndOfContent);
    co_await _with.Home.PlayFromEocToHomeTransition();
    _with.Bars.ShowEventIconOnFeatureUnlock(FeatureId::NurtureEvent);
}

} // namespace Vorsk::World
