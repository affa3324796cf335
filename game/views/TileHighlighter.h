#pragma once

#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

class SwitcherGridView;
class VfxFactory;

// Lights up cells under bombs, blasts and missiles. A cell that takes no part in the game stays dark.
class TileHighlighter
{
public:
    TileHighlighter(SwitcherGridView& view, VfxFactory& vfxFactory)
        : _view(view)
        , _vfxFactory(vfxFactory)
    {
    }

    void PlayHighlight(Switcher::GridCoordinate cell);
    // In real time: a wave runs on while the game stands still.
    void PlayHighlightWithDelay(Switcher::GridCoordinate cell, int milliseconds);

private:
    Engine::Task<> PlayLaterAsync(Switcher::GridCoordinate cell, int milliseconds);

    SwitcherGridView& _view;
    VfxFactory& _vfxFactory;
};

} // namespace Vorsk::Game
