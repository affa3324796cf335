#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <array>
#include <optional>

namespace Vorsk::Shared
{

class PetFactory;
class PetWhereabouts;
class Popup;

// Offers lives to a player who has none: levelstart/OutOfLives.
class OutOfLivesView : public Engine::Component
{
public:
    Engine::Ref<Engine::Text> livesAmount;
    Engine::Ref<Engine::Text> freeLivesAmount;
    Engine::Ref<Engine::Text> livesCoinAmount;
    Engine::Ref<CountdownText> countdownText;
    Engine::Ref<Engine::CanvasGroup> NextLife; // with its words
    Engine::Ref<ButtonView> buyLivesButton;
    Engine::Ref<ButtonView> freeLivesButton;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<Engine::CanvasGroup> freeLivesTooltip;
    Engine::Ref<Engine::ClipPlayer> heartAnimation; // tells with ShowLives when the new number is to appear
    Engine::Ref<Engine::Object> Pair;               // asleep, where the player has no pet with him
    Engine::Ref<Engine::Object> PetPlace;
    // What is best for the player is green.
    Engine::Asset<Engine::Template> GoButton;
    Engine::Asset<Engine::Template> SecondButton;
    Engine::Asset<Engine::Template> QuietButton;

    Engine::Event<> OnRefillClicked;
    Engine::Event<> OnFreeLivesClicked;

    // Ends when it is hidden.
    Engine::Task<> Show();
    void Hide();
    bool IsShown() const;

    void SetNumLives(int count) { livesAmount->Content = std::to_string(count); }
    void SetGatheredLives(int count);
    void SetCoinAmount(int count) { livesCoinAmount->Content = WithThousandsApart(count); }
    // Nothing, once no more will come.
    void SetLifeRegenTimer(std::optional<Engine::DateTime::Duration> timeSpan);
    void EnableBuyLivesButton(bool state);
    // Nothing else can be touched meanwhile.
    Engine::Task<> IncrementLifesSequence(int newLifeValue);
    // No friend has sent any.
    void FreeLivesTooltip();

    void Construct(const PetFactory& pets, const PetWhereabouts& whereabouts)
    {
        _pets = &pets;
        _whereabouts = &whereabouts;
    }
    void OnCreate() override;

private:
    void ShowPet();
    Engine::Task<> CountUpAsync();
    Engine::Task<> ShowTooltipAsync();
    void SetButtonsEnabled(bool areEnabled);

    const PetFactory* _pets = nullptr;
    const PetWhereabouts* _whereabouts = nullptr;
    Engine::Ref<Popup> _popup;
    int _newLifeValue = 1;
    std::array<Engine::Connection, 4> _connections;
    Engine::TaskScope _tooltip;
};
BOOST_DESCRIBE_STRUCT(OutOfLivesView, (),
                      (livesAmount, freeLivesAmount, livesCoinAmount, countdownText, NextLife, buyLivesButton,
                       freeLivesButton, closeButton, freeLivesTooltip, heartAnimation, Pair, PetPlace,
                       GoButton, SecondButton, QuietButton))

} // namespace Vorsk::Shared
