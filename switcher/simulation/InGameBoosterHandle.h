#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Switcher
{

class IInteractionContext;
class ShuffleHandler;
class TutorialHandler;

enum class InGameBoosterTypes : std::uint8_t
{
    None = 0,
    Whack = 1,      // a hammer for one cell
    Horizontal = 2, // a rocket along a row
    Vertical = 3,   // a rocket along a column
    Shuffle = 4
};
BOOST_DESCRIBE_ENUM(InGameBoosterTypes, None, Whack, Horizontal, Vertical, Shuffle)

// The boosters that a player uses in the middle of a level. An armed booster waits for a tap on the board; a
// tap beside it gives the booster back.
class InGameBoosterHandle
{
public:
    InGameBoosterHandle(IInteractionContext& context, ShuffleHandler& shuffle,
                        const TutorialHandler& tutorial);

    // The player has chosen a booster, and confirmed it where it needs no target: then it acts by itself.
    void TriggerInGameBoosterSequence(InGameBoosterTypes type);
    // Arms a booster at once.
    void InGameBoosterActivated(InGameBoosterTypes type);
    // A tap while a booster is armed or the last one is still being shown.
    void PositionsTapped(GridCoordinate coordinate);
    // Disarms: as a refund, or after a use, which then is shown for a second.
    void DisableInGameBooster(bool refund);

    bool WaitingForInGameBoosterInput() const { return _isArmed; }
    bool WaitingForInGameBoosterAnimation() const { return _isCoolingDown; }
    bool InGameBoosterIsUsing() const { return _isUsing; }
    // Taps go to the booster instead of the board.
    bool TakesInput() const { return _isArmed || _isCoolingDown; }

    // With the tapped cell, or with the cell beside the board where a rocket starts.
    Engine::Event<InGameBoosterTypes, GridCoordinate> BoosterStarted;
    Engine::Event<GridCoordinate, InGameBoosterTypes> BoosterUsed;
    Engine::Event<InGameBoosterTypes> RefundBooster;

private:
    Engine::Task<> StartBooster(InGameBoosterTypes type);
    void TryRefund();
    Engine::Task<> WhackSequence(GridCoordinate coordinate);
    Engine::Task<> BlastSequence(GridCoordinate coordinate, bool horizontal);
    Engine::Task<> CoolDownAsync();

    IInteractionContext& _context;
    ShuffleHandler& _shuffle;
    const TutorialHandler& _tutorial;
    InGameBoosterTypes _armed = InGameBoosterTypes::None;
    bool _isArmed = false;
    bool _isUsing = false;
    bool _isCoolingDown = false;
};

} // namespace Vorsk::Switcher
