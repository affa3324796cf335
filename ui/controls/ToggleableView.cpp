/*
 * Shows and hides a view as a whole and tells its listeners. ClickToHideBehaviour starts a wait at
 * each show, which ends in Hide at the next touch.
 */
#include "ui/controls/ToggleableView.h"

#include "engine/stage/Stage.h"
#include "engine/stage/interface/EventSystem.h"

namespace Vorsk::Shared
{

void ToggleableView::Show()
{
    // Activated before the event, so listeners find the root already switched on.
    root->SetActive(true);
    _onShow.Raise();
}

void ToggleableView::Hide()
{
    root->SetActive(false);
    _onHide.Raise();
}

void ClickToHideBehaviour::OnCreate()
{
    _shown = Owner().Get<ToggleableView>().OnShow().Connect([this] { Start(HideAtNextTouchAsync()); });
}

Engine::Task<> ClickToHideBehaviour::HideAtNextTouchAsync()
{
    // Whatever ends the wait, the player's buttons work again.
    struct Silence
    {
        explicit Silence(Engine::EventSystem* events)
            : Events(events)
        {
            events->SetEnabled(false);
        }
        ~Silence()
        {
            // The event system may be gone by the time the wait ends.
            if (Events)
                Events->SetEnabled(true);
        }
        // The destructor of a copy would switch the events on too early.
        Silence(const Silence&) = delete;
        Silence& operator=(const Silence&) = delete;

        Engine::Ref<Engine::EventSystem> Events;
    };
    const Silence silence(Stage().Root().FindInTree<Engine::EventSystem>());
    co_await _inputHandler->AwaitablePointerDown();
    Owner().Get<ToggleableView>().Hide();
}

} // namespace Vorsk::Shared
