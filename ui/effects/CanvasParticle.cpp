/*
 * Changes how one particle object looks: its texts, its picture, its turn and the size of its
 * parts. The calls work directly on the stage objects that the fields refer to, so those a call
 * uses must be set beforehand. Clips and pictures can take time and run as tasks, while the other
 * changes are made at once. The row of reward places is separate: it is set up for a count, then
 * asked for positions.
 */
#include "ui/effects/CanvasParticle.h"

#include "engine/stage/interface/Layout.h"
#include "engine/stage/motion/Particles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Vorsk::Shared
{

bool CanvasParticle::IsPlaying() const
{
    return _uiParticle && std::ranges::any_of(_uiParticle->AllInTree<Engine::ParticleSystem>(),
                                              &Engine::ParticleSystem::IsPlaying);
}

void CanvasParticle::SetupText(const std::string& mainText, const std::string& secondText, int multiplier)
{
    // The main text is set before the multiplier is looked at, so it changes for every multiplier.
    // SecondText is stored only from a multiplier of 2 up, which also needs multiplierText to be
    // there.
    if (!mainText.empty())
        text->Content = mainText;
    if (multiplier < 2)
    {
        if (multiplierText)
            multiplierText->Owner().SetActive(false);
        return;
    }
    if (!secondText.empty())
        SecondText = secondText;
    multiplierText->Content = "x" + std::to_string(multiplier);
    animation->Play(multiplierShow);
}

void CanvasParticle::PlayAnimationClip(std::function<void()> callback)
{
    Start(PlayAsync(std::move(callback)));
}

Engine::Task<> CanvasParticle::PlayAsync(std::function<void()> callback)
{
    co_await animation->PlayAndWaitAsync();
    if (callback)
        callback();
}

void CanvasParticle::SetRotation(Engine::Vec3f direction, bool overflow)
{
    // The angle comes from the height alone. Up and to the left, (-1, 1, 0), climbs 45 degrees and
    // gives a pitch of 315; (-1, -1, 0) gives 45. A zero direction skips the division and gives 0.
    const float length = std::hypot(direction.x, direction.y, direction.z);
    const float climb = length > 0 ? std::asin(direction.y / length) * 180 / std::numbers::pi_v<float> : 0;
    const float pitch = climb > 0 ? 360 - climb : -climb;
    Owner().LocalRotation = {0, 0, pitch};
    for (auto* particles : Owner().AllInTree<Engine::ParticleSystem>())
        particles->Effect.Rotation = Engine::ValueRange::Constant(overflow ? -pitch : 180 - pitch);
}

Engine::Task<> CanvasParticle::SetSprite(Engine::Asset<Engine::Sprite> sprite, bool useNativeSize)
{
    image->Picture = std::move(sprite);
    if (useNativeSize)
    {
        image->SetNativeSize();
        // The picture is switched on only after this frame, so that its native size is in place
        // before it shows.
        co_await Clock().NextFrame();
    }
    image->Owner().SetActive(true);
}

void CanvasParticle::SetSpriteSize(float width, float height, Engine::Vec2f scale, bool maxSize)
{
    auto& area = image->Owner().Get<Engine::Rect>();
    // A picture of 200 by 150 is scaled by 0.5 to 100 by 75, so its width must not be zero.
    if (maxSize)
        area.SetSize(area.Size() * (100 / area.Width()));
    else
        area.SetSize({width, height});
    image->Owner().LocalScale = {scale.x, scale.y, 0};
}

void MultiplierParticle::SetupMultiplier(int index)
{
    // Badge 2 is at place 0 and badge 4 at place 2. Other numbers leave the badges as they are,
    // and none is switched off here.
    if (index >= 2 && index <= 4)
        _multipliers.at(static_cast<std::size_t>(index - 2))->SetActive(true);
}

void TextCanvasParticle::SetFontType(Switcher::GridColor color, float fontSize)
{
    // The variant replaces the whole style, so the letter size is saved first and put back.
    const float letters = text->Style.Size;
    text->Style = _fontMaterialVariants.at(static_cast<std::size_t>(color));
    text->Style.Size = letters;
    if (fontSize == 0)
        return;
    _mainText->SetSize({fontSize, fontSize});
    if (fontSize > 60)
        _multiplier->SetSize({0.4f * fontSize, 0.9f * fontSize});
    // With a fontSize of 80 the multiplier becomes 32 by 72 and sits 40 to the right of the main
    // text's position.
    _multiplier->Owner().LocalPosition.x = _mainText->Owner().LocalPosition.x + 0.5f * fontSize;
}

void RewardSequenceFitter::Setup(int count)
{
    for (std::size_t index = 0; index < positions.size(); ++index)
        positions[index]->Owner().SetActive(static_cast<int>(index) < count);
    // Laid out at once, so that GetPosition can be asked straight after Setup without waiting for
    // a frame.
    Engine::LayOutNow(layout->Owner());
}

Engine::Vec3f RewardSequenceFitter::GetPosition(int index) const
{
    if (index < 0 || index >= static_cast<int>(positions.size()))
        return {};
    return positions[static_cast<std::size_t>(index)]->Owner().WorldPosition();
}

} // namespace Vorsk::Shared
