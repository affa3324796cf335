/*
 * Runs two motions side by side over the same duration: a tween started by Setup lifts the object,
 * and OnUpdate fades picture and text.
 */
#include "game/hud/SwitcherScorePop.h"

#include "engine/stage/Stage.h"
#include "ui/screen/ExtensionMethods.h"

#include <algorithm>
#include <string>
#include <utility>

namespace Vorsk::Game
{

namespace
{

constexpr float rise = 120;

} // namespace

void SwitcherScorePop::Setup(Engine::Asset<Engine::Sprite> img, int amount, std::function<void()> onComplete)
{
    _image->Picture = std::move(img);
    _text->Content = "+" + Shared::WithThousandsApart(amount);
    Engine::Object& moved = _rectTransform->Owner();
    Engine::MoveWorldYTo(moved, moved.WorldPosition().y + rise, _duration)
        .OnComplete(
            [this, onComplete = std::move(onComplete)]
            {
                // The callback runs while the object still exists; destroying it comes last.
                if (onComplete)
                    onComplete();
                Owner().Destroy();
            });
}

void SwitcherScorePop::OnUpdate()
{
    _currentTime += Clock().DeltaSeconds();
    // After 0.75 of 1.5 seconds alpha is 0.5; the clamp keeps it from going below 0.
    const float alpha = 1 - std::clamp(_currentTime / _duration, 0.0f, 1.0f);
    _image->Tint.a = alpha;
    _text->Tint.a = alpha;
}

} // namespace Vorsk::Game
