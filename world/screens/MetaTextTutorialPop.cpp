#include "world/screens/MetaTextTutorialPop.h"

#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <boost/describe/enum_to_string.hpp>

#include <string>

namespace Vorsk::Shared
{

namespace
{

// In the order in which each text names pet and rival.
LocalizationUtil::Arguments ArgumentsOf(MetaTutorialTextKey key, IUserProfileManager& profiles)
{
    const Online::UserProfile& player = profiles.PlayerUserProfile();
    if (!HasValidPet(&player))
        return {"", "", ""};
    const bool isCat = player.pet->type == Online::PetType::Cat;
    const std::string pet = player.pet->name.value_or("");
    const std::string rival = profiles.GetPlayerNemesisProfile(player.pet->type).name.value_or("");
    switch (key)
    {
    case MetaTutorialTextKey::EnemyTeamGroltPet:
        return {rival, pet};
    case MetaTutorialTextKey::YouGroltOtherTeamPet:
        return {isCat ? "cat" : "dog", pet, rival};
    default:
        return {pet};
    }
}

} // namespace

TutorialPanelView& MetaTextTutorialPop::ShowTextTutorial(MetaTutorialTextKey textKey)
{
    if (textKey != MetaTutorialTextKey::None)
        _panel.text->Content = _texts.GetMetaString(std::string("MetaTutorialText_") +
                                                        boost::describe::enum_to_string(textKey, ""),
                                                    ArgumentsOf(textKey, _profiles));
    _panel.Show();
    return _panel;
}

void MetaTextTutorialPop::CloseTutorialTextPop()
{
    _panel.Close();
}

} // namespace Vorsk::Shared
