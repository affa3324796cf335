/*
 * Declares a popup that explains an event. Construct hands in the services, OnCreate connects the
 * hide button, and Show fills in texts and gems before it opens the popup. The services are kept
 * as plain pointers that Show follows unchecked, so Construct has to run before Show and its
 * arguments have to outlive the component.
 */
#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "events/RaceManagers.h"
#include "online/EventId.h"
#include "people/IUserProfileManager.h"
#include "ui/controls/ButtonView.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/Popup.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

// Tells how an event goes, step by step: events/Info...
class LadderEventInfoView : public Engine::Component
{
public:
    // Goes to LevelsToWin, so it matters just where amountText is set.
    Online::EventId id = Online::EventId::None;
    Engine::Ref<Popup> popup;
    Engine::Ref<ButtonView> hideButton;
    // Without a valid pet they keep the picture they have.
    std::vector<Engine::Ref<Engine::Image>> tokenImages; // become the gem of the player's pet
    // Of a race, with its number of levels.
    Engine::Ref<Engine::Text> amountText;
    // Has to be set wherever amountText is: Show checks that one alone and then writes to both.
    Engine::Ref<Engine::LocalizedText> firstSectionText;

    // Ends when it is hidden.
    Engine::Task<> Show();

    void Construct(Core::VorskHaptics& haptics, const IUserProfileManager& profiles,
                   const UISpriteLookup& sprites, const EnduranceRaceManager& enduranceRace,
                   const AgilityRaceManager& agilityRace)
    {
        _haptics = &haptics;
        _profiles = &profiles;
        _sprites = &sprites;
        _enduranceRace = &enduranceRace;
        _agilityRace = &agilityRace;
    }
    void OnCreate() override;

private:
    Core::VorskHaptics* _haptics = nullptr;
    const IUserProfileManager* _profiles = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    const EnduranceRaceManager* _enduranceRace = nullptr;
    const AgilityRaceManager* _agilityRace = nullptr;
    Engine::Connection _hidden;
};
BOOST_DESCRIBE_STRUCT(LadderEventInfoView, (),
                      (id, popup, hideButton, tokenImages, amountText, firstSectionText))

} // namespace Vorsk::Shared
