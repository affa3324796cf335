#include "game/session/WinScreenView.h"

#include "analytics/events/Meta.h"
#include "engine/stage/Rect.h"
#include "people/IUserProfileManager.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetFactory.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Game
{

void WinScreenView::OnCreate()
{
    _clicked = playButton->AddListenerOnce(
        [this]
        {
            _meta->UiInteraction("WinScreenView", "Closed");
            OnContinueClicked.Raise();
        });
}

void WinScreenView::Show(const WonLevel& level)
{
    _meta->UiInteraction("WinScreenView", "Opened");
    Owner().SetActive(true);
    Title->Content = ChooseTitle(level);
    Coins->Content = "+" + std::to_string(level.CoinAmount);
    ShowPet(level);
    Start(PlayAsync(level.PetEnable));
}

std::string WinScreenView::ChooseTitle(const WonLevel& level) const
{
    if (!level.PetEnable)
        return _texts->GetCoreString("WinScreen_Title");
    // In endless play the player's own pet may have come home.
    const bool isOwnPet =
        level.SaveLureTarget && level.SaveLureTarget->id == _profiles->PlayerUserProfile().id;
    const bool isLured = level.EndOfContent ? !isOwnPet : level.PetModeType == Switcher::ZandorModeType::Lure;
    return _texts->GetCoreString(isLured ? "WinScreen_LuredTitle" : "WinScreen_SavedTitle");
}

// The one that the level was about, or else the player's own.
void WinScreenView::ShowPet(const WonLevel& level)
{
    const auto& pet = level.PetEnable && level.SaveLureTarget ? level.SaveLureTarget->pet
                                                              : _profiles->PlayerUserProfile().pet;
    petPlaceholder->DestroyChildren();
    Engine::Object* figure = _petFactory->GetUIPet(
        pet.value_or(Shared::Online::PlayerPet{.type = Shared::Online::PetType::Dog}), *petPlaceholder);
    if (!figure)
        return;
    figure->Get<Engine::Rect>().Stretch();
    if (auto* animator = figure->FindInTree<Shared::PetAnimator>())
        animator->SetTrigger(Shared::PetAnimationTrigger::Cheer);
}

Engine::Task<> WinScreenView::PlayAsync(bool withPet)
{
    Confetti->SetActive(!withPet);
    co_await screenAnimation->PlayAndWaitAsync(withPet ? petIn : normalIn);
    Confetti->SetActive(true);
}

} // namespace Vorsk::Game
