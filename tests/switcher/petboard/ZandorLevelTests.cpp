/*
 * Plays short levels in which a match-3 board sends its pieces to a second board that a pet walks
 * across. Both boards are drawn as text, turned into level data, changed where a case needs it and
 * moved into the test level. Ticks, swipes or scripted moves then drive it, and the tests read the
 * collected notes, the redrawn boards and the pet's coordinate.
 */
#include "switcher/board/PossibleMoves.h"
#include "switcher/items/LevelBoard.h"
#include "switcher/petboard/LevelWriting.h"
#include "switcher/petboard/TestZandorLevel.h"

#include <gtest/gtest.h>

#include <optional>
#include <string>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::TestZandorLevel;
using Vorsk::Switcher::Testing::ZandorLevelFromPictures;

namespace
{

// Three red pieces can be brought together in column 3, which faces column 5 of the pet board.
constexpr std::string_view oneMatch = R"(
    G B G Y G Y G B G
    B G B R B G B Y B
    G B G R G B G B G
    B G B Y R G B G B)";

} // namespace

TEST(ZandorLevel, IsWonWhenTheMatchClearsThePetsWay)
{
    TestZandorLevel level(oneMatch, ". . . . . x=5 . . .\n. . . . . . . . .");
    // Sixty ticks let the pet walk until the obstacle in column 5 stops it at x = 4.
    level.Tick(60);
    EXPECT_EQ(level.Level.PetBoard.GetPlayerPetManager().PlayerPet().GetCoordinate(), GridCoordinate(4, 1));
    // The red piece slides under the two at (3, 1) and (3, 2). An obstacle written x=5 has
    // strength 3, drawn as x3 in the mirrored test, so three pieces just clear it.
    level.Swipe({4, 0}, {3, 0}, 100);
    EXPECT_TRUE(level.Level.Goals.IsLevelCompleted()) << level.PetPicture() << level.Picture();
    level.Tick(1000);
    EXPECT_EQ(level.Notes, "won ");
}

TEST(ZandorLevel, IsLostWhenTheMovesAreSpentAndThePetIsHeldUp)
{
    LevelData data = ZandorLevelFromPictures(oneMatch, ". . . . . x . . .\n. . . . . . . . .");
    data.Config->Moves = 1;
    TestZandorLevel level(std::move(data));
    level.Tick(60);
    EXPECT_EQ(level.Notes, "");
    level.Swipe({4, 0}, {3, 0});
    EXPECT_EQ(level.Notes, "lost ");
    // The obstacle starts at 20 when no number is given, and the three red pieces leave 17, so the
    // pet still waits in column 4.
    EXPECT_EQ(level.PetPicture(), "  .  .  .  .  @  x17  .  .  .\n  .  .  .  .  .  .    .  .  .\n");

    // The player buys a move, and loses again.
    level.Level.Goals.ToggleGameLost();
    level.Level.Moves.SetAmount(1);
    level.Level.Moves.MakeMove();
    // No swipe stirs the board this time, so the idle state is marked as changed by hand before
    // the second loss can be noted.
    level.Level.Simulation.IdleState().SetStateChanged();
    level.Tick(60);
    EXPECT_EQ(level.Notes, "lost lost ");
}

TEST(ZandorLevel, IsLostAfterALastMoveThatSentThePetBoardNothing)
{
    // The bomb has no piece to remove, and the actor waits for its turn.
    LevelData data = ZandorLevelFromPictures(". . . . O . . . .", "@ x . p^ . . . . .\n. . . . . . . . .");
    data.Config->Moves = 1;
    TestZandorLevel level(std::move(data));
    level.Tick(60);
    level.Tap({4, 0});
    EXPECT_EQ(level.Notes, "lost ");
}

