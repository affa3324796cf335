#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <string>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Shared
{

struct LegalLinks;
class LocalizationUtil;
class Popup;

// Asks a new player to agree to the terms: start/ConsentPopup. It is gone once he has.
class ConsentPopupView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> _titleText;
    Engine::Ref<Engine::Text> _messageText;
    Engine::Ref<ButtonView> _tosButton;
    Engine::Ref<ButtonView> _ppButton;
    Engine::Ref<ButtonView> _acceptButton;

    // Ends when the player agrees.
    Engine::Task<> ShowAsync();
    void Accept_Click();
    void Tos_Click();
    void Privacy_Click();

    void Construct(const LocalizationUtil& texts, Engine::IApplication& application, const LegalLinks& links)
    {
        _texts = &texts;
        _application = &application;
        _links = &links;
    }
    void OnCreate() override;

private:
    Engine::Task<> OpenAsync(const std::string& page);

    const LocalizationUtil* _texts = nullptr;
    Engine::IApplication* _application = nullptr;
    const LegalLinks* _links = nullptr;
    Engine::Ref<Popup> _popup;
    std::array<Engine::Connection, 3> _clicks;
};
BOOST_DESCRIBE_STRUCT(ConsentPopupView, (), (_titleText, _messageText, _tosButton, _ppButton, _acceptButton))

} // namespace Vorsk::Shared
