/*
 * Picks out on the screen what a tutorial step is about. SetupDim looks up the step's highlight
 * type in three tables, and a hit starts that table's effect: hand, arrow and dimmer for a
 * booster's button, a highlight on the items of one type, or an arrow at an obstacle. What has to
 * be taken back later is kept in _highlightedItems and _isIngameBoosterDimActive. TeardownDim
 * reads and clears both, so it belongs between one step's SetupDim and the next.
 */
#include "game/tutorial/GameSelectiveDimTutorial.h"

#include "core/Debug.h"
#include "engine/stage/Camera.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "game/views/GridItemView.h"
#include "game/views/PetSimulation.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/GridItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/ArrowPointerSystem.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

namespace Vorsk::Game
{

using Shared::Consumable;
using Switcher::GridItemType;
using Switcher::PetItemType;
using Switcher::TutorialHighlightType;
using Switcher::TutorialTextKey;

namespace
{

constexpr std::pair<TutorialHighlightType, Consumable> boosterSteps[] = {
    {TutorialHighlightType::UIInGameBooster1Unlock, Consumable::InGameBooster1},
    {TutorialHighlightType::UIInGameBooster2Unlock, Consumable::InGameBooster2},
    {TutorialHighlightType::UIInGameBooster3Unlock, Consumable::InGameBooster3},
    {TutorialHighlightType::UIInGameBooster4Unlock, Consumable::InGameBooster4}};

// The two names in a row don't always match: BottleOnly lights up Apple, and BearOnly lights up
// Cuckoo. LockBoxOnly also has a row in obstacleSteps, so that step gets both the highlight and an
// arrow.
constexpr std::pair<TutorialHighlightType, GridItemType> itemSteps[] = {
    {TutorialHighlightType::BoxOnly, GridItemType::Box},
    {TutorialHighlightType::BottleOnly, GridItemType::Apple},
    {TutorialHighlightType::CoconutOnly, GridItemType::Walnut},
    {TutorialHighlightType::StoneOnly, GridItemType::Stone},
    {TutorialHighlightType::SodaBoxOnly, GridItemType::Soda},
    {TutorialHighlightType::BearOnly, GridItemType::Cuckoo},
    {TutorialHighlightType::ButterflyOnly, GridItemType::Butterfly},
    {TutorialHighlightType::CloudOnly, GridItemType::Cloud},
    {TutorialHighlightType::MusicBoxOnly, GridItemType::MusicBox},
    {TutorialHighlightType::IceOnly, GridItemType::Ice},
    {TutorialHighlightType::PetBoxOnly, GridItemType::PetBox},
    {TutorialHighlightType::FireworkOnly, GridItemType::Firework},
    {TutorialHighlightType::BottleSpawnerOnly, GridItemType::BottleSpawner},
    {TutorialHighlightType::LockBoxOnly, GridItemType::LockObstacleKey}};

// What the arrow points at on the pet board, and from where.
struct ObstacleArrow
{
    PetItemType Type;
    // Handed on unchanged to the arrow system, as is the angle.
    Engine::Vec2f Offset;
    float Angle;
    // When set, only an item with a color other than None will do. This tells UIColourCrateOnly
    // from UIPetBoxOnly, as both look for a WoodenBox; without it, a box of either sort matches.
    bool HasColor = false;
};
constexpr Engine::Vec2f beside{-100, -10}; // near enough that it can't mean the next cell
constexpr std::pair<TutorialHighlightType, ObstacleArrow> obstacleSteps[] = {
    {TutorialHighlightType::UIPetBoxOnly, {PetItemType::WoodenBox, beside, 275}},
    {TutorialHighlightType::UILastPetBoxOnly, {PetItemType::WoodenBox, beside, 275}},
    {TutorialHighlightType::UIColourCrateOnly, {PetItemType::WoodenBox, beside, 275, true}},
    {TutorialHighlightType::UIMushroomOnly, {PetItemType::Mushroom, {0, -110}, 180}},
    {TutorialHighlightType::UILarvaUnlockOnly, {PetItemType::Larva, beside, 275}},
    {TutorialHighlightType::UISnakeBasketOnly, {PetItemType::SnakeBasket, beside, 275}},
    {TutorialHighlightType::UISmokeBarrelOnly, {PetItemType::SmokeBarrel, beside, 275}},
    {TutorialHighlightType::UIMoleOnly, {PetItemType::Mole, beside, 275}},
    {TutorialHighlightType::UIShieldOnly, {PetItemType::BasicShield, {155, -10}, 100}},
    {TutorialHighlightType::StoneFaceBasicOnly, {PetItemType::Totem, beside, 275}},
    {TutorialHighlightType::SnowballOnly, {PetItemType::Snowball, beside, 275}},
    {TutorialHighlightType::RetractableWallOnly, {PetItemType::RetractableObstacle, beside, 275}},
    {TutorialHighlightType::ObstacleClawOnly, {PetItemType::ClawObstacle, {-10, -305}, 0}},
    {TutorialHighlightType::MovingClawOnly, {PetItemType::ClawPet, {-10, -305}, 0}},
    {TutorialHighlightType::MonkeyOnly, {PetItemType::ParkActor, {-10, -405}, 180}},
    {TutorialHighlightType::LockBoxOnly, {PetItemType::LockObstacle, {-11, 110}, 0}}};

// Gives a pointer into the table itself, or null when the highlight has no row. The tables live as
// long as the program, so the pointer stays good. If a highlight stood in two rows, the first
// would win.
template <class Table>
const auto* Find(const Table& table, TutorialHighlightType highlight)
{
    const auto found = std::ranges::find(table, highlight, [](const auto& row) { return row.first; });
    return found == std::end(table) ? nullptr : &found->second;
}

bool IsAboutUse(TutorialTextKey key)
{
    return key == TutorialTextKey::FirstInBoosterUse || key == TutorialTextKey::SecondInBoosterUse ||
           key == TutorialTextKey::ThirdInBoosterUse || key == TutorialTextKey::FourthInBoosterUse;
}

} // namespace

// The checks don't exclude each other, and a step that matches none of them changes nothing.
void GameSelectiveDimTutorial::SetupDim(const Switcher::TutorialStep& step)
{
    if (step.HighlightType == TutorialHighlightType::UIGoalTarget)
        _aboveDimmer.AttachAsChild(_screen.targetContainerView->Owner());
    if (const Consumable* booster = Find(boosterSteps, step.HighlightType))
        PointAtBooster(*booster);
    if (const GridItemType* item = Find(itemSteps, step.HighlightType))
        LightUp(*item);
    if (const ObstacleArrow* arrow = Find(obstacleSteps, step.HighlightType))
    {
        // Without a matching obstacle the step goes on without an arrow; FetchObstacleView has
        // logged the error by then.
        if (const PetItemView* obstacle = FetchObstacleView(arrow->Type, arrow->HasColor))
            _arrowPointerSystem.ShowArrowPointerWorldToScreen(obstacle->Owner(), *_gridView.Camera,
                                                              arrow->Offset, arrow->Angle);
    }
    // Goes by the step's text, not by its highlight, so it can come on top of any effect above.
    if (IsAboutUse(step.TextKey))
        _aboveDimmer.AttachAsChild(_screen.boosterActiveView->Owner());
}

void GameSelectiveDimTutorial::PointAtBooster(Consumable booster)
{
    BoosterInGameItemView& button = _screen.bottomBarView->FetchBooster(booster);
    button.EnableTutorialHand();
    _arrowPointerSystem.ShowArrowPointerOnScreen(button.Owner(), *_gridView.Camera, {75, -300},
                                                 booster == Consumable::InGameBooster4 ? 180 : 200);
    _gridView.Start(_aboveDimmer.EnableDimmer(false));
    _aboveDimmer.AttachAsChild(button.Owner());
    // TeardownDim takes back the hand and the dimmer only when this is set.
    _isIngameBoosterDimActive = true;
}

// Answers null when the simulation has no pet board or when no item fits, and logs an error in
// both cases. Callers have to check.
PetItemView* GameSelectiveDimTutorial::FetchObstacleView(PetItemType type, bool hasColor) const
{
    auto* petBoard = FindPetSimulation(_gridView.Simulation());
    if (!petBoard)
    {
        Debug::LogError("Zandor Simulation is null");
        return nullptr;
    }
    const Switcher::PetGrid& grid = petBoard->GetPetGrid();
    const bool isLure = petBoard->PetModeType() == Switcher::ZandorModeType::Lure;
    // Row 1 is searched to its end before row 0, then rows 2 and 3. Within a row the columns go
    // upwards, but in Lure mode downwards: with a width of 9, the first i looks at column 8
    // instead of 0. In one cell the path item comes before the one above it. Changing this order
    // changes which of several obstacles the arrow points at.
    for (const int y : {1, 0, 2, 3})
        for (int i = 0; i < grid.Width(); ++i)
            if (const Switcher::PetCell* cell = grid.Get(isLure ? grid.Width() - 1 - i : i, y))
                for (const Switcher::ZandorItem* item : {cell->PathItems[0], cell->Above})
                    if (item && item->HasItemAttribute(type) &&
                        (!hasColor || item->Color != Switcher::GridColor::None))
                        return _petBoard.GetPetItemView(*item);
    Debug::LogError("Tutorial without item??????");
    return nullptr;
}

void GameSelectiveDimTutorial::LightUp(GridItemType type)
{
    for (GridItemView* view : _gridView.Views.GetAllItemsOf())
        if (view->Item().Type == type)
        {
            view->OnTutorialHighlight();
            // Kept as a Ref, because the item may leave the board before the step ends;
            // TeardownDim skips those that are gone.
            _highlightedItems.emplace_back(view);
        }
}

// Does no harm when nothing was set up: the list is then empty and the flag false, so only the
// arrow is hidden.
void GameSelectiveDimTutorial::TeardownDim(bool inGameBooster)
{
    _arrowPointerSystem.HideArrowPointer();
    for (const Engine::Ref<GridItemView>& view : std::exchange(_highlightedItems, {}))
        if (view)
            view->OnDisableTutorialHighlight();
    // Reads and clears the flag in one go. Steps without a booster end here, so they leave the
    // dimmer alone, and a second teardown doesn't disable it twice.
    if (!std::exchange(_isIngameBoosterDimActive, false))
        return;
    // Which button was pointed at isn't remembered, so the hand is taken from all of them.
    for (const auto& button : _screen.bottomBarView->boosters)
        button->DisableTutorialHand();
    if (!inGameBooster)
        _gridView.Start(_aboveDimmer.DisableDimmer(true));
}

} // namespace Vorsk::Game
