/*
 * Holds the controls of the settings popup and the small calls through which its owner fills it.
 * The services arrive as references through Construct and are kept as plain pointers, while the
 * controls are public so that Boost.Describe can list them by name. What to show comes in through
 * calls such as Offer and SetUserDataLabel, and the two events carry the player's wishes back out.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/SettingsContainerView.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{
struct LegalLinks;
class Popup;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// What the player can switch off, where his progress is kept, and the way to help: settings/Settings.
class SettingsPopupView : public Engine::Component
{
public:
    // OnCreate reads the entries 0 to 2 without looking at the size, so there must be at least
    // three.
    std::vector<Engine::Ref<Shared::SettingsContainerView>> settingsContainer; // music, sounds, vibration
    Engine::Ref<Shared::ButtonView> closeButton;
    Engine::Ref<Shared::ButtonView> saveProgressButton;
    Engine::Ref<Shared::ButtonView> supportButton;
    Engine::Ref<Shared::ButtonView> legalButton;
    Engine::Ref<Engine::Text> userIdLabel;
    Engine::Ref<Engine::Object> saveStatus; // around the next two
    Engine::Ref<Engine::Object> saveStatusSaved;
    Engine::Ref<Engine::Object> saveStatusNotSaved;
    Engine::Ref<Engine::Object> _supportNotification;

    Engine::Event<> OnSaveProgressClicked;
    Engine::Event<> SupportClicked;

    void Show();
    void Hide();
    void SetUserDataLabel(const std::string& label) { userIdLabel->Content = label; }
    // What this game has of them.
    void Offer(bool accounts, bool support);
    // One of the two marks is on at a time. Neither is seen while Offer has switched off
    // saveStatus around them.
    void SetSaveProgressStatus(bool saved);
    void ShowSupportNotification(bool show) { _supportNotification->SetActive(show); }

    // Keeps addresses, not copies: the four objects have to outlive this component.
    void Construct(Audio::IAudioService& audioService, Core::VorskHaptics& haptics,
                   Engine::IApplication& application, const Shared::LegalLinks& links)
    {
        _audioService = &audioService;
        _haptics = &haptics;
        _application = &application;
        _links = &links;
    }
    void OnCreate() override;

private:
    void SwitchMusic();
    void SwitchSounds();
    void SwitchVibration();

    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    Engine::IApplication* _application = nullptr;
    const Shared::LegalLinks* _links = nullptr;
    // Empty until OnCreate finds it on the same object, so Show and Hide have to wait for that.
    Engine::Ref<Shared::Popup> _popup;
    std::vector<Engine::Connection> _clicks;
};
// A control added to the class has to be named here too, or code that goes by the description will
// not see it.
BOOST_DESCRIBE_STRUCT(SettingsPopupView, (),
                      (settingsContainer, closeButton, saveProgressButton, supportButton, legalButton,
                       userIdLabel, saveStatus, saveStatusSaved, saveStatusNotSaved, _supportNotification))

} // namespace Vorsk::World
