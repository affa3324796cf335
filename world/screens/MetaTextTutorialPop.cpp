/*
 * Fills the tutorial panel with a text about the player's pet, then shows or closes it. The key
 * chooses both the text and, through ArgumentsOf, the names put into it.
 */
#include "world/screens/MetaTextTutorialPop.h"

#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <boost/describe/enum_to_string.hpp>

#include <string>

namespace Vorsk::World
{

namespace
{

// In the order in which each text names pet and rival.
Shared::LocalizationUtil::Arguments ArgumentsOf(MetaTutorialTextKey key,
                                                Shared::IUserProfileManager& profiles)
{
    const Shared::Online::UserProfile& player = profiles.PlayerUserProfile();
    // Comes first because all below reads player.pet. Three empty strings match the longest list
    // of arguments here.
    if (!Shared::HasValidPet(&player))
        return {"", "", ""};
    const bool isCat = player.pet->type == Shared::Online::PetType::Cat;
    const std::string pet = player.pet->name.value_or("");
    // The rival is found by the type of the player's own pet; without a name it is empty.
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

Shared::TutorialPanelView& MetaTextTutorialPop::ShowTextTutorial(MetaTutorialTextKey textKey)
{
    // The enumerator's own name ends the text's name: YouLikePets asks for
    // MetaTutorialText_YouLikePets, so renaming one changes which text is looked up.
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

} // namespace Vorsk::World
