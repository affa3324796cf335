#include "app/ConsentPopupView.h"

#include "engine/base/Application.h"
#include "engine/stage/Object.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/LegalLinks.h"
#include "ui/popups/Popup.h"

#include <chrono>

namespace Vorsk::Shared
{

void ConsentPopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _titleText->Content = _texts->GetSharedString("Consent_Popup_Title");
    _messageText->Content = _texts->GetSharedString("Consent_Popup_Text");
    _tosButton->SetButtonLabel(_texts->GetSharedString("Consent_Popup_Tos"));
    _ppButton->SetButtonLabel(_texts->GetSharedString("Consent_Popup_Pp"));
    _acceptButton->SetButtonLabel(_texts->GetSharedString("Consent_Popup_Accept"));
    _tosButton->Owner().SetActive(!_links->Terms.empty());
    _ppButton->Owner().SetActive(!_links->Privacy.empty());
    _clicks = {_tosButton->AddListener([this] { Tos_Click(); }),
               _ppButton->AddListener([this] { Privacy_Click(); }),
               _acceptButton->AddListener([this] { Accept_Click(); })};
}

Engine::Task<> ConsentPopupView::ShowAsync()
{
    return _popup->ShowUntilHiddenAsync();
}

void ConsentPopupView::Accept_Click()
{
    _popup->Hide();
    Owner().Destroy(0.3f); // when it has left the screen
}

void ConsentPopupView::Tos_Click()
{
    Start(OpenAsync(_links->Terms));
}

void ConsentPopupView::Privacy_Click()
{
    Start(OpenAsync(_links->Privacy));
}

// The page takes a moment to cover the game, and a second touch would open it again.
Engine::Task<> ConsentPopupView::OpenAsync(const std::string& page)
{
    _application->OpenLink(page);
    _popup->Window->TakesTouches = false;
    co_await Clock().DelayAsync(std::chrono::milliseconds(500));
    _popup->Window->TakesTouches = _popup->IsShown();
}

} // namespace Vorsk::Shared
