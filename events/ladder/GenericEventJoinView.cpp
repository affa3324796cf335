/*
 * Shows one registered panel at a time in a shared popup and passes the press of its join button
 * to the handler for that event. Show picks the panel and remembers it in _activePanel. The
 * waiting state and the answers are written into that panel, so they need a successful Show before
 * them.
 */
#include "events/ladder/GenericEventJoinView.h"

#include "core/Debug.h"
#include "events/ladder/GenericEventPanelView.h"

#include <string>

namespace Vorsk::Shared
{

void GenericEventJoinView::RegisterPanel(Online::EventId id, GenericEventPanelView& panel)
{
    panel.Owner().SetParent(*attachmentPoint, Engine::Keep::Local);
    // A second panel for the same id takes the place of the first in the map.
    _panels[id] = &panel;
}

void GenericEventJoinView::UnRegisterPanel(Online::EventId id)
{
    const auto found = _panels.find(id);
    if (found == _panels.end())
        return;
    // The panel may be gone before it is unregistered; its entry is erased either way.
    if (found->second)
        found->second->Owner().SetActive(false);
    _panels.erase(found);
}

void GenericEventJoinView::Show(Online::EventId id)
{
    const auto panel = _panels.find(id);
    const auto offer = _events->GetNextAvailableEvent(id);
    // Tested before anything changes, so a popup that is already open stays as it was.
    if (panel == _panels.end() || !panel->second || !offer)
    {
        Debug::LogError("There is nothing to join of event " + std::to_string(static_cast<int>(id)) + ".");
        return;
    }
    if (popup->IsShown() && _activePanel)
        _activePanel->OnHide(); // it makes room for another event's
    _waitingForGroup = false;
    // The panels share one attachment point, so the others must be off before the chosen one is
    // switched on.
    for (const auto& [event, each] : _panels)
        if (each)
            each->Owner().SetActive(false);
    _audio->PlayEvent(Audio::AudioEvents::PopupOpen);

    _activeEvent = id;
    _activePanel = panel->second;
    _activePanel->joinButton->Owner().SetActive(true);
    loadingSpinner->SetActive(false);
    _activePanel->Owner().SetActive(true);
    popup->Show();
    _closed = _activePanel->closeButton->AddListener([this] { Hide(); });
    _joined = _activePanel->joinButton->AddListener(
        [this, id]
        {
            // Hidden at the first press, so that joining is not asked for twice; the next Show
            // brings it back. The handler is looked up at the press, so it may be set after Show.
            _activePanel->joinButton->Owner().SetActive(false);
            if (const auto join = OnJoinPressed.find(id); join != OnJoinPressed.end())
                join->second();
        });
    _activePanel->OnShow();
    _activePanel->countdownText->SetExpireDateTime(offer->eventEndTime);
    _ended = _activePanel->countdownText->TimeIsUp.Connect(
        [this]
        {
            if (!_waitingForGroup) // the server may still let the player in
                Hide();
        });
}

void GenericEventJoinView::Hide()
{
    if (_activePanel)
        _activePanel->OnHide();
    popup->Hide();
    // From here WaitingForGroup is false, which tells whoever gets a late answer that the player
    // has left.
    _waitingForGroup = false;
}

void GenericEventJoinView::SetupWaitingForGroup()
{
    _waitingForGroup = true;
    // The spinner is shared too, and moves to where the active panel has its button.
    loadingSpinner->SetParent(*_activePanel->joinButton->Owner().Parent(), Engine::Keep::Local);
    loadingSpinner->SetActive(true);
}

void GenericEventJoinView::SetupConnectionFailure()
{
    Answer(failedToConnect);
}

void GenericEventJoinView::SetupEnded()
{
    Answer({.Key = "Countdown_Over"});
}

void GenericEventJoinView::LastGroupNotFinished()
{
    _waitingForGroup = false;
    Answer(lastGroupNotFinnished);
}

void GenericEventJoinView::Answer(const Engine::LocalizedString& text)
{
    _activePanel->descriptionText->String = text;
    loadingSpinner->SetActive(false);
}

} // namespace Vorsk::Shared
