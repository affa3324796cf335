#pragma once

#include "engine/base/Event.h"
#include "engine/base/PlatformSignIn.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "online/SignInSource.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{
class Popup;
}

namespace Vorsk::World
{

struct SaveProgressPopupViewButtonContainer
{
    Shared::Online::SignInSource source = Shared::Online::SignInSource::None;
    Engine::Ref<Shared::ButtonView> button; // in the row that shows or hides with it
    Engine::Ref<Engine::Object> checkmark;
};
BOOST_DESCRIBE_STRUCT(SaveProgressPopupViewButtonContainer, (), (source, button, checkmark))

// With whom the player can sign in, to find his progress again on another device: settings/SaveProgress.
class SaveProgressPopupView : public Engine::Component
{
public:
    Engine::Ref<Shared::ButtonView> closeButton;
    std::vector<SaveProgressPopupViewButtonContainer> buttons;

    Engine::Event<Shared::Online::SignInSource> OnSignInClicked;

    void Show();
    void Hide();
    bool IsShown() const;
    void SetButtonState(const Shared::Online::SignInData& data);
    // While the player signs in there, the other buttons rest.
    void SetWaiting(Shared::Online::SignInSource source);

    void Construct(const Engine::PlatformSignIn& platform) { _platform = &platform; }
    void OnCreate() override;

private:
    bool IsOffered(Shared::Online::SignInSource source) const;

    const Engine::PlatformSignIn* _platform = nullptr;
    Engine::Ref<Shared::Popup> _popup;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(SaveProgressPopupView, (), (closeButton, buttons))

} // namespace Vorsk::World
