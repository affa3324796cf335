/*
 * Declares the bar: it reports touches through ButtonClicked and leaves the decision to whoever
 * listens, who then calls ActivateButton. Construct has to run before OnCreate, which reads the
 * player's storage and follows its updates. The two skins differ only in the style passed on to
 * the bar and all tabs.
 */
#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "online/PlayerRecords.h"
#include "ui/controls/AnimatedView.h"
#include "world/screens/MetaScreenId.h"
#include "world/screens/NavBarButton.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Vorsk::World
{

// The bar under home's pages, with a button for each: home/NavBar.
class NavBarView : public Shared::AnimatedView
{
public:
    Engine::Ref<NavBarButton> shopTab;
    Engine::Ref<NavBarButton> eventTab; // the missions
    Engine::Ref<NavBarButton> homeTab;
    Engine::Ref<NavBarButton> socialTab;
    Engine::Ref<NavBarButton> alertsTab;
    Engine::Ref<Shared::GradientImage> bar;
    // The missions' own badges: something to fetch, something lost.
    Engine::Ref<Engine::Object> missionPositiveBubble;
    // This class doesn't switch the two badges itself; they are there for others to use.
    Engine::Ref<Engine::Object> missionAlertBubble;
    // The house of the player's pet.
    Engine::Asset<Engine::Sprite> homeOfNobody;
    Engine::Asset<Engine::Sprite> homeOfCat;
    Engine::Asset<Engine::Sprite> homeOfDog;

    // A touch only says so.
    Engine::Event<MetaScreenId> ButtonClicked;

    // Does nothing for the tab that is already chosen, so repeated calls don't start the animation
    // again.
    void ActivateButton(MetaScreenId id);
    MetaScreenId ActiveButton() const { return _activeButton; }
    // Where things fly to.
    Engine::Rect& GetButtonIconRect(MetaScreenId id) const { return ButtonOf(id).GetIconRect(); }
    void UpdateAmountSocialAlerts(int amount) { socialTab->SetBubbleAmount(amount); }

    void SetupNormalSkin() { SetStyle(Shared::UIStyleSetup::Normal); }
    void SetupEndOfContentSkin() { SetStyle(Shared::UIStyleSetup::Pet); }

    // Keeps only the addresses, so both objects must outlive the bar.
    void Construct(const Shared::UIGradientLookup& gradients,
                   Shared::IMutableStorage<Shared::Online::UserProfile>& player)
    {
        _gradients = &gradients;
        _player = &player;
    }
    void OnCreate() override;

private:
    // The id must be one of the five pages, since it is used as an index without a check.
    NavBarButton& ButtonOf(MetaScreenId id) const;
    void SetStyle(Shared::UIStyleSetup style);
    void ShowHomeOf(const Shared::Online::UserProfile& player);

    const Shared::UIGradientLookup* _gradients = nullptr;
    Shared::IMutableStorage<Shared::Online::UserProfile>* _player = nullptr;
    // As it starts at Home, a first ActivateButton(Home) changes nothing, and the home tab has to
    // look chosen from the beginning.
    MetaScreenId _activeButton = MetaScreenId::Home;
    // One connection for each page, at the index of its id.
    std::array<Engine::Connection, MetaScreenCount> _clicks;
    Engine::Connection _playerUpdated;
};
BOOST_DESCRIBE_STRUCT(NavBarView, (Shared::AnimatedView),
                      (shopTab, eventTab, homeTab, socialTab, alertsTab, bar, missionPositiveBubble,
                       missionAlertBubble, homeOfNobody, homeOfCat, homeOfDog))

} // namespace Vorsk::World
