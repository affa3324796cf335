#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Object.h"
#include "engine/stage/Particles.h"
#include "game/GameTest.h"
#include "game/views/VorskParticle.h"
#include "switcher/BoardPicture.h"
#include "switcher/items/PowerUpGridItem.h"

#include <filesystem>
#include <set>
#include <string>
#include <vector>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;

// The power-up of a case stands at (3, 4), and what it is swapped with right of it.
constexpr char board[] = R"(
    R G B Y R G B
    G B Y R G B Y
    R G B Y R G B
    G B Y R G B Y
    R G B 1 2 G B
    G B Y R G B Y
    R G B Y R G B
    G B Y R G B Y
    R G B Y R G B)";
constexpr GridCoordinate here{3, 4};
constexpr GridCoordinate there{4, 4};

struct Case
{
    const char* Name;
    char First;
    char Second;
    std::set<std::string> Effects; // all that play, but for ordinary ones
    int Moment = 0;                // whose picture stands in golden/
};

const Case cases[] = {
    {"bomb", 'O', 'R', {"BombEffect"}, 16},
    {"two-bombs", 'O', 'O', {"BombBombEffect"}},
    {"line-blast", '-', 'R', {"LineBlastEffect"}, 16},
    {"two-line-blasts", '-', '|', {"LineBlastLineBlastEffect", "LineBlastEffect"}},
    {"line-blast-and-bomb", '-', 'O', {"BombLineBlastTrigger", "BigLineBlast"}},
    {"missile", 'M', 'R', {"MissileTakeOffEffect", "MissileTargetHit"}, 30},
    {"missile-with-bomb", 'M', 'O', {"MissileTakeOffEffect", "BombEffect"}},
    {"missile-with-line-blast", 'M', '|', {"MissileTakeOffEffect", "LineBlastEffect"}},
    {"colour-bomb",
     'C',
     'R',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "LightningHitEffect"},
     70},
    {"colour-bomb-and-bomb",
     'C',
     'O',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "BombHighlight", "BombEffect"}},
    {"two-missiles", 'M', 'M', {"MissileTakeOffEffect", "MissileTargetHit"}},
    {"colour-bomb-and-missile",
     'C',
     'M',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "MissileHighlight",
      "MissileTakeOffEffect", "MissileTargetHit", "LightningHitEffect"}},
    {"colour-bomb-and-line-blast",
     'C',
     '|',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "LineBlastHorizonHighlight",
      "LineBlastVerticalHighlight", "LineBlastEffect"}},
    {"two-colour-bombs", 'C', 'C', {"ColorbombColorbombEffect", "LightningHitEffect"}, 130}};

Switcher::LevelData LevelWith(char first, char second)
{
    std::string picture = board;
    picture[picture.find('1')] = first;
    picture[picture.find('2')] = second;
    return Switcher::Testing::LevelFromPicture(picture);
}

// Matches that follow by chance have these as well.
bool IsOrdinary(const std::string& effect)
{
    return effect.find("Piece") != std::string::npos || effect.ends_with("Create") ||
           effect == "SingleTileHighlighter";
}

} // namespace

class PowerUps : public GameTest
{
protected:
    std::vector<VorskParticle*> PlayingEffects()
    {
        return Board().ItemsTransform->AllInTree<VorskParticle>(Engine::Inactive::Skip);
    }
};

class PowerUpPairs : public PowerUps, public testing::WithParamInterface<Case>
{
};
INSTANTIATE_TEST_SUITE_P(All, PowerUpPairs, testing::ValuesIn(cases));

TEST_P(PowerUpPairs, ShowTheirEffectsAndLeaveNothingBehind)
{
    const Case& pair = GetParam();
    SCOPED_TRACE(pair.Name);
    Open(LevelWith(pair.First, pair.Second));
    for (Engine::ParticleSystem* particles : flow.Stage.Root().AllInTree<Engine::ParticleSystem>())
        particles->SetSeed(1);

    Swipe(here, there);
    std::set<std::string> effects;
    for (int frame = 1; frame <= 600; ++frame)
    {
        Step();
        if (frame == pair.Moment)
            Engine::ExpectGolden(*Picture(), std::filesystem::path(__FILE__).parent_path() / "golden" /
                                                 (pair.Name + std::string(".png")));
        for (const VorskParticle* effect : PlayingEffects())
            if (std::string name(NameOf(effect->ViewType)); !IsOrdinary(name))
                effects.insert(std::move(name));
    }
    EXPECT_EQ(effects, pair.Effects);
    EXPECT_TRUE(PlayingEffects().empty());
    EXPECT_EQ(Board().ItemsTransform->AllInTree<GridItemView>().size(), Board().Views.GetAllItemsOf().size());
}

// The level waits for it.
TEST_F(PowerUps, ABoosterOfAWinningStreakFliesToItsCell)
{
    Open(LevelWith('O', 'R'));
    auto& bomb = dynamic_cast<Switcher::PowerUpGridItem&>(*Simulation().Grid().GetItem(here));
    const GridItemView& view = *Board().Views.GetGridItemView(bomb);
    const Engine::Vec3f place = view.Owner().LocalPosition;
    bool hasArrived = false;
    bomb.PreGameBoosterStreakSpawn.Raise(0, [&] { hasArrived = true; });
    Step(20);
    EXPECT_FALSE(hasArrived);
    EXPECT_GT((view.Owner().LocalPosition - place).Length(), 1);
    EXPECT_EQ(view.Foreground->SortingLayer, ParticlesLayer);
    Step(40);
    EXPECT_TRUE(hasArrived);
    EXPECT_LT((view.Owner().LocalPosition - place).Length(), 0.001f);
    EXPECT_EQ(view.Foreground->SortingLayer, ForegroundLayer);
}

struct BoosterCase
{
    const char* Name;
    Switcher::InGameBoosterTypes Booster;
    int Cleared; // cells
};

TEST_F(PowerUps, ThePlayerHelpsInTheMiddleOfALevel)
{
    using enum Switcher::InGameBoosterTypes;
    for (const BoosterCase& each : {BoosterCase{"hammer", Whack, 1}, BoosterCase{"row", Horizontal, 7},
                                    BoosterCase{"column", Vertical, 9}})
    {
        SCOPED_TRACE(each.Name);
        Open(LevelWith('Y', 'R'));
        const std::size_t before = Board().Views.GetAllItemsOf().size();

        Simulation().InGameBoosters().InGameBoosterActivated(each.Booster);
        Tap(here);
        Step(240);
        EXPECT_EQ(before - Board().Views.GetAllItemsOf().size(), each.Cleared);
        EXPECT_TRUE(PlayingEffects().empty());
    }
}

} // namespace Vorsk::Game::Testing
