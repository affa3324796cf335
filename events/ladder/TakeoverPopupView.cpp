/*
 * Runs the popup as one coroutine: it plays in, waits for one click on the hide button, plays out
 * and deactivates its own object.
 */
#include "events/ladder/TakeoverPopupView.h"

#include "engine/stage/Object.h"

namespace Vorsk::Shared
{

Engine::Task<> TakeoverPopupView::ShowAsync()
{
    Engine::Button& button = hideButton->SelfButton();
    button.IsInteractable = false;
    Owner().SetActive(true);
    co_await animator->PlayAndWaitAsync(inClip);
    button.IsInteractable = true;
    co_await AwaitClick(*hideButton);
    button.IsInteractable = false;
    co_await animator->PlayAndWaitAsync(outClip);
    Owner().SetActive(false);
}

} // namespace Vorsk::Shared
