#include "game/hud/InGamePlayerAnimation.h"

#include <gmock/gmock.h>

namespace Vorsk::Game
{

namespace
{

using enum Shared::AvatarViewAnimation;
using testing::ElementsAre;

} // namespace

TEST(AvatarReactions, DependOnWhoWatches)
{
    constexpr LevelMode alone{.Save = true};
    constexpr LevelMode rescue{.HasTarget = true, .Save = true};
    constexpr LevelMode lure{.HasTarget = true, .Lure = true};
    constexpr LevelMode duel{.Duel = true, .Save = true};

    EXPECT_EQ(ReactionTo(GameAnimation::WonGame, alone).Loop, Idle0);
    EXPECT_THAT(ReactionTo(GameAnimation::WonGame, alone).Once, ElementsAre(Happy2));
    EXPECT_THAT(ReactionTo(GameAnimation::WonGame, rescue).Once, ElementsAre(Happy2, StarEyes));
    for (const LevelMode& mode : {lure, duel})
    {
        EXPECT_EQ(ReactionTo(GameAnimation::WonGame, mode).Loop, Angry2);
        EXPECT_EQ(ReactionTo(GameAnimation::LowMovesLeft, mode).Loop, Happy2);
        EXPECT_THAT(ReactionTo(GameAnimation::SpecialItemActived, mode).Once, ElementsAre(Angry2, Sad1));
    }
    EXPECT_EQ(ReactionTo(GameAnimation::WonGame, {.HasTarget = true}).Loop, None);
    EXPECT_EQ(ReactionTo(GameAnimation::LowMovesLeft, rescue).Loop, Nervous1);
}

} // namespace Vorsk::Game
