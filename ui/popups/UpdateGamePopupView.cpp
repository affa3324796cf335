/*
 * Fills two update popups with shared texts and ties their buttons to the Popup on the same
 * object. Construct has to come before OnCreate, which dereferences the texts it stored. Each
 * ShowAsync waits until a click handler hides the popup; the required one then destroys its
 * object, while the soft one keeps it.
 */
#include "ui/popups/UpdateGamePopupView.h"

#include "engine/stage/Object.h"
#include "ui/popups/Popup.h"

namespace Vorsk::Shared
{

namespace
{

void Write(const LocalizationUtil& texts, Engine::Text& title, Engine::Text& message, Engine::Text& update)
{
    title.Content = texts.GetSharedString("GameUpdate_Title");
    message.Content = texts.GetSharedString("GameUpdate_Text");
    update.Content = texts.GetSharedString("GameUpdate_Update");
}

} // namespace

void UpdateGamePopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    Write(*_texts, *_titleText, *_messageText, *_updateText);
    _updateClicked = _updateButton->AddListener([this] { Update_Click(); });
}

Engine::Task<> UpdateGamePopupView::ShowAsync()
{
    return _popup->ShowUntilHiddenAsync();
}

// Doesn't open the store itself: hiding ends the task of ShowAsync, and whoever awaits it goes on
// from there.
void UpdateGamePopupView::Update_Click()
{
    _popup->Hide();
    Owner().Destroy(0.3f); // when it has left the screen
}

void SoftUpdateGamePopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    Write(*_texts, *titleText, *messageText, *updateText);
    _clicks = {updateButton->AddListener([this] { UpdateClick(); }),
               closeButton->AddListener([this] { CloseClick(); })};
}

Engine::Task<> SoftUpdateGamePopupView::ShowAsync()
{
    return _popup->ShowUntilHiddenAsync();
}

void SoftUpdateGamePopupView::UpdateClick()
{
    // Asked for before hiding, which lets the awaiting caller go on.
    _versions->RedirectToAppStore();
    _popup->Hide();
}

void SoftUpdateGamePopupView::CloseClick()
{
    _popup->Hide();
}

} // namespace Vorsk::Shared
