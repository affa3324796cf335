/*
 * Shows a message in the Popup on the same object; the buttons and outside callers close it
 * through Hide, which ends the task that Show returned.
 */
#include "ui/popups/StatusPopupView.h"

#include "engine/stage/Object.h"
#include "ui/popups/Popup.h"

namespace Vorsk::Shared
{

void StatusPopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    if (closeButton)
        _clicks[0] = closeButton->AddListener([this] { Hide(); });
    if (continueButton)
        _clicks[1] = continueButton->AddListener([this] { Hide(); });
    // Kept before Show overwrites it, so a later call without a message doesn't repeat the last
    // one.
    if (messageText)
        _defaultMessage = messageText->String;
}

Engine::Task<> StatusPopupView::Show(std::optional<Engine::LocalizedString> message)
{
    if (messageText)
        messageText->String = message.value_or(_defaultMessage);
    return _popup->ShowUntilHiddenAsync();
}

void StatusPopupView::Hide()
{
    _popup->Hide();
}

} // namespace Vorsk::Shared
