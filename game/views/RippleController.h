#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"
#include "switcher/board/GridCoordinate.h"

#include <vector>

namespace Vorsk::Game
{

class GridItemView;
class SwitcherGridView;
struct SwitcherGameSettings;

enum class RippleType
{
    Omni = 0,
    VerticalOnly = 1,
    HorizontalOnly = 2
};

// Where a ripple comes from, and how far it goes.
struct RipplePoint
{
    Switcher::GridCoordinate Coordinate;
    int Size = 1;          // the cells less than this far from the centre stand still
    int MaxRippleSize = 1; // the rings of cells around them that move
    float TotalTime = 0.5f;
    float Magnitude = 0; // in cells
    RippleType Type = RippleType::Omni;
};

// Shock waves: the items around a blast are pushed outwards and fall back, the near ones farther. Only the
// pictures move. What each ripple moves is decided once, when it starts.
class RippleController
{
public:
    RippleController(SwitcherGridView& view, const SwitcherGameSettings& settings)
        : _view(view)
        , _settings(settings)
    {
    }

    void AddBombRipplePoint(Switcher::GridCoordinate cell);
    void AddBombBombRipplePoint(Switcher::GridCoordinate cell);
    void AddColorBombRipplePoint(Switcher::GridCoordinate cell);
    void AddHammerRipplePoint(Switcher::GridCoordinate cell);
    void AddSingleTileRipplePoint(Switcher::GridCoordinate cell, RippleType type);
    // In the middle of a board of 9 x 9 cells, to try ripples out.
    void AddRipplePoint() { Add({{4, 4}, 2, 5, 0.5f, 0.4f}); }
    void Add(const RipplePoint& point) { _ripples.push_back({point}); }

    // Every frame, after the views have their places. Of two ripples that move a view the later one wins.
    void Update(float seconds);

private:
    struct MovedItem
    {
        Engine::Ref<GridItemView> View;
        Engine::Vec2f Push; // at the height of the movement
    };

    struct Ripple
    {
        RipplePoint Point;
        float Time = 0;
        bool IsStarted = false;
        std::vector<MovedItem> Items{};
    };

    std::vector<MovedItem> FindItems(const RipplePoint& point) const;

    SwitcherGridView& _view;
    const SwitcherGameSettings& _settings;
    std::vector<Ripple> _ripples;
};

} // namespace Vorsk::Game
