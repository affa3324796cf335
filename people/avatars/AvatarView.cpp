#include "people/avatars/AvatarView.h"

#include "engine/base/Errors.h"
#include "engine/stage/Rect.h"

#include <utility>

namespace Vorsk::Shared
{

void AvatarView::Construct(Core::RandomSource& random, const GradientLibrary& gradients)
{
    _random = &random;
    _textureGenerator.emplace(gradients, 1);
}

void AvatarView::Wear(int& part, int id, bool applySkins)
{
    part = id;
    if (applySkins)
        ApplySkins();
}

void AvatarView::SetSkinColor(int id, bool applySkins)
{
    SetGradientValue(GradientGroup::Skin, id - 1);
    SetGradientValue(GradientGroup::Lips, id - 1);
    if (applySkins)
        ApplySkins();
}

void AvatarView::SetHead(int id, bool applySkins)
{
    Wear(_look.Head, id, applySkins);
}

void AvatarView::SetHeadAndRelatedThings(int id, bool applySkins)
{
    if (id == 5)
    {
        _look.Eyebrow = 1;
        _look.Eyelash = 2;
    }
    else if (id == 1)
    {
        _look.Eyebrow = 8;
        _look.Eyelash = 1;
    }
    Wear(_look.Head, id, applySkins);
}

void AvatarView::SetIris(int id, bool applySkins)
{
    Wear(_look.Iris, id, applySkins);
}

void AvatarView::SetHair(int id, bool applySkins)
{
    Wear(_look.Hair, id, applySkins);
}

void AvatarView::SetHairColor(int id, bool applySkins)
{
    SetGradientValue(GradientGroup::Hair, id - 1);
    if (applySkins)
        ApplySkins();
}

void AvatarView::SetEyelash(int id, bool applySkins)
{
    Wear(_look.Eyelash, id, applySkins);
}

void AvatarView::SetEyebrow(int id, bool applySkins)
{
    Wear(_look.Eyebrow, id, applySkins);
}

void AvatarView::SetGlasses(int id, bool applySkins)
{
    Wear(_look.Glasses, id, applySkins);
}

void AvatarView::SetFacialHair(int id, bool applySkins)
{
    Wear(_look.FacialHair, id, applySkins);
}

void AvatarView::SetFacialHairColor(int id, bool applySkins)
{
    SetGradientValue(GradientGroup::Facial, id - 1);
    if (applySkins)
        ApplySkins();
}

void AvatarView::SetHeadGear(int id, bool applySkins)
{
    Wear(_look.HeadGear, id == -1 ? -1 : _look.Hair, applySkins);
}

void AvatarView::SetEntryIndex(int index, int value)
{
    _textureGenerator->SetEntryIndex(index, value);
    _gradientTexture = _textureGenerator->GenerateOrUpdateTexture(_gradientTexture);
    Figure->SetGradient(_gradientTexture);
}

void AvatarView::ApplySkins()
{
    if (Figure->Data)
        Figure->SetSkins(SkinsOf(_look, *Figure->Data));
}

const AnimationAssets& AvatarView::ClipsOf(AvatarViewAnimation anim) const
{
    return Animations[static_cast<std::size_t>(anim)];
}

Engine::Task<> AvatarView::PlayAnimationAsync(AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                              bool randomLoopTrackTime)
{
    if (static_cast<std::size_t>(anim) >= Animations.size()) // none, or one that this figure lacks
        co_return;
    _expression.End();
    co_await _expression.Run(ExpressAsync(anim, loop, returnToPrevious, randomLoopTrackTime));
}

Engine::Task<> AvatarView::ExpressAsync(AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                        bool randomLoopTrackTime)
{
    if (loop)
        _lastingAnimation = anim;
    Figure->TimeScale = 1;
    const AnimationAssets& clips = ClipsOf(anim);
    if (clips.HasStartStopAnimations())
        co_await Figure->PlayAndWaitAsync(clips.StartAnimation);
    if (loop)
    {
        const auto entry = Figure->Play(clips.LoopAnimation, true);
        if (randomLoopTrackTime)
            entry->Time = static_cast<float>(_random->Sample()) * entry->Duration;
        co_return;
    }
    co_await Figure->PlayAndWaitAsync(clips.LoopAnimation);
    if (clips.HasStartStopAnimations())
        co_await Figure->PlayAndWaitAsync(clips.StopAnimation);
    if (returnToPrevious)
        Figure->Play(ClipsOf(_lastingAnimation).LoopAnimation, true);
}

Engine::Task<> AvatarView::PlayAnimationWithChanceAsync(AvatarViewAnimation anim, bool loop,
                                                        bool returnToPrevious, float chanceOfPlaying)
{
    if (_random->Sample() <= chanceOfPlaying)
        co_await PlayAnimationAsync(anim, loop, returnToPrevious);
}

Engine::Task<> AvatarView::PlayAnimationWithChanceAsync(std::vector<AvatarViewAnimation> anims, bool loop,
                                                        bool returnToPrevious, std::vector<float> chances)
{
    if (anims.size() != chances.size())
        throw Engine::ArgumentError(
            "Animations list and chances list must be non-null and have the same length");
    for (std::size_t index = 0; index < anims.size(); ++index)
        if (_random->Sample() <= chances[index])
            co_return co_await PlayAnimationAsync(anims[index], loop, returnToPrevious);
}

void AvatarView::FreezeAtFirstFrameOfIdleAnimation()
{
    Start(PlayAnimationAsync(AvatarViewAnimation::Idle1, true, false));
    Figure->Current()->Time = 0.01f;
    Figure->Current()->TimeScale = 0;
}

bool AvatarView::IsUIView() const
{
    return Figure->Owner().Find<Engine::Rect>();
}

void AvatarView::SetSortOrder(const std::string& layerName, int order)
{
    Figure->SortingLayer = layerName;
    Figure->SortingOrder = order;
}

void AvatarView::OnStart()
{
    ApplySkins();
}

} // namespace Vorsk::Shared
