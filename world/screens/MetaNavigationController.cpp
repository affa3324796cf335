/*
 * Leads from page to page and keeps camera, bar, pages, sound and tracking in step. A touch on the
 * bar and NavigateTo both go through SetOut, which makes the target current at once, and
 * MoveAsync, which counts the running moves in _moves. The move that brings the count to 0
 * disables the other pages and completes _arrival, on which NavigateTo waits.
 */
#include "world/screens/MetaNavigationController.h"

#include "analytics/events/Meta.h"
#include "core/audio/AudioService.h"
#include "ui/controls/ButtonInteractionTracker.h"
#include "world/screens/MetaScreensView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/SnappingWorldCameraController.h"

#include <boost/describe/enum_to_string.hpp>

#include <iterator>
#include <utility>

namespace Vorsk::World
{

namespace
{

// Indexed by MetaScreenId, so the order must match that enum; the assertion checks no more than
// the number.
constexpr Shared::UIElementNames elements[] = {
    Shared::UIElementNames::NavigationShopButton, Shared::UIElementNames::NavigationMissionButton,
    Shared::UIElementNames::NavigationHomeButton, Shared::UIElementNames::NavigationSocialButton,
    Shared::UIElementNames::NavigationAlertsButton};
static_assert(std::size(elements) == MetaScreenCount);

} // namespace

MetaNavigationController::MetaNavigationController(SnappingWorldCameraController& camera, NavBarView& navBar,
                                                   MetaScreensView& screens, Dorvik::Events::Meta& tracking,
                                                   Audio::IAudioService& audio)
    : _camera(camera)
    , _navBar(navBar)
    , _screens(screens)
    , _tracking(tracking)
    , _audio(audio)
{
}

void MetaNavigationController::Start()
{
    _screens.DisableAllScreensBut(_current);
    _connections = {_navBar.ButtonClicked.Connect([this](MetaScreenId id) { OnButtonClicked(id); }),
                    _camera.OnPositionUpdate.Connect([this](float pages) { _screens.Move(pages); })};
}

void MetaNavigationController::OnButtonClicked(MetaScreenId id)
{
    if (id == _current)
        return;
    // A touch during a led move makes the way the player's own, so that OnNavigationFinished is
    // raised at its end.
    _isLed = false;
    _tracking.UiInteraction(boost::describe::enum_to_string(elements[static_cast<int>(id)], ""), "Clicked");
    SetOut(id);
}

Engine::Task<> MetaNavigationController::NavigateTo(MetaScreenId id)
{
    _isLed = true;
    if (id != _current)
        SetOut(id);
    // Also waits if the page is current already but its move still runs. This relies on MoveAsync
    // having raised _moves within SetOut.
    if (_moves > 0)
        co_await _arrival;
}

void MetaNavigationController::NativeNavigate(int navigateTo)
{
    _tasks.Start(NavigateTo(static_cast<MetaScreenId>(navigateTo)));
}

void MetaNavigationController::SetOut(MetaScreenId id)
{
    _screens.EnableScreenRange(std::exchange(_current, id), id);
    OnNavigationStarted.Raise(id); // who has hidden the bar brings it back before it moves
    _tasks.Start(MoveAsync(id));
}

// One that starts while another runs takes over from where the pages are.
Engine::Task<> MetaNavigationController::MoveAsync(MetaScreenId id)
{
    // Renewed just by the first of overlapping moves, so that those who already wait share the
    // arrival with later callers.
    if (_moves++ == 0)
        _arrival = {};
    _audio.PlayEvent(Audio::AudioEvents::MainNavigationChange);
    _navBar.ActivateButton(id);
    co_await _camera.MoveToSnap(id);
    // Of two moves under way, the first to come back leaves 1 and stops here; the other reaches 0
    // and finishes.
    if (--_moves > 0)
        co_return;
    _screens.DisableAllScreensBut(id);
    _arrival.Complete();
    if (!_isLed)
        OnNavigationFinished.Raise(id);
}

} // namespace Vorsk::World
