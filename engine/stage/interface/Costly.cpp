#include "engine/stage/interface/Costly.h"

#include "engine/stage/Stage.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Engine
{

namespace
{

constexpr std::chrono::seconds reaction{1};

} // namespace

// A press that this frame has taken in may be as old as the frame before.
bool Costly::HasBeenSeenSince(FrameClock::Duration lastTap) const
{
    const FrameClock& clock = Stage().RealClock;
    return _seenAt && clock.Now() - clock.Delta() >= std::max(*_seenAt, lastTap) + reaction;
}

void Costly::OnActivate()
{
    _isDrawn = false;
    _seenAt.reset();
}

// What a frame draws is seen from the next one on.
void Costly::OnLayout()
{
    if (std::exchange(_isDrawn, true) && !_seenAt)
        _seenAt = Stage().RealClock.Now();
}

} // namespace Engine