TEST(ZandorLevel, ShowsATutorialStepWhenThePetHasStopped)
{
    // As the level file holds them: the board is turned for play, and the steps with it.
    TutorialStep step;
    // On a board nine wide and four high, turning sends (4, 3) to (4, 0) and (5, 3) to (3, 0),
    // which is the swipe made below.
    step.MatchingTiles = {{4, 3}, {5, 3}};
    LevelData data = ZandorLevelFromPictures(oneMatch, ". . . . . x=5 . x .\n. . . . . . . . .");
    TutorialStep words;
    words.HideType = TutorialHideType::OnDiscard;
    words.OnMove = 1;
    data.TutorialConfig = TutorialConfig{true, {step, words}};
    TestZandorLevel level(std::move(data));
    // A reference, so that the handler reads where the pet stands at the moment a step is shown.
    const PlayerPetItem& pet = level.Level.PetBoard.GetPlayerPetManager().PlayerPet();
    std::string shownAt;
    const auto shown = level.Level.Simulation.TutorialSetupStep.Connect(
        [&] { shownAt += std::to_string(pet.GetCoordinate().X) + ' '; });
    level.Tick(60);
    EXPECT_EQ(shownAt, "4 ");
    level.Swipe({3, 1}, {2, 1});
    EXPECT_EQ(level.Level.Moves.Amount(), 20) << "not the move that is shown";
    level.Swipe({4, 0}, {3, 0});
    // Once column 5 is clear the pet walks on to 6, where the obstacle in column 7 holds it. The
    // second step waits for that stop.
    EXPECT_EQ(shownAt, "4 6 ");
}

