#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/TestZandorLevel.h"

#include <string>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;
using Switcher::GridItem;
using Switcher::GridItemSpawnFromPetData;
using Switcher::GridItemType;
using Switcher::PetItemType;

constexpr char board[] = R"(
    R B G Y R B G Y R
    G Y R B G Y R B G
    R B G Y R B G Y R
    G Y R B G Y R B G
    R B G Y R B G Y R
    G Y R B G Y R B G)";

constexpr char petBoard[] = R"(
    . . . . . . . . .
    . . . . . . . . .
    @ . . . . . . . .)";

} // namespace

// What the pet board throws onto the match-3 board.
class Arrivals : public GameTest
{
protected:
    void Open(std::string_view board, std::string_view petBoard = Testing::petBoard)
    {
        GameTest::Open(Switcher::Testing::ZandorLevelFromPictures(board, petBoard));
    }
    void Throw(GridItemType type, GridCoordinate from, Switcher::OperationData data)
    {
        Simulation().PetBoard()->SpawnSwitcherItem.Raise(type, from, 0, std::move(data));
    }

    GridItemView* FindView(GridItemType type)
    {
        for (GridItemView* view : Board().Owner().AllInTree<GridItemView>())
            if (view->Item().Type == type)
                return view;
        return nullptr;
    }
    float Distance(const GridItemView& view, Engine::Vec3f place)
    {
        return (view.Owner().WorldPosition() - place).Length();
    }
    // Those that play until they are returned.
    int CountFlyingEffects()
    {
        int count = 0;
        for (const VorskParticle* effect : flow.Stage.Root().AllInTree<VorskParticle>())
            count += effect->Seconds == 0 && effect->Owner().IsActive();
        return count;
    }
};

TEST_F(Arrivals, FlyFromThePetBoardToTheirCell)
{
    struct Arrival
    {
        const char* Name;
        GridItemType Type;
        Switcher::OperationData Data;
    };
    const auto thrown = [](PetItemType thrower, int ticks) {
        return GridItemSpawnFromPetData{nullptr, thrower, ticks, {3, 1}};
    };
    for (const Arrival& arrival : {Arrival{"moles-stone", GridItemType::Stone, thrown(PetItemType::Mole, 17)},
                                   {"totems-stone", GridItemType::Stone, thrown(PetItemType::Totem, 45)},
                                   {"butterfly", GridItemType::Butterfly, thrown(PetItemType::Larva, 15)},
                                   {"ladybug", GridItemType::LadyBug, 15},
                                   {"walnut", GridItemType::Walnut, thrown(PetItemType::ParkActor, 20)}})
    {
        SCOPED_TRACE(arrival.Name);
        Open(board);
        Throw(arrival.Type, {3, 1}, arrival.Data);
        const GridItemView* view = FindView(arrival.Type);
        ASSERT_TRUE(view);
        EXPECT_LT(Distance(*view, Board().TransformPetCoordToWorld({3, 1})), 0.01f);
        Step(15);
        Show(std::string("arrival-") + arrival.Name);
        Step(100);
        ASSERT_TRUE(FindView(arrival.Type));
        const GridCoordinate cell = Switcher::ToGridCoord(view->Item().Position);
        const Switcher::GridCell& landing = *Simulation().Grid().Get(cell);
        EXPECT_TRUE(landing.Item == &view->Item() || landing.Overlay == &view->Item());
        EXPECT_LT(Distance(*view, Board().Layout().GetWorldPosition(cell)), 0.01f);
        EXPECT_TRUE(view->ViewTransform->IsActive());
        EXPECT_EQ(CountFlyingEffects(), 0);
    }
}

} // namespace Vorsk::Game::Testing
