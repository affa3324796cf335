/*
 * Shows a row for each sign-in source that suits the platform and raises an event with the source
 * when its button is clicked. It doesn't sign anybody in: the listener does, calling SetWaiting
 * when it begins and SetButtonState when it is done, which undoes what the waiting changed.
 */
#include "world/settings/SaveProgressPopupView.h"

#include "engine/stage/interface/Localization.h"
#include "ui/controls/ButtonLook.h"
#include "ui/popups/Popup.h"

#include <string>

namespace Vorsk::World
{

using Shared::Online::SignInSource;

void SaveProgressPopupView::OnCreate()
{
    _popup = Owner().Get<Shared::Popup>();
    _clicks.push_back(closeButton->AddListener([this] { Hide(); }));
    for (const auto& [source, button, checkmark] : buttons)
    {
        // The init capture copies the source, so each listener keeps its own after the loop has
        // moved on.
        _clicks.push_back(button->AddListener([this, source = source] { OnSignInClicked.Raise(source); }));
        button->Owner().Parent()->SetActive(IsOffered(source));
    }
}

// With only Google set, the rows are Google and Meta; with only Apple set, just Apple; with
// neither, Meta and Editor.
bool SaveProgressPopupView::IsOffered(SignInSource source) const
{
    switch (source)
    {
    case SignInSource::Google:
        return _platform->Google;
    case SignInSource::Apple:
        return _platform->Apple;
    case SignInSource::Meta:
        return !_platform->Apple; // an iPhone keeps to its own
    case SignInSource::Editor:
        return !_platform->Apple && !_platform->Google;
    // A button whose source was left at its default ends up hidden.
    case SignInSource::None:
        break;
    }
    return false;
}

void SaveProgressPopupView::Show()
{
    _popup->Show();
}

void SaveProgressPopupView::Hide()
{
    _popup->Hide();
}

bool SaveProgressPopupView::IsShown() const
{
    return _popup->IsShown();
}

void SaveProgressPopupView::SetButtonState(const Shared::Online::SignInData& data)
{
    // SettingsPopupController hides this button while it binds an account, so each refresh brings
    // it back.
    closeButton->Owner().SetActive(true);
    for (const auto& [source, button, checkmark] : buttons)
    {
        const bool isSignedIn = data.IsSourceSignedIn(source);
        button->buttonLabel->Owner().Get<Engine::LocalizedText>().String = {
            "Meta", isSignedIn ? "SignIn_SignOut" : "SignIn_SignIn", {std::string(NamesOf(source).Text)}};
        checkmark->SetActive(isSignedIn);
        button->SelfButton().IsInteractable = true;
        button->Owner().Get<Shared::ButtonLook>().SetWaiting(false);
    }
}

void SaveProgressPopupView::SetWaiting(SignInSource source)
{
    // The chosen button gets only the waiting look. Should it raise its event again, the
    // controller drops that while a sign-in runs.
    for (const auto& container : buttons)
        if (container.source == source)
            container.button->Owner().Get<Shared::ButtonLook>().SetWaiting(true);
        else
            container.button->SelfButton().IsInteractable = false;
}

} // namespace Vorsk::World
