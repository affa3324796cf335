#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{
class IUserProfileManager;
class LocalizationUtil;
class TutorialPanelView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Texts "MetaTutorialText_..." of the table "Meta".
enum class MetaTutorialTextKey : std::int32_t
{
    None = 0,
    MultiplierIncrease = 1,
    YouLikePets = 2,
    EnemyTeamGroltPet = 3,
    YouGroltOtherTeamPet = 4,
    FriendInNeedOfHelp = 5,
    PetCreateTutorialContinue = 6
};
BOOST_DESCRIBE_ENUM(MetaTutorialTextKey, None, MultiplierIncrease, YouLikePets, EnemyTeamGroltPet,
                    YouGroltOtherTeamPet, FriendInNeedOfHelp, PetCreateTutorialContinue)

// Tells the player at home what has happened to his pet, and what he can do.
class MetaTextTutorialPop
{
public:
    MetaTextTutorialPop(Shared::TutorialPanelView& panel, Shared::IUserProfileManager& profiles,
                        const Shared::LocalizationUtil& texts)
        : _panel(panel)
        , _profiles(profiles)
        , _texts(texts)
    {
    }

    // Without a key the panel says what it said before. Answers it, for who puts it elsewhere.
    Shared::TutorialPanelView& ShowTextTutorial(MetaTutorialTextKey textKey);
    void CloseTutorialTextPop();

private:
    Shared::TutorialPanelView& _panel;
    Shared::IUserProfileManager& _profiles;
    const Shared::LocalizationUtil& _texts;
};

} // namespace Vorsk::World
