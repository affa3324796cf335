/*
 * Rearranges the board when no move is left or when a booster asks for it. PotentialMatchesFound
 * decides whether a shuffle is due and what to raise if it does not help; TriggerShuffle does the
 * work for both cases. It gets the removed and placed items, lets the old views glide, and after
 * the delay removes them and announces the new items. _isShuffling covers the whole process,
 * _isChangingViews only the part with the views.
 */
#include "switcher/simulation/ShuffleHandler.h"

#include "engine/base/FrameClock.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/simulation/ItemGenerator.h"
#include "switcher/simulation/ShufflePlacement.h"
#include "switcher/simulation/TutorialHandler.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr float untilNextFrame = 0.2f;

} // namespace

ShuffleHandler::ShuffleHandler(IInteractionContext& context, ItemGenerator& generator,
                               const TutorialHandler& tutorial)
    : _context(context)
    , _generator(generator)
    , _tutorial(tutorial)
{
}

Engine::Task<> ShuffleHandler::PotentialMatchesFound(bool hasMoves)
{
    if (_tutorial.IsTutorialActive() || !ShuffleEnabled || hasMoves || _isShuffling)
        co_return;
    const CellGrid& grid = _context.GetCellGrid();
    const bool hasPowerUps = !FindPossibleTaps(grid).empty();
    // Set before the first wait, so that a second call in the meantime returns at once.
    _isShuffling = true;
    if (CanBeShuffled(grid))
    {
        co_await TriggerShuffle(false);
        // Searched again, because a shuffle may find no arrangement or leave no move.
        hasMoves = !FindPossibleSwaps(grid).empty();
    }
    if (!hasMoves)
        (hasPowerUps ? ShouldHintPowerUps : NoMoreMoves).Raise();
    _isShuffling = false;
}

Engine::Task<> ShuffleHandler::TriggerShuffle(bool fromBooster)
{
    CellGrid& grid = _context.GetCellGrid();
    Core::RandomSource& random = _context.GetRandom();
    std::optional<ShuffledItems> shuffled;
    if (fromBooster)
    {
        while (_isChangingViews || !IsAtRest(grid))
        {
            // Set anew each frame, because an automatic shuffle that ends during this wait clears
            // the flag.
            _isShuffling = true;
            _context.PreventIdleState(untilNextFrame);
            co_await _context.GetFrameClock().NextFrame();
        }
        _isShuffling = true;
        shuffled = ShuffleWithReadyLines(grid, _generator, random, _context.GetGoalsHandler());
    }
    else
        shuffled = ShuffleForAMove(grid, _generator, random);
    if (!shuffled)
        co_return;

    _isChangingViews = true;
    CommittedShuffle.Raise();
    // Paired colour by colour, so that a red view glides to a cell that holds a red piece.
    for (int color = 0; color < ShuffledItems::ColorCount; ++color)
        Glide(shuffled->RemovedPieces[color], shuffled->PlacedPieces[color]);
    Glide(shuffled->RemovedPowerUps, shuffled->PlacedPowerUps);
    // With a ShuffleSpeed of 400 the wait is 450 ms, and a booster's shuffle keeps the board from
    // going idle for 0.65 s.
    const std::chrono::milliseconds duration(_context.GetSettings().ShuffleSpeed + 50);
    if (fromBooster)
        _context.PreventIdleState(std::chrono::duration<float>(duration).count() + untilNextFrame);
    co_await _context.GetFrameClock().DelayAsync(duration);

    const auto remove = [this](const std::vector<GridItem*>& items)
    {
        for (GridItem* item : items)
            ItemRemoveInstant.Raise(*item);
    };
    const auto announce = [&](const std::vector<GridItem*>& items)
    {
        for (GridItem* item : items)
            // A missile may have struck it, or the pet board thrown something in its place.
            if (grid.FindItemCell(item).Cell)
                _generator.ItemGenerated.Raise(ToGridCoord(item->Position), *item);
    };
    remove(shuffled->RemovedPowerUps);
    std::ranges::for_each(shuffled->RemovedPieces, remove);
    std::ranges::for_each(shuffled->PlacedPieces, announce);
    announce(shuffled->PlacedPowerUps);
    _isChangingViews = false;
    // Without a booster, PotentialMatchesFound clears the flag itself after its second search.
    if (fromBooster)
        _isShuffling = false;
    _context.PreventIdleState(0);
}

// Each old view to a cell where something like it lies now.
void ShuffleHandler::Glide(const std::vector<GridItem*>& removed, const std::vector<GridItem*>& placed)
{
    // The counts may differ: with 5 removed and 4 placed, the fifth view stays where it is until
    // it is removed.
    const std::size_t count = std::min(removed.size(), placed.size());
    for (std::size_t i = 0; i < count; ++i)
        ItemMoveTo.Raise(*removed[i], ToGridCoord(placed[i]->Position), _context.GetSettings().ShuffleSpeed);
}

} // namespace Vorsk::Switcher
