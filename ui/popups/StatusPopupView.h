#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <optional>

namespace Vorsk::Shared
{

class Popup;

// Tells the player something: kit/StatusPopup. Each part of it may be missing.
class StatusPopupView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<ButtonView> continueButton;
    Engine::Ref<Engine::LocalizedText> messageText;

    // Without a message it shows the one of its template. Ends when the player has closed it.
    Engine::Task<> Show(std::optional<Engine::LocalizedString> message = {});
    void Hide();

    void OnCreate() override;

private:
    Engine::Ref<Popup> _popup;
    Engine::LocalizedString _defaultMessage;
    std::array<Engine::Connection, 2> _clicks;
};
BOOST_DESCRIBE_STRUCT(StatusPopupView, (), (closeButton, continueButton, messageText))

} // namespace Vorsk::Shared
