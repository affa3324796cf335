/*
 * Decides whether the avatar window shows a figure or a plain icon. SetupAvatarContainer makes the
 * figure and keeps it in _avatarView, which the animation methods then use. It can be called again
 * for another profile.
 */
#include "game/hud/GameAvatarContainerView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "levels/FeatureUnlockManager.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/lookups/UISpriteLookup.h"

#include <utility>

namespace Vorsk::Game
{

namespace
{

constexpr AvatarOffsets usualOffsets{25, -25, -45};

} // namespace

void GameAvatarContainerView::SetupAvatarContainer(const Shared::Online::UserProfile* topAvatar,
                                                   bool saveLure, const Shared::Online::UserProfile* self,
                                                   AvatarOffsets defaultOffsets)
{
    // The figure of an earlier setup goes first, or two would stand in the window.
    if (_avatarView)
        _avatarView->Owner().Destroy();
    // Without a self, any profile counts as somebody else; if the ids are equal, it is the player.
    const bool isSomebodyElse = saveLure && topAvatar && (!self || topAvatar->id != self->id);
    // Somebody else's figure is shown whether or not the player has unlocked avatars; the player's
    // own needs the feature. The null test also guards the use of topAvatar further down.
    if (!topAvatar ||
        !(isSomebodyElse || _featureUnlockManager->HasUnlocked(Shared::FeatureId::Avatar, false)))
    {
        avatarIcon->Picture = _spriteLookup->noAvatarIcon;
        avatarIcon->Tint = Engine::White;
        return;
    }
    // Only offsets that are all 0 are replaced: {0, 0, 5} is used as it stands.
    const AvatarOffsets offsets = defaultOffsets == AvatarOffsets() ? usualOffsets : defaultOffsets;
    _avatarView = _avatarFactory->GetAvatarViewUI(topAvatar->avatar, *avatarIcon->Owner().Parent());
    auto& area = _avatarView->Owner().Get<Engine::Rect>();
    area.Stretch();
    // The usual offsets give 25 and -25 here, which makes the area 50 narrower than its parent,
    // and -45 as the height below.
    area.SetOffsetMin({static_cast<float>(offsets.Left), 0});
    area.SetOffsetMax({static_cast<float>(offsets.Right), 0});
    area.Owner().LocalPosition.y = static_cast<float>(offsets.Up);
}

void GameAvatarContainerView::SetAvatarAnimation(Shared::AvatarViewAnimation anim, bool loop,
                                                 bool returnToPrevious)
{
    // Started on the figure and not awaited, so the caller goes on at once.
    if (_avatarView)
        _avatarView->Start(_avatarView->PlayAnimationAsync(anim, loop, returnToPrevious));
}

void GameAvatarContainerView::SetAvatarAnimationWithChance(Shared::AvatarViewAnimation anim, bool loop,
                                                           bool returnToPrevious, float chance)
{
    if (_avatarView)
        _avatarView->Start(_avatarView->PlayAnimationWithChanceAsync(anim, loop, returnToPrevious, chance));
}

void GameAvatarContainerView::SetAvatarAnimationWithChance(std::vector<Shared::AvatarViewAnimation> anims,
                                                           bool loop, bool returnToPrevious,
                                                           std::vector<float> chances)
{
    if (_avatarView)
        _avatarView->Start(_avatarView->PlayAnimationWithChanceAsync(std::move(anims), loop, returnToPrevious,
                                                                     std::move(chances)));
}

} // namespace Vorsk::Game
