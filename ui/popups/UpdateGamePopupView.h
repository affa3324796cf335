#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "online/VersionUpdateService.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/LocalizationUtil.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Vorsk::Shared
{

class Popup;

// Tells players that their version is too old: kit/UpdateGamePopup. It leaves them no other way than to
// update, and is gone after that.
class UpdateGamePopupView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> _titleText;
    Engine::Ref<Engine::Text> _messageText;
    Engine::Ref<Engine::Text> _updateText;
    Engine::Ref<ButtonView> _updateButton;

    // Ends when the player wants the update.
    Engine::Task<> ShowAsync();
    void Update_Click();

    void Construct(const LocalizationUtil& texts) { _texts = &texts; }
    void OnCreate() override;

private:
    const LocalizationUtil* _texts = nullptr;
    Engine::Ref<Popup> _popup;
    Engine::Connection _updateClicked;
};
BOOST_DESCRIBE_STRUCT(UpdateGamePopupView, (), (_titleText, _messageText, _updateText, _updateButton))

// Offers a new version that the player may do without: kit/SoftUpdateGamePopup.
class SoftUpdateGamePopupView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Text> messageText;
    Engine::Ref<Engine::Text> updateText;
    Engine::Ref<ButtonView> updateButton;
    Engine::Ref<ButtonView> closeButton;

    // Ends when the player has chosen.
    Engine::Task<> ShowAsync();
    void UpdateClick();
    void CloseClick();

    void Construct(const LocalizationUtil& texts, Online::IVersionUpdateService& versions)
    {
        _texts = &texts;
        _versions = &versions;
    }
    void OnCreate() override;

private:
    const LocalizationUtil* _texts = nullptr;
    Online::IVersionUpdateService* _versions = nullptr;
    Engine::Ref<Popup> _popup;
    std::array<Engine::Connection, 2> _clicks;
};
BOOST_DESCRIBE_STRUCT(SoftUpdateGamePopupView, (),
                      (titleText, messageText, updateText, updateButton, closeButton))

} // namespace Vorsk::Shared
