/*
 * Wires the five tabs to one event, keeps track of the chosen tab and draws the home icon after
 * the player's pet. ButtonOf is the single place where a page becomes a tab, and the loops over
 * all pages go through it.
 */
#include "world/screens/NavBarView.h"

#include "people/UserProfileExtensions.h"

#include <iterator>
#include <utility>

namespace Vorsk::World
{

void NavBarView::OnCreate()
{
    for (int page = 0; page < MetaScreenCount; ++page)
    {
        const auto id = static_cast<MetaScreenId>(page);
        // The id is captured by value, as it ends with each turn of the loop.
        _clicks[static_cast<std::size_t>(page)] =
            ButtonOf(id).button->AddListener([this, id] { ButtonClicked.Raise(id); });
    }
    _playerUpdated = _player->OnDataUpdated.Connect([this](const auto& player) { ShowHomeOf(player); });
    ShowHomeOf(_player->Data());
}

NavBarButton& NavBarView::ButtonOf(MetaScreenId id) const
{
    // Must stand in the order of MetaScreenId; the assertion below checks only how many there are.
    const Engine::Ref<NavBarButton>* const buttons[] = {&shopTab, &eventTab, &homeTab, &socialTab,
                                                        &alertsTab};
    static_assert(std::size(buttons) == MetaScreenCount);
    return **buttons[static_cast<int>(id)];
}

void NavBarView::ActivateButton(MetaScreenId id)
{
    if (id == _activeButton)
        return;
    // The exchange stores the new page and yields the old one, whose tab closes before the new one
    // opens.
    ButtonOf(std::exchange(_activeButton, id)).ChangeState(false);
    ButtonOf(id).ChangeState(true);
}

void NavBarView::SetStyle(Shared::UIStyleSetup style)
{
    _gradients->SetupImage(*bar, style);
    for (int page = 0; page < MetaScreenCount; ++page)
        ButtonOf(static_cast<MetaScreenId>(page)).SetStyle(*_gradients, style);
}

void NavBarView::ShowHomeOf(const Shared::Online::UserProfile& player)
{
    const bool isCat = player.pet && player.pet->type == Shared::Online::PetType::Cat;
    homeTab->icon->Picture = !Shared::HasValidPet(&player) ? homeOfNobody : isCat ? homeOfCat : homeOfDog;
}

} // namespace Vorsk::World
