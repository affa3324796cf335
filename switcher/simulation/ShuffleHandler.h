#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Switcher
{

class GridItem;
class IInteractionContext;
class ItemGenerator;
class TutorialHandler;
struct MatchFound;

// Keeps a level playable: a settled board on which no swap makes a match gets its pieces anew. The board
// changes at once; its old views glide to their new cells before they are exchanged for those of the new
// items.
class ShuffleHandler
{
public:
    ShuffleHandler(IInteractionContext& context, ItemGenerator& generator, const TutorialHandler& tutorial);

    // The possible moves of a board that has just settled.
    Engine::Task<> PotentialMatchesFound(bool hasMoves);
    Engine::Task<> TriggerShuffle(bool fromBooster);

    bool ShuffleEnabled = false; // by itself
    // The board accepts no input meanwhile.
    bool IsShuffling() const { return _isShuffling; }
    // The new items have no views yet, and nothing may happen to them.
    bool IsChangingViews() const { return _isChangingViews; }

    Engine::Event<> CommittedShuffle;
    Engine::Event<GridItem&, GridCoordinate, int> ItemMoveTo; // in milliseconds
    Engine::Event<GridItem&> ItemRemoveInstant;
    Engine::Event<> ShouldHintPowerUps; // only power-ups are left to play with
    Engine::Event<> NoMoreMoves;

private:
    void Glide(const std::vector<GridItem*>& removed, const std::vector<GridItem*>& placed);

    IInteractionContext& _context;
    ItemGenerator& _generator;
    const TutorialHandler& _tutorial;
    bool _isShuffling = false;
    bool _isChangingViews = false;
};

} // namespace Vorsk::Switcher
