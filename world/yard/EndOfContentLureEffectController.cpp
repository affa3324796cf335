#include "world/yard/EndOfContentLureEffectController.h"

#include "engine/stage/Tween.h"

namespace Vorsk::Shared
{

void EndOfContentLureEffectController::OnCreate()
{
    _petVanishes = animation->On("TogglePetCallback", [this](bool) { TogglePetCallback(); });
}

Engine::Task<> EndOfContentLureEffectController::PlayLureEffect(AvatarView& avatar, Engine::Object& pet)
{
    Owner().SetWorldPosition(pet.WorldPosition());
    _petView = pet;
    avatar.SetSortOrder("SwitcherParticles", 0);
    Engine::Object& figure = avatar.Owner();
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
    Engine::ScaleTo(*_petView, 0, 0.2f).OnComplete([pet = _petView] { pet->SetActive(false); });
}

} // namespace Vorsk::Shared
