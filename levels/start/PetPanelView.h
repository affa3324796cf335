#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "levels/start/DialoguePanelView.h"
#include "people/pets/PetColorPattern.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

class PetFactory;

// The pet of a level, and whoever speaks about it.
class PetPanelView : public Engine::Component
{
public:
    Engine::Ref<DialoguePanelView> dialoguePanelView;
    Engine::Ref<PetColorPattern> catPetColorPattern;
    Engine::Ref<PetColorPattern> dogPetColorPattern;
    std::string catStartingAnimation;
    std::string dogStartingAnimation;

    void SetupPet(const Online::PlayerPet& playerPet, const Online::UserProfile& saveLureTarget,
                  Switcher::ZandorModeType mode, const std::vector<Online::UserProfile>& burnList,
                  bool winScreen, bool disabledDialog, bool endOfContent);
    void SetupFriendPetSavedDialogue(const std::string& petName)
    {
        dialoguePanelView->SetupFriendPetSavedDialogue(petName);
    }
    void AnimateExtraLife() { dialoguePanelView->AnimateExtraLife(); }

    void Construct(const PetFactory& pets, const IUserProfileManager& profiles)
    {
        _pets = &pets;
        _profiles = &profiles;
    }

private:
    const PetFactory* _pets = nullptr;
    const IUserProfileManager* _profiles = nullptr;
};
BOOST_DESCRIBE_STRUCT(PetPanelView, (),
                      (dialoguePanelView, catPetColorPattern, dogPetColorPattern, catStartingAnimation,
                       dogStartingAnimation))

} // namespace Vorsk::Shared
