#pragma once

#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Switcher
{

class IInteractionContext;
class LineBlastGridItem;

// One ray of a line blast: a point that moves along a row or a column and damages every cell it enters. Its
// line blast advances it once a tick and decides when it has gone far enough; views draw it between its two
// positions.
class DirectionBlast
{
public:
    // The direction is one of the four unit steps.
    DirectionBlast(IInteractionContext& context, LineBlastGridItem& parent, Engine::Vec2f start,
                   GridCoordinate direction, int groupIndex);
    virtual ~DirectionBlast() = default;

    virtual void UpdateDirectionBlast();
    // Not once it has left the board behind.
    virtual bool CanStillHit() const;

    Engine::Vec2f GetDirection() const { return Step; }
    bool IsVertical() const { return Step.x == 0; }

    Engine::Vec2f Position;
    Engine::Vec2f PreviousPosition;
    bool BlastStopped = false;

protected:
    using Rounding = GridCoordinate (*)(Engine::Vec2f);

    void Move();
    bool HasPassed(int width, int height) const;

    IInteractionContext& Context;
    LineBlastGridItem& Parent;
    Engine::Vec2f Step; // cells a tick
    Rounding ToCell;    // which cell a position is in
    GridCoordinate CurrentCell;

private:
    int _groupIndex;
};

// The twin of a ray on the pet board. It stops at the first item that it strikes, and tells the view of the
// ray that it belongs to. What hangs above a cell is struck with a delay, as if from below.
class PetDirectionBlast final : public DirectionBlast
{
public:
    // The start is on the match-3 board. A sweeping ray strikes the lowest item of every cell and never
    // stops.
    PetDirectionBlast(IInteractionContext& context, LineBlastGridItem& parent, Engine::Vec2f start,
                      GridCoordinate direction, int viewIndex, bool isSweeping);

    void UpdateDirectionBlast() override;
    bool CanStillHit() const override;

private:
    void Advance();
    void Strike();

    int _stepsPerTick;
    int _viewIndex;
    bool _isSweeping;
    bool _isArmed = false;
    int _armedTicks = 0;
};

} // namespace Vorsk::Switcher
