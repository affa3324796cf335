#include "economy/shop/ShopLoadingScreenView.h"

#include "engine/stage/Object.h"
#include "people/pets/PetFactory.h"
#include "ui/controls/FadingView.h"

namespace Vorsk::Shared
{

void ShopLoadingScreenView::OnCreate()
{
    _clicked = leaveButton->AddListener([this] { OnLeaveClicked.Raise(); });
}

void ShopLoadingScreenView::Show(const std::optional<Online::PlayerPet>& pet)
{
    cat->Owner().SetActive(false);
    dog->Owner().SetActive(false);
    if (pet && pet->type != Online::PetType::NotChosen)
        _pets->SetupUIPet(*pet, *cat, *dog);
    leaveButton->Owner().SetActive(false);
    Owner().Get<FadingView>().Show();
    _wait.End();
    _wait.Start(OfferToLeaveAsync());
}

Engine::Task<> ShopLoadingScreenView::OfferToLeaveAsync()
{
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(SecondsBeforeLeaving));
    leaveButton->Owner().SetActive(true);
}

void ShopLoadingScreenView::Hide()
{
    _wait.End();
    Owner().Get<FadingView>().Hide();
}

} // namespace Vorsk::Shared
