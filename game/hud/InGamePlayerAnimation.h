#pragma once

#include "people/avatars/AvatarViewAnimation.h"

#include <vector>

namespace Vorsk::Shared
{
class DuelEventManager;
class IUserProfileManager;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class GameScreenView;
class LoadedLevelContainer;

enum class GameAnimation
{
    LowMovesLeft = 0,
    WonGame = 1,
    SpecialItemActived = 2
};

// What a level is about, for the avatar that watches it.
struct LevelMode
{
    bool Duel = false;
    bool HasTarget = false; // somebody else's pet, or the own one at somebody else's
    bool Lure = false;
    bool Save = false;
};

// What goes on from now on, and what comes once before it: the first that its chance lets play.
struct AvatarReaction
{
    Shared::AvatarViewAnimation Loop = Shared::AvatarViewAnimation::None;
    std::vector<Shared::AvatarViewAnimation> Once;
    std::vector<float> Chances;
};

AvatarReaction ReactionTo(GameAnimation type, const LevelMode& mode);

// How the avatar over the board takes what happens on it. An opponent is glad of what goes wrong.
class InGamePlayerAnimation
{
public:
    InGamePlayerAnimation(GameScreenView& gameScreenView, const LoadedLevelContainer& loadedLevelContainer,
                          const Shared::WorldToGameContext& context,
                          const Shared::IUserProfileManager& profileManager,
                          const Shared::DuelEventManager& duels);

    void SetStartAvatarAnimation();
    void SetAvatarAnimation(GameAnimation type);

private:
    LevelMode Mode() const;

    GameScreenView& _gameScreenView;
    const LoadedLevelContainer& _loadedLevelContainer;
    const Shared::WorldToGameContext& _context;
    const Shared::IUserProfileManager& _profileManager;
    const Shared::DuelEventManager& _duels;
};

} // namespace Vorsk::Game
