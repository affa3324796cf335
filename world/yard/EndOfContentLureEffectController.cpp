/*
 * Puts itself over a pet, takes the avatar aboard and plays one clip, then destroys its own
 * object. Midway the clip's event calls TogglePetCallback, which shrinks the pet; PlayLureEffect
 * stores that pet before the clip starts, so the event finds it.
 */
#include "world/yard/EndOfContentLureEffectController.h"

#include "engine/stage/Tween.h"

namespace Vorsk::World
{

void EndOfContentLureEffectController::OnCreate()
{
    _petVanishes = animation->On("TogglePetCallback", [this](bool) { TogglePetCallback(); });
}

Engine::Task<> EndOfContentLureEffectController::PlayLureEffect(Shared::AvatarView& avatar,
                                                                Engine::Object& pet)
{
    Owner().SetWorldPosition(pet.WorldPosition());
    Owner().LocalScale = pet.World().Scale();
    _petView = pet;
    avatar.SetSortOrder("SwitcherParticles", 0);
    Engine::Object& figure = avatar.Owner();
    // Position and scale are set after the change of parent, as they are relative to the anchor.
    figure.SetParent(*avatarAnchor, Engine::Keep::Local);
    figure.LocalPosition = _avatarPos;
    figure.LocalScale = _avatarScale;
    co_await animation->PlayAndWaitAsync(clip);
    Owner().Destroy();
}

void EndOfContentLureEffectController::TogglePetCallback()
{
    if (!_petView)
        return;
    // The lambda holds its own reference to the pet and doesn't use this controller, which may be
    // destroyed before the 0.2 seconds are over.
    Engine::ScaleTo(*_petView, 0, 0.2f).OnComplete([pet = _petView] { pet->SetActive(false); });
}

} // namespace Vorsk::World
