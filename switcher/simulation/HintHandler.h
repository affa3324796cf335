#pragma once

#include "engine/base/Vector.h"
#include "switcher/board/Match.h"
#include "switcher/simulation/FixedTime.h"

#include <array>
#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class GridIdleStateHandler;
class TutorialHandler;
struct SwitcherSimulationSettings;

// Shows a hesitating player a move: its two items nudge towards each other and pulse, and the pieces of the
// match are highlighted. When only power-ups are left to play with, these pulse one after the other.
class HintHandler
{
public:
    HintHandler(CellGrid& grid, const TutorialHandler& tutorial, const SwitcherSimulationSettings& settings,
                const GridIdleStateHandler& idleState);

    // The possible moves of the settled board, of which the most useful ones are shown.
    void PredictedMatchesResult(const std::vector<MatchFound>& moves);
    void StartPowerUpHinting();

    // The player did something: ends any hint and starts to wait again.
    void SwapStartedHintReset();
    // ...but it did nothing, and what was hinted at is still there.
    void ResetHintOnFaultyInput();

    void Tick(FixedTime time);

    // Takes no new moves while it is off.
    bool HintsEnabled = true;

    // What the views highlight, and how much. A list that has ended is answered once more, so that its items
    // can be drawn as usual again.
    float CurrentHighlightValue() const;
    std::vector<GridItem*> FetchTargetedItems();
    bool ResetAfterFetch() const { return _resetAfterFetch; }

private:
    struct Target
    {
        GridItem* Item = nullptr;
        Engine::Vec2f Direction;
        Engine::Vec2f RestingPosition;
    };

    bool TryStartHint();
    void Animate(FixedTime time);
    void ReleaseTargets();
    void Move(const Target& target, Engine::Vec2f offset);

    CellGrid& _grid;
    const TutorialHandler& _tutorial;
    const SwitcherSimulationSettings& _settings;
    const GridIdleStateHandler& _idleState;
    float _duration;

    std::vector<MatchFound> _moves;
    std::vector<MatchFound> _movesBeforeReset;
    std::vector<GridItem*> _powerUps;
    bool _isPowerUpHinting = false;
    bool _wasPowerUpHinting = false; // before the reset

    float _waitTime = 0;
    float _time = 0; // into the running hint
    int _index = -1; // of the hint that is or was shown
    std::array<Target, 2> _targets;
    std::vector<GridItem*> _targetedItems;
    bool _resetAfterFetch = false;
};

} // namespace Vorsk::Switcher
