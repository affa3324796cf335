/*
 * Shows health as a filled image that flashes up on each change and fades away. Initialize must
 * run first: it makes the first state current and all images transparent, so nothing is seen until
 * UpdateProgressionBar is called with health left.
 */
#include "game/petviews/PetViewHealthBar.h"

#include "engine/stage/Object.h"
#include "engine/stage/interface/Image.h"

namespace Vorsk::Game
{

namespace
{

constexpr float lowerThreshold = 0.33f;
constexpr float upperThreshold = 0.66f;

// The limits lie just below the thirds, so 2 of 3 (0.667) still gives state 0 and 1 of 3 (0.333)
// state 1, while 1 of 4 gives 2. States therefore needs three images, fullest first.
std::size_t StateFor(float health)
{
    return health >= upperThreshold ? 0 : health >= lowerThreshold ? 1 : 2;
}

} // namespace

void PetViewHealthBar::Initialize()
{
    _activeState = 0;
    for (const Engine::Ref<Engine::Image>& state : States)
    {
        state->Owner().SetActive(state == States.front());
        state->Tint.a = 0;
    }
    Background->Tint.a = 0;
}

void PetViewHealthBar::UpdateProgressionBar(int currentHealth, int maxHealth)
{
    const bool isAlive = currentHealth > 0;
    Background->Owner().SetActive(isAlive);
    States[_activeState]->Owner().SetActive(isAlive);
    if (!isAlive)
        return;

    const float health = static_cast<float>(currentHealth) / static_cast<float>(maxHealth);
    if (const std::size_t state = StateFor(health); state != _activeState)
    {
        States[state]->Tint = States[_activeState]->Tint; // a flash goes on
        States[state]->Owner().SetActive(true);
        States[_activeState]->Owner().SetActive(false);
        _activeState = state;
    }
    States[_activeState]->FillAmount = health;
    // An older fade would go on lowering the alpha that the new flash sets to 1.
    for (Engine::Tween& flash : _flashes)
        flash.Kill();
    _flashes = {FlashHealthBar(*Background), FlashHealthBar(*States[_activeState])};
}

Engine::Tween PetViewHealthBar::FlashHealthBar(Engine::Image& image)
{
    image.Tint.a = 1;
    return Engine::TweenValue(image, image.Tint.a, 0, FlashDuration)
        .After(OpaqueDuration)
        .Ease(Engine::Ease::InQuad);
}

} // namespace Vorsk::Game
