/*
 * Turns what happens in a level into what the watching avatar does. Mode gathers what the level is
 * about from its config, the world context and the duel; ReactionTo maps that and the event to
 * animations without touching any state; SetAvatarAnimation hands the result to the screen.
 */
#include "game/hud/InGamePlayerAnimation.h"

#include "economy/WorldToGameContext.h"
#include "events/DuelEventManager.h"
#include "game/hud/GameScreenView.h"
#include "game/views/LoadedLevelContainer.h"
#include "people/IUserProfileManager.h"

#include <utility>

namespace Vorsk::Game
{

using enum Shared::AvatarViewAnimation;

AvatarReaction ReactionTo(GameAnimation type, const LevelMode& mode)
{
    const bool isOpponent = mode.Lure || mode.Duel;
    switch (type)
    {
    case GameAnimation::SpecialItemActived:
        if (isOpponent)
            return {.Once = {Angry2, Sad1}, .Chances = {0.5f, 0.5f}};
        return {.Once = {Happy2, ThumbsUp, Smirk}, .Chances = {0.33f, 0.33f, 0.33f}};

    case GameAnimation::LowMovesLeft:
        if (isOpponent)
            return {Happy2, {Happy2, Taunt}, {0.8f, 0.2f}};
        return {.Loop = Nervous1};

    case GameAnimation::WonGame:
        // With a target the lure alone decides, and a duel counts only without one. So a save
        // level won while a duel runs passes this line and ends at StarEyes or Happy2.
        if (mode.HasTarget ? mode.Lure : mode.Duel)
            return {Angry2, {Cursing, CryRiver}, {0.8f, 0.2f}};
        if (!mode.HasTarget)
            return {Idle0, {Happy2}, {1}};
        if (mode.Save)
            return {Idle0, {Happy2, StarEyes}, {0.9f, 0.1f}};
        // A target with neither lure nor save gives the empty reaction: Loop is None and both
        // lists are empty.
        return {};
    }
    return {};
}

InGamePlayerAnimation::InGamePlayerAnimation(GameScreenView& gameScreenView,
                                             const LoadedLevelContainer& loadedLevelContainer,
                                             const Shared::WorldToGameContext& context,
                                             const Shared::IUserProfileManager& profileManager,
                                             const Shared::DuelEventManager& duels)
    : _gameScreenView(gameScreenView)
    , _loadedLevelContainer(loadedLevelContainer)
    , _context(context)
    , _profileManager(profileManager)
    , _duels(duels)
{
}

LevelMode InGamePlayerAnimation::Mode() const
{
    const Switcher::LevelConfigData& level = *_loadedLevelContainer.LevelData().Config;
    const auto& target = _context.SaveLureTarget;
    const auto duel = _duels.GetDuelData();
    LevelMode mode{.Duel = duel && duel->ContainsDuel,
                   .HasTarget = target.has_value(),
                   .Lure = level.PetModeType == Switcher::ZandorModeType::Lure,
                   .Save = level.PetModeType == Switcher::ZandorModeType::Save};
    // Here the pet mode of the config is overruled by whose pet it is. Another player's pet makes
    // it a lure, the player's own a save. Without a target it is a save too, but HasTarget stays
    // false, so a win doesn't look at Save.
    if (_context.EndOfContent && level.ZandorMode)
    {
        mode.Lure = target && target->id != _profileManager.PlayerUserProfile().id;
        mode.Save = !mode.Lure;
    }
    return mode;
}

void InGamePlayerAnimation::SetStartAvatarAnimation()
{
    const Switcher::LevelConfigData& level = *_loadedLevelContainer.LevelData().Config;
    const bool isLure = level.ZandorMode && level.PetModeType == Switcher::ZandorModeType::Lure;
    _gameScreenView.SetAvatarAnimation(isLure ? Annoyed : Idle2, true, false);
}

void InGamePlayerAnimation::SetAvatarAnimation(GameAnimation type)
{
    AvatarReaction reaction = ReactionTo(type, Mode());
    // The loop has to be set first: the animation that plays once is told to return to the
    // previous one, which is this.
    _gameScreenView.SetAvatarAnimation(reaction.Loop, true, false);
    _gameScreenView.SetAvatarAnimationWithChance(std::move(reaction.Once), false, true,
                                                 std::move(reaction.Chances));
}

} // namespace Vorsk::Game
