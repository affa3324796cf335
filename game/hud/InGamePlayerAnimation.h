#pragma once

namespace Vorsk::Game
{

enum class GameAnimation
{
    LowMovesLeft = 0,
    WonGame = 1,
    SpecialItemActived = 2
};

// How the avatar over the board takes what happens on it.
class InGamePlayerAnimation
{
public:
    void SetStartAvatarAnimation() {}
    void SetAvatarAnimation(GameAnimation) {}
};

} // namespace Vorsk::Game
