#pragma once

#include "engine/base/Task.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AboveDimmer;
class GlobalInputHandler;
class IFriendManager;
class SocialContactView;
class SocialUnlockStatusPopupView;
class TutorialPanelView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaNavigationController;
class NavBarView;
class SocialScreenController;

// Shows the player his first friend, and what friendship coins are for.
class SocialLessons
{
public:
    struct Parties
    {
        SocialScreenController& Screen;
        Shared::SocialContactView& Contacts;
        Shared::SocialUnlockStatusPopupView& Opening;
        const Shared::IFriendManager& Friends;
        MetaNavigationController& Navigation;
        const NavBarView& NavBar;
        Shared::AboveDimmer& Dimmer;
        Shared::GlobalInputHandler& Touches;
        Shared::WorldInputToggler& Input;
        Engine::Stage& Stage;
    };

    explicit SocialLessons(const Parties& parties)
        : _with(parties)
    {
    }

    // Answers false at once when the player has no friend to show it with.
    Engine::Task<bool> ShowUnlockFeatureModal();
    // Before and after the way to the friends' page.
    void UnlockFirstFriendStep1();
    Engine::Task<> UnlockFirstFriendStep2();
    Engine::Task<> UnlockSocialCoin();

private:
    Engine::Task<> ShowTutorial();
    Engine::Task<> ShowSocialCoinTutorial();
    // Until the player touches the screen.
    Engine::Task<> SayAsync(Shared::TutorialPanelView& panel);

    const Parties _with;
};

} // namespace Vorsk::World
