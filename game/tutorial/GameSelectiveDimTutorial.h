#pragma once

#include "economy/Consumables.h"
#include "engine/stage/Ref.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/PetItemType.h"
#include "switcher/board/TutorialConfig.h"

#include <vector>

namespace Vorsk::Shared
{
class AboveDimmer;
class ArrowPointerSystem;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class GameScreenView;
class GridItemView;
class PetBoardView;
class PetItemView;
class SwitcherGridView;

// Picks out what a tutorial step is about: an obstacle, all items of a kind, or a booster's button.
class GameSelectiveDimTutorial
{
public:
    GameSelectiveDimTutorial(SwitcherGridView& gridView, const PetBoardView& petBoard,
                             Shared::ArrowPointerSystem& arrowPointerSystem, GameScreenView& screen,
                             Shared::AboveDimmer& aboveDimmer)
        : _gridView(gridView)
        , _petBoard(petBoard)
        , _arrowPointerSystem(arrowPointerSystem)
        , _screen(screen)
        , _aboveDimmer(aboveDimmer)
    {
    }

    void SetupDim(const Switcher::TutorialStep& step);
    // A booster whose button was clicked goes on with the dimmer.
    void TeardownDim(bool inGameBooster);

private:
    void PointAtBooster(Shared::Consumable booster);
    // The first one that the pet comes to, on its own row before the others. None, with an error, when there
    // is none.
    PetItemView* FetchObstacleView(Switcher::PetItemType type, bool hasColor) const;
    void LightUp(Switcher::GridItemType type);

    SwitcherGridView& _gridView;
    const PetBoardView& _petBoard;
    Shared::ArrowPointerSystem& _arrowPointerSystem;
    GameScreenView& _screen;
    Shared::AboveDimmer& _aboveDimmer;
    bool _isIngameBoosterDimActive = false;
    std::vector<Engine::Ref<GridItemView>> _highlightedItems;
};

} // namespace Vorsk::Game
