/*
 * Records the player's answer to the rating request. Both answers are saved before the popup
 * hides, which is what ends the task that Show returned.
 */
#include "world/settings/RateUsView.h"

#include "engine/base/Application.h"
#include "engine/stage/Object.h"
#include "online/OnlineEnvironment.h"
#include "ui/popups/Popup.h"

namespace Vorsk::World
{

void RateUsView::OnCreate()
{
    _popup = Owner().Get<Shared::Popup>();
    _clicks = {closeButtonView->AddListener([this] { Decline(); }),
               rateButtonView->AddListener([this] { Rate(); })};
}

Engine::Task<> RateUsView::Show()
{
    return _popup->ShowUntilHiddenAsync();
}

void RateUsView::Decline()
{
    ++_storage->Data().timeDeclined;
    _storage->Save();
    _popup->Hide();
}

void RateUsView::Rate()
{
    _storage->Data().hasPressedRateUs = true;
    // Saved before the link opens, as the player leaves the game there. From then on RateUsManager
    // doesn't ask him again.
    _storage->Save();
    _application->OpenLink(_settings->StoreLink());
    _popup->Hide();
}

} // namespace Vorsk::World