TEST(ZandorLevel, IsPlayedMirroredInTheEndOfContentShow)
{
    MetaSettings settings;
    settings.Set(ShieldSettings{{{2, 7}}});
    LevelData data = ZandorLevelFromPictures(oneMatch, ". . sR^x=5 . XX XX . . .\n. . . . . . . . .");
    data.Config->MetaSettings = settings;
    TestZandorLevel level(std::move(data), {{}, true});
    // Column c has become 8 - c: the shield went from 2 to 6, the XX cells from 4 and 5 to 4 and
    // 3, and the pet starts at the right end. The shield's 7 comes from the settings above.
    EXPECT_EQ(level.PetPicture(), "  .  .  .  X70X70  X70X70  .  sR7^x3  .  @\n"
                                  "  .  .  .  .       .       .  .       .  .\n");
    EXPECT_EQ(level.Picture(), Testing::Picture(R"(
        G B G Y G Y G B G
        B Y B G B R B G B
        G B G B G R G B G
        B G B G R Y B G B)"));
}

// Two levels from the same file and seed take the same course, tick by tick.
TEST(ZandorLevel, ReplaysTheSame)
{
    const auto play = []
    {
        LevelData data = ZandorLevelFromPictures(oneMatch, ". . x . xB . x xx .\n. . . . . . . . .");
        data.SpawnerGrid.emplace(data.Grid->Width, data.Grid->Height);
        TestZandorLevel level(std::move(data));
        std::string course;
        for (int move = 0; move < 12; ++move)
        {
            // Taking the first swap found keeps the choice of moves free of chance. A board
            // without swaps ends the course early.
            const auto swaps = FindPossibleSwaps(level.Level.Grid);
            if (swaps.empty())
                break;
            level.Swipe(swaps.front().first, swaps.front().second, 120);
            course += level.Picture() + level.PetPicture();
        }
        return course;
    };
    const std::string course = play();
    // Two empty courses would also be equal, so the length proves that something was played.
    EXPECT_GT(course.size(), 1000u);
    EXPECT_EQ(play(), course);
}

TEST(ZandorLevel, GivesThePetBoardItsTurnAfterAScriptedMove)
{
    TestZandorLevel level("B R B R B R B R B", ". . . T . . . . .\n. . . . . . . . .");
    // The cast to a reference throws if another item stands there, which fails the test at once.
    const auto& totem = dynamic_cast<TotemPetItem&>(*level.Level.PetGrid.Get(3, 1)->PathItems[0]);
    std::string faces;
    for (int move = 0; move < 4; ++move)
    {
        level.Level.TestMakeMove();
        level.Level.TickUntilZandorIdle();
        faces += totem.IsDownState ? '-' : 'T';
    }
    // The totem is up after moves 1 and 4 and down after 2 and 3.
    EXPECT_EQ(faces, "T--T");

    level.Level.TestMakeMove();
    level.Level.TestMakeMove();
    level.Level.TickUntilZandorIdle();
    EXPECT_TRUE(level.Level.PetBoard.IsIdle()) << "two moves at once";
}

TEST(ZandorLevel, IsWrittenAsItStands)
{
    const TestZandorLevel level(oneMatch, ". . . xR . . . . .\n. . . . . . . . .");
    LevelConfigData config{.ColorCount = 4, .ZandorMode = true};
    // No barrel stands on the board. The settings must still travel from the config into the pet
    // grid that is read back.
    config.MetaSettings.Set(BarrelSettings{});
    const LevelData written = ReadLevel(
        WriteLevel(FromCellGridAndConfig(level.Level.Grid, config, SpawnerGrid(9, 4), &level.Level.PetGrid)));
    ItemStore store;
    GridItemFactory items(store);
    PetItemFactory petItems;
    EXPECT_EQ(Testing::Draw(BuildBoard(*written.Grid, items)), level.Picture());
    // Drawn from the grid alone, the picture has no @ for the pet, so it is compared with a
    // literal.
    EXPECT_EQ(Testing::Draw(BuildPetGrid(*written.PetGrid, petItems)),
              "  .  .  .  xR20  .  .  .  .  .\n  .  .  .  .     .  .  .  .  .\n");
    EXPECT_TRUE(written.PetGrid->MetaSettings.contains(MetaDataSettings::Barrels));
}

// After the last move the pet board has its turn, and may still set the pet free.
struct LastMove : testing::Test
{
    void Start(const char* petBoard, int moves)
    {
        LevelData data = ZandorLevelFromPictures("B R B R B R B R B", petBoard);
        data.Config->Moves = moves;
        Level.emplace(std::move(data));
        Level->Tick(60);
    }
    // The match-3 board stays busy for two seconds. Its last pieces leave late.
    void Move(bool givesTurn, int column = 0, int latePieces = 0)
    {
        Level->Level.Simulation.PreventIdleState(2);
        // TestMakeMove also gives the pet board its turn, while MakeMove only spends the move.
        if (givesTurn)
            Level->Level.TestMakeMove();
        else
            Level->Level.Moves.MakeMove();
        // At twenty ticks a second the two busy seconds are over after forty ticks, so the pieces
        // below arrive when the last move seems finished.
        Level->Tick(50);
        // The column is meant as one of the pet board: 5 becomes 3 on the match-3 board.
        for (int piece = 0; piece < latePieces; ++piece)
            Level->Level.PetBoard.PieceRemoved({8 - column, 0}, GridColor::Red, false);
        Level->Tick(200);
    }

    // Empty until Start, because the level can't be built before its pictures are known.
    std::optional<TestZandorLevel> Level;
};

TEST_F(LastMove, LightsALamp)
{
    Start(". . . . . l=5^ . . .\n. . . . . . . . .", 1);
    Move(true, 5, 3);
    EXPECT_EQ(Level->Notes, "won ");
}

TEST_F(LastMove, KnocksDownTheMushroomThatHoldsThePet)
{
    Start(". . . . . M=1M=1 M=1M=1 x .\n. . . . . . . . .", 4);
    for (int move = 0; move < 3; ++move)
        Move(true);
    // Three of the four moves are spent, and the pet now stands in column 6 with a mushroom of
    // strength 80.
    ASSERT_EQ(Level->PetPicture(), "  .  .  .  .  .  M80M80  @M80M80  x20  .\n"
                                   "  .  .  .  .  .  .       .        .    .\n");
    // With the obstacle ahead gone, the mushroom is all that holds the pet, and the 80 late pieces
    // match its strength.
    Level->Level.PetBoard.RemoveItemFromGrid(*Level->Level.PetGrid.Get(7, 1)->PathItems[0]);
    Move(true, 6, 80);
    EXPECT_EQ(Level->Notes, "won ");
}

TEST_F(LastMove, LetsABarrelRollAway)
{
    Start(". . . . . _h b . .\n. . . . . . . . .", 1);
    // The pet board gets no turn here, so the fifteen late pieces alone must open the way.
    Move(false, 5, 15);
    EXPECT_EQ(Level->Notes, "won ");
}
