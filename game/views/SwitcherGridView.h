#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "game/views/BoardLayout.h"
#include "game/views/BoardTouches.h"
#include "game/views/ItemViewRegistry.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{
class Camera;
class EventSystem;
class SpriteMask;
class Template;
} // namespace Engine

namespace Vorsk::Switcher
{
class CellGrid;
class SwitcherSimulation;
class ZandorItem;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class GridCellView;
class GridItemViewFactory;
struct SharedViewContainer;

// Draws the board of one level: a view for every cell and every item, cut off at the edge of the cells. The
// host tells it what comes and goes, and moves the views.
class SwitcherGridView : public Engine::Component
{
public:
    // --- Set by the scene

    Engine::Ref<Engine::Camera> Camera;
    Engine::Ref<Engine::Object> SwitcherTransform; // the board, with its own space
    Engine::Ref<Engine::Object> CellsTransform;    // in it, unmoved
    Engine::Ref<Engine::Object> ItemsTransform;    // the same; also for effects on the board
    Engine::Ref<Engine::SpriteMask> Mask;          // where items are seen
    Engine::Ref<Engine::SpriteMask> GroundMask;    // and what lies under them
    Engine::Ref<Engine::Object> ShuffleNotice;     // that the board mixes itself
    int MaxGridWidth = 9;
    float HorizontalPadding = 0.05f;
    float SpacingPercentageOfWidth = 0.01f;

    // --- A level

    // Makes all views, a few rows a frame. What is given is used until the next call. The level must not tick
    // before this has ended.
    Engine::Task<> InitializeAsync(Switcher::SwitcherSimulation& simulation,
                                   const SharedViewContainer& container, const GridItemViewFactory& factory);
    void Clear();

    // A new item stands at a cell, or beside the board. None when it has no look.
    GridItemView* CreateGridItemView(Switcher::GridCoordinate coordinate, Switcher::GridItem& item,
                                     bool fromSim);

    // None for a hole, and beside the board.
    GridCellView* GetGridCellView(Switcher::GridCoordinate coordinate) const;

    // The present level: views read it and listen to it, and never change it.
    Switcher::SwitcherSimulation& Simulation() const { return *_simulation; }
    const Switcher::CellGrid& Grid() const;

    ItemViewRegistry Views;
    BoardTouches Touches;

    // --- Places

    // At rest, whatever moves the board.
    const BoardLayout& Layout() const { return _layout; }
    // Where the board is now.
    Engine::Vec3f TransformSwitcherToWorld(Engine::Vec3f local) const;
    Engine::Vec3f TransformWorldToSwitcher(Engine::Vec3f world) const;
    Engine::Vec3f TransformSwitcherCoordToWorld(Engine::Vec2f cell) const;
    Engine::Vec3f TransformSwitcherCoordToWorld(Switcher::GridCoordinate cell) const
    {
        return TransformSwitcherCoordToWorld(cell.ToVector2());
    }
    Engine::Vec3f MiddleInWorld() const;
    // With which the camera shows the whole board, on a screen of the present shape.
    float CameraSize() const { return _cameraSize; }

    Engine::Vec3f TransformPetCoordToWorld(Switcher::GridCoordinate cell) const
    {
        return _layout.GetPetGridWorldPosition(cell.ToVector2());
    }

    // Where a missile strikes an item of the pet board, in the world. Its views answer.
    Engine::Query<Engine::Vec3f(const Switcher::ZandorItem&)> PetMissileTargetPos;

    void TellOfShuffle() const;
    // Shows which way the pieces go on a board with a pet: a light runs over it, towards the pet.
    void DirectionHintSwitcher();

    // With a pet board the match-3 board stands upside down.
    bool IsZandor() const { return _isZandor; }

    // The cell under a point of the screen. It may lie beside the board.
    Switcher::GridCoordinate ScreenToGridPos(Engine::Vec2f screen) const;
    Switcher::GridCoordinate FetchMousePosition() const;

    void OnInput() override;

private:
    Engine::Task<> SweepRowsAsync();
    void PlaceBoard();
    void FitScreen();
    void CreateGridCellViews();
    Engine::Task<> CreateGridItemViewsAsync();
    void BuildMasks() const;
    void CutOut(Engine::SpriteMask& mask, bool (*isOpen)(const Switcher::CellGrid&, int x, int y)) const;
    // Where the view of an item belongs: what lies under or over an item is part of its cell.
    Engine::Object* FindCellLayer(const Switcher::GridItem& item, Switcher::GridCoordinate coordinate) const;

    BoardLayout _layout;
    float _cameraSize = 0;
    float _fittedAspect = 0;
    Engine::Connection _resized;
    bool _isZandor = false;
    Switcher::SwitcherSimulation* _simulation = nullptr;
    const SharedViewContainer* _container = nullptr;
    const GridItemViewFactory* _factory = nullptr;
    Engine::Ref<Engine::EventSystem> _interface;       // takes touches before the board does
    std::vector<Engine::Ref<GridCellView>> _cellViews; // row by row from the bottom
};
BOOST_DESCRIBE_STRUCT(SwitcherGridView, (),
                      (Camera, SwitcherTransform, CellsTransform, ItemsTransform, Mask, GroundMask,
                       ShuffleNotice, MaxGridWidth, HorizontalPadding, SpacingPercentageOfWidth))

} // namespace Vorsk::Game
