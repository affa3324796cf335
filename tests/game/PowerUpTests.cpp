#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/views/VorskParticle.h"
#include "switcher/BoardPicture.h"

#include <algorithm>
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
    std::vector<int> Moments{};    // frames to look at
};

const Case cases[] = {
    {"bomb", 'O', 'R', {"BombEffect"}, {10, 16, 24, 34}},
    {"two-bombs", 'O', 'O', {"BombBombEffect"}, {50, 100, 118, 126}},
    {"line-blast", '-', 'R', {"LineBlastEffect"}, {10, 16, 22}},
    {"two-line-blasts", '-', '|', {"LineBlastLineBlastEffect", "LineBlastEffect"}, {12, 20}},
    {"line-blast-and-bomb", '-', 'O', {"BombLineBlastTrigger", "BigLineBlast"}, {30, 44, 52, 60}},
    {"missile", 'M', 'R', {"MissileTakeOffEffect", "MissileTargetHit"}, {14, 30, 50}},
    {"missile-with-bomb", 'M', 'O', {"MissileTakeOffEffect", "BombEffect"}, {40}},
    {"missile-with-line-blast", 'M', '|', {"MissileTakeOffEffect", "LineBlastEffect"}, {40}},
    {"colour-bomb",
     'C',
     'R',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "LightningHitEffect"},
     {20, 40, 70, 100}},
    {"colour-bomb-and-bomb",
     'C',
     'O',
     {"ColorbombSpinning", "ColorBombShootEffect", "ColorBombDestroyEffect", "BombHighlight", "BombEffect"},
     {90}},
    {"two-colour-bombs",
     'C',
     'C',
     {"ColorbombColorbombEffect", "LightningHitEffect"},
     {40, 90, 124, 130, 140, 160}}};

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

TEST_F(PowerUps, ShowTheirEffectsAndLeaveNothingBehind)
{
    for (const Case& each : cases)
    {
        SCOPED_TRACE(each.Name);
        std::string picture = board;
        picture[picture.find('1')] = each.First;
        picture[picture.find('2')] = each.Second;
        Open(Switcher::Testing::LevelFromPicture(picture));

        Swipe(here, there);
        std::set<std::string> effects;
        for (int frame = 0; frame < 360; ++frame)
        {
            Step();
            if (std::ranges::find(each.Moments, frame) != each.Moments.end())
                Show(each.Name + ("-" + std::to_string(frame)));
            for (const VorskParticle* effect : PlayingEffects())
                if (std::string name(NameOf(effect->ViewType)); !IsOrdinary(name))
                    effects.insert(std::move(name));
        }
        EXPECT_EQ(effects, each.Effects);
        EXPECT_TRUE(PlayingEffects().empty());
        EXPECT_EQ(Board().ItemsTransform->AllInTree<GridItemView>().size(),
                  Board().Views.GetAllItemsOf().size());
    }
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
        std::string picture = board;
        picture[picture.find('1')] = 'Y';
        picture[picture.find('2')] = 'R';
        Open(Switcher::Testing::LevelFromPicture(picture));
        const std::size_t before = Board().Views.GetAllItemsOf().size();

        Simulation().InGameBoosters().InGameBoosterActivated(each.Booster);
        Tap(here);
        for (int frame = 0; frame < 240; ++frame)
        {
            Step();
            if (frame == 24 || frame == 32 || frame == 50)
                Show(each.Name + ("-" + std::to_string(frame)));
        }
        EXPECT_EQ(before - Board().Views.GetAllItemsOf().size(), each.Cleared);
        EXPECT_TRUE(PlayingEffects().empty());
    }
}

} // namespace Vorsk::Game::Testing
