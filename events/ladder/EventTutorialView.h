#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "levels/FeatureId.h"
#include "online/PlayerRecords.h"
#include "ui/controls/ButtonView.h"
#include "ui/screen/WorldInputToggler.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Vorsk::Shared
{

class AboveDimmer;
class IUserProfileManager;
class LocalizationUtil;
class PetFactory;
class PlayButtonView;
struct UISpriteLookup;

// Explains a new feature with two pictures of a pet, above the darkened home: events/Tutorial...
class EventTutorialView : public Engine::Component
{
public:
    FeatureId id = FeatureId::None;
    // They name the pet.
    Engine::Ref<Engine::LocalizedText> topTextLocalizeEvent;
    Engine::Ref<Engine::LocalizedText> bottomTextLocalizeEvent;
    Engine::Ref<Engine::Object> petPlaceHolder1;
    Engine::Ref<Engine::Object> petPlaceHolder2;
    Engine::Ref<Engine::Image> petTeamIcon; // may be missing
    Engine::Ref<ButtonView> tapToContinueButton;

    // Ends when the player has gone on: by a tap anywhere, or by the play button alone. He can touch it
    // although `stateLock` keeps him from the rest.
    Engine::Task<> Show(bool forcePressPlay, StateLock stateLock)
    {
        return Run(ShowAsync(forcePressPlay, stateLock));
    }

    void Construct(IUserProfileManager& profiles, const PetFactory& pets, AboveDimmer& dimmer,
                   PlayButtonView& playButton, WorldInputToggler& toggler, const UISpriteLookup& sprites,
                   const LocalizationUtil& texts)
    {
        _profiles = &profiles;
        _pets = &pets;
        _dimmer = &dimmer;
        _playButton = &playButton;
        _toggler = &toggler;
        _sprites = &sprites;
        _texts = &texts;
    }

private:
    Engine::Task<> ShowAsync(bool forcePressPlay, StateLock stateLock);
    void Fill();

    IUserProfileManager* _profiles = nullptr;
    const PetFactory* _pets = nullptr;
    AboveDimmer* _dimmer = nullptr;
    PlayButtonView* _playButton = nullptr;
    WorldInputToggler* _toggler = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    const LocalizationUtil* _texts = nullptr;
    std::array<Engine::Ref<Engine::Object>, 2> _petViews;
};
BOOST_DESCRIBE_STRUCT(EventTutorialView, (),
                      (id, topTextLocalizeEvent, bottomTextLocalizeEvent, petPlaceHolder1, petPlaceHolder2,
                       petTeamIcon, tapToContinueButton))

} // namespace Vorsk::Shared
