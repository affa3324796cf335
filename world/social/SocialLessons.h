#pragma once

#include "engine/base/Task.h"
#include "world/social/IFriendsLessons.h"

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
class SocialLessons final : public IFriendsLessons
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

    Engine::Task<bool> ShowUnlockFeatureModal() override;
    void UnlockFirstFriendStep1() override;
    Engine::Task<> UnlockFirstFriendStep2() override;
    Engine::Task<> UnlockSocialCoin() override;

private:
    Engine::Task<> ShowTutorial();
    Engine::Task<> ShowSocialCoinTutorial();
    // Until the player touches the screen.
    Engine::Task<> SayAsync(Shared::TutorialPanelView& panel);

    const Parties _with;
};

} // namespace Vorsk::World
