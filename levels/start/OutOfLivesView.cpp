#include "levels/start/OutOfLivesView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Tween.h"
#include "events/PetWhereabouts.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetFactory.h"
#include "ui/controls/ButtonLook.h"
#include "ui/popups/Popup.h"

#include <chrono>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

void OutOfLivesView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _connections = {buyLivesButton->AddListener([this] { OnRefillClicked.Raise(); }),
                    freeLivesButton->AddListener([this] { OnFreeLivesClicked.Raise(); }),
                    closeButton->AddListener([this] { Hide(); }),
                    heartAnimation->On("ShowLives", [this](bool) { SetNumLives(_newLifeValue); })};
}

Engine::Task<> OutOfLivesView::Show()
{
    _tooltip.End();
    freeLivesTooltip->Owner().SetActive(false);
    SetButtonsEnabled(true);
    ShowPet();
    return _popup->ShowUntilHiddenAsync();
}

void OutOfLivesView::Hide()
{
    _popup->Hide();
}

bool OutOfLivesView::IsShown() const
{
    return _popup->IsShown();
}

void OutOfLivesView::ShowPet()
{
    const auto own = _whereabouts->PetAtHome();
    Pair->SetActive(!own);
    PetPlace->DestroyChildren();
    if (!own)
        return;
    Engine::Object& pet = *_pets->GetUIPet(*own, *PetPlace);
    pet.Get<Engine::Rect>().Stretch();
    pet.Get<PetAnimator>().Figure->Play("Doze", true);
}

void OutOfLivesView::SetGatheredLives(int count)
{
    freeLivesAmount->Content = std::to_string(count);
    const auto dress = [](const ButtonView& button, const Engine::Asset<Engine::Template>& kind)
    { button.Owner().Get<ButtonLook>().WearColorsOf(kind->Root().Get<ButtonLook>()); };
    dress(*freeLivesButton, count > 0 ? GoButton : QuietButton);
    dress(*buyLivesButton, count > 0 ? SecondButton : GoButton);
}

void OutOfLivesView::SetLifeRegenTimer(std::optional<Engine::DateTime::Duration> timeSpan)
{
    NextLife->Alpha = timeSpan ? 1 : 0; // the window keeps its size
    if (timeSpan)
        countdownText->SetExpireTimeSpan(*timeSpan);
}

void OutOfLivesView::EnableBuyLivesButton(bool state)
{
    buyLivesButton->SelfButton().IsInteractable = state;
}

void OutOfLivesView::SetButtonsEnabled(bool areEnabled)
{
    for (const auto& each : {buyLivesButton, freeLivesButton, closeButton})
        each->SelfButton().SetEnabled(areEnabled);
}

Engine::Task<> OutOfLivesView::IncrementLifesSequence(int newLifeValue)
{
    _newLifeValue = newLifeValue;
    SetButtonsEnabled(false);
    return Run(CountUpAsync());
}

Engine::Task<> OutOfLivesView::CountUpAsync()
{
    co_await heartAnimation->PlayAndWaitAsync();
    co_await Clock().DelayAsync(1s);
    SetButtonsEnabled(true);
}

void OutOfLivesView::FreeLivesTooltip()
{
    if (_tooltip.IsEmpty())
        _tooltip.Start(ShowTooltipAsync());
}

Engine::Task<> OutOfLivesView::ShowTooltipAsync()
{
    freeLivesTooltip->Owner().SetActive(true);
    freeLivesTooltip->Alpha = 0;
    Engine::TweenValue(*freeLivesTooltip, freeLivesTooltip->Alpha, 1, 0.35f);
    co_await Clock().DelayAsync(3500ms);
    Engine::TweenValue(*freeLivesTooltip, freeLivesTooltip->Alpha, 0, 0.35f);
    co_await Clock().DelayAsync(350ms);
    freeLivesTooltip->Owner().SetActive(false);
}

} // namespace Vorsk::Shared
