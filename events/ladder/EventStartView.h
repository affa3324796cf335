#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "events/ladder/EventBarView.h"
#include "online/PlayerRecords.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/Popup.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class PetFactory;
class WorldEventManager;

// Announces an event that has begun, with its first reward: events/Start...
class EventStartView : public Engine::Component
{
public:
    Online::EventId id = Online::EventId::None;
    Engine::Ref<Popup> popup;
    Engine::Ref<EventBarView> eventBarView;
    Engine::Ref<CountdownText> countdownText;
    Engine::Ref<ButtonView> button;
    Engine::Ref<Engine::Object> petPlaceHolder;

    // The player takes part in it already. Ends when the popup is hidden.
    Engine::Task<> Show(const Online::UserProfile& self);
    void Hide() { popup->Hide(); }

    void Construct(const WorldEventManager& events, const PetFactory& pets)
    {
        _events = &events;
        _pets = &pets;
    }
    void OnCreate() override;

private:
    const WorldEventManager* _events = nullptr;
    const PetFactory* _pets = nullptr;
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(EventStartView, (), (id, popup, eventBarView, countdownText, button, petPlaceHolder))

} // namespace Vorsk::Shared
