/*
 * A popup component with two buttons, each of which records its answer in the shared storage and
 * closes the popup. Construct has to supply the storage, the application and the settings before a
 * button is pressed, while OnCreate finds the popup and connects the clicks.
 */
#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "people/RateUsData.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Shared
{
class Popup;

namespace Online
{
struct OnlineSettings;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Asks the player to rate the game in the store: settings/RateUs.
class RateUsView : public Engine::Component
{
public:
    Engine::Ref<Shared::ButtonView> rateButtonView;
    Engine::Ref<Shared::ButtonView> closeButtonView;

    // Ends with the player's answer.
    Engine::Task<> Show();

    void Construct(Shared::IMutableStorage<Shared::RateUsData>& storage, Engine::IApplication& application,
                   const Shared::Online::OnlineSettings& settings)
    {
        _storage = &storage;
        _application = &application;
        _settings = &settings;
    }
    void OnCreate() override;

private:
    // Only counts the refusal. It leaves hasPressedRateUs alone, so the player can be asked again
    // after the pause in RateUsManager.
    void Decline();
    void Rate();

    // These three are borrowed and have to outlive the view.
    Shared::IMutableStorage<Shared::RateUsData>* _storage = nullptr;
    Engine::IApplication* _application = nullptr;
    const Shared::Online::OnlineSettings* _settings = nullptr;
    Engine::Ref<Shared::Popup> _popup;
    std::array<Engine::Connection, 2> _clicks;
};
BOOST_DESCRIBE_STRUCT(RateUsView, (), (rateButtonView, closeButtonView))

} // namespace Vorsk::World
