/*
 * Shows the current music, sound and vibration settings on their switches and passes a tap on to
 * the audio service or the haptics, which hold the real state. OnCreate fills the switches and
 * connects the buttons; it reads what Construct has handed over, so Construct has to come first.
 * Taps on support and on save progress are raised as events, for the listeners to act on.
 */
#include "world/settings/SettingsPopupView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Application.h"
#include "engine/stage/Object.h"
#include "engine/stage/interface/Controls.h"
#include "ui/popups/LegalLinks.h"
#include "ui/popups/Popup.h"

namespace Vorsk::World
{

namespace
{

// The values index settingsContainer, so their order is bound to the order of its entries.
enum Switch
{
    Music,
    Sounds,
    Vibration
};

} // namespace

void SettingsPopupView::OnCreate()
{
    _popup = Owner().Get<Shared::Popup>();
    settingsContainer[Music]->SetState(_audioService->IsMusicEnabled());
    settingsContainer[Sounds]->SetState(_audioService->IsSfxEnabled());
    settingsContainer[Vibration]->SetState(_haptics->GetHapticState());
    settingsContainer[Vibration]->Owner().SetActive(_haptics->IsHapticsSupported());
    // With an empty link the button stays in sight but cannot be touched, so OpenLink is not
    // called with it.
    legalButton->Owner().Get<Engine::Button>().IsInteractable = !_links->Overview.empty();

    _clicks.push_back(settingsContainer[Music]->button->AddListener([this] { SwitchMusic(); }));
    _clicks.push_back(settingsContainer[Sounds]->button->AddListener([this] { SwitchSounds(); }));
    _clicks.push_back(settingsContainer[Vibration]->button->AddListener([this] { SwitchVibration(); }));
    _clicks.push_back(closeButton->AddListener([this] { Hide(); }));
    _clicks.push_back(saveProgressButton->AddListener([this] { OnSaveProgressClicked.Raise(); }));
    _clicks.push_back(supportButton->AddListener([this] { SupportClicked.Raise(); }));
    _clicks.push_back(legalButton->AddListener([this] { _application->OpenLink(_links->Overview); }));
}

void SettingsPopupView::Show()
{
    _audioService->PlayEvent(Audio::AudioEvents::SettingsButtonClick);
    _audioService->PlayEvent(Audio::AudioEvents::PopupOpen);
    _popup->Show();
}

void SettingsPopupView::Hide()
{
    _popup->Hide();
}

void SettingsPopupView::Offer(bool accounts, bool support)
{
    saveStatus->SetActive(accounts);
    saveProgressButton->Owner().SetActive(accounts);
    supportButton->Owner().SetActive(support);
    // The support button sits in this parent, which must therefore stay on for support alone; it
    // goes when both are false.
    supportButton->Owner().Parent()->SetActive(accounts || support);
}

void SettingsPopupView::SetSaveProgressStatus(bool saved)
{
    saveStatusSaved->SetActive(saved);
    saveStatusNotSaved->SetActive(!saved);
}

void SettingsPopupView::SwitchMusic()
{
    _audioService->MusicEnabled(!_audioService->IsMusicEnabled());
    // Read back after the change, so that the switch shows what the service now holds and not what
    // was asked of it.
    settingsContainer[Music]->AnimateState(_audioService->IsMusicEnabled());
}

void SettingsPopupView::SwitchSounds()
{
    _audioService->SfxEnabled(!_audioService->IsSfxEnabled());
    settingsContainer[Sounds]->AnimateState(_audioService->IsSfxEnabled());
}

void SettingsPopupView::SwitchVibration()
{
    _haptics->SetHapticState(!_haptics->GetHapticState());
    settingsContainer[Vibration]->AnimateState(_haptics->GetHapticState());
}

} // namespace Vorsk::World
