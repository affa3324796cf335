/*
 * Hands out recorded frames in order; the index moves on only when a frame's tick is asked for.
 */
#include "game/ReplaySystem.h"

#include <algorithm>

namespace Vorsk::Game
{

void ReplaySystem::RemoveFramesFromTick(int tickCount)
{
    std::erase_if(_data.Frames,
                  [tickCount](const ReplayFrame& frame) { return frame.TickCount >= tickCount; });
    // If frames already played were removed, the index falls back to the new end.
    _currentIndex = std::min(_currentIndex, static_cast<int>(_data.Frames.size()));
}

const ReplayFrame* ReplaySystem::TryGetReplayFrameForTickCount(int tickCount)
{
    if (HasReachedLastFrame() || _data.Frames[_currentIndex].TickCount != tickCount)
        return nullptr;
    return &_data.Frames[_currentIndex++];
}

} // namespace Vorsk::Game
