#pragma once

#include "core/audio/AudioService.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "events/OnlineEventManager.h"
#include "online/EventId.h"
#include "ui/popups/Popup.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <map>

namespace Vorsk::Shared
{

class GenericEventPanelView;

// The popup in which players join an event of the server. Each event brings its own panel, and says what
// joining it means.
class GenericEventJoinView : public Engine::Component
{
public:
    Engine::Ref<Popup> popup;
    Engine::Ref<Engine::Object> attachmentPoint;
    Engine::Ref<Engine::Object> loadingSpinner; // takes the place of the button
    Engine::LocalizedString lastGroupNotFinnished;
    Engine::LocalizedString failedToConnect;

    std::map<Online::EventId, std::function<void()>> OnJoinPressed;

    void RegisterPanel(Online::EventId id, GenericEventPanelView& panel);
    void UnRegisterPanel(Online::EventId id);

    // Stays closed for an event without a panel, or of which nothing is to come. Closes when its time is up.
    void Show(Online::EventId id);
    void Hide();

    // The server looks for a group. Closed by the player meanwhile, it waits no longer.
    void SetupWaitingForGroup();
    bool WaitingForGroup(Online::EventId id) const { return _waitingForGroup && _activeEvent == id; }
    void SetupConnectionFailure();
    // There is nothing to join any more.
    void SetupEnded();
    void LastGroupNotFinished();

    void Construct(const OnlineEventManager& events, Audio::IAudioService& audio)
    {
        _events = &events;
        _audio = &audio;
    }

private:
    void Answer(const Engine::LocalizedString& text);

    std::map<Online::EventId, Engine::Ref<GenericEventPanelView>> _panels;
    Engine::Ref<GenericEventPanelView> _activePanel;
    Online::EventId _activeEvent = Online::EventId::None;
    bool _waitingForGroup = false;
    Engine::Connection _joined;
    Engine::Connection _closed;
    Engine::Connection _ended;
    const OnlineEventManager* _events = nullptr;
    Audio::IAudioService* _audio = nullptr;
};
BOOST_DESCRIBE_STRUCT(GenericEventJoinView, (),
                      (popup, attachmentPoint, loadingSpinner, lastGroupNotFinnished, failedToConnect))

} // namespace Vorsk::Shared
