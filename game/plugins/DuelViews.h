#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"
#include "game/hud/GameAvatarContainerView.h"
#include "game/hud/MovesContainerView.h"

#include <boost/describe/class.hpp>

// What a duel adds to the bar over the board.
namespace Vorsk::Game
{

// A second counter, which hangs from the first: how many moves are left to win the duel.
class DuelMovesContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> self;
    Engine::Ref<MovesContainerView> normalMovesContainer;
    Engine::Ref<MovesContainerView> duelMovesContainer;
    Engine::Ref<Engine::ClipPlayer> anim;

    void SetMovesNumber(int normalMoves, int movesDiff)
    {
        normalMovesContainer->SetMovesNumber(normalMoves);
        duelMovesContainer->SetMovesNumber(normalMoves - movesDiff);
    }
    void PlayBannerIn() { anim->Play("DuelMovesBanner_IN"); }
    void PlayBannerOut() { anim->Play("DuelMovesBanner_OUT"); }
};
BOOST_DESCRIBE_STRUCT(DuelMovesContainerView, (), (self, normalMovesContainer, duelMovesContainer, anim))

// The opponent, who takes the player's place in the window.
class DuelAvatarBgView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> self;
    Engine::Ref<GameAvatarContainerView> avatarContainerView;
    Engine::Ref<Engine::ClipPlayer> selfAnimation;
};
BOOST_DESCRIBE_STRUCT(DuelAvatarBgView, (), (self, avatarContainerView, selfAnimation))

} // namespace Vorsk::Game
