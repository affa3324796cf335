/*
 * Works out where the board, its cells and the pet board lie for a given screen and camera, and
 * converts between cells and positions. Fit computes all of it at once; the conversions use only
 * what it stored, so a changed screen needs a new Fit.
 */
#include "game/views/BoardLayout.h"

#include <algorithm>

namespace Vorsk::Game
{

namespace
{

constexpr float heightOfBoosters = 0.45f; // which would lie over the lowest row below a pet board

} // namespace

BoardLayout BoardLayout::Fit(const BoardFrame& frame, int width, int height, bool isZandor)
{
    const float screenAspect = frame.Screen.x / frame.Screen.y;
    // On a screen wider than the limit, the board takes a smaller share: at twice the limit, half
    // of it.
    const float narrowFactor = screenAspect > WidestBoardAspect ? WidestBoardAspect / screenAspect : 1;
    const float boardWidth =
        narrowFactor * frame.CameraAspect * 2 * frame.CameraSize * (1 - frame.HorizontalPadding);
    const auto columns = static_cast<float>(frame.MaxGridWidth);

    BoardLayout layout;
    // Cells and the gaps between them fill the width: 9 columns with a spacing of 0.1 share a
    // width of 9.8, which makes cells of 1. The greatest grid width counts here, not the level's
    // own, so narrower levels have cells of the same size.
    layout.CellSize = boardWidth / (columns + frame.SpacingPercentageOfWidth * (columns - 1));
    layout.Spacing = frame.SpacingPercentageOfWidth * layout.CellSize;
    const float pitch = layout.Pitch();
    const float start = -(columns - 1) * pitch * 0.5f;
    const float ownWidth = static_cast<float>(width) * pitch - layout.Spacing;
    // Centres a narrower grid. With those numbers and a pitch of 1.1, start is -4.4; 7 columns are
    // 7.6 wide, so they begin 1.1 further right, at -3.3. The first row doesn't depend on the
    // height.
    layout.GridStartPosition = {start + (boardWidth - ownWidth) * 0.5f, start};

    // Heights go with the size of the cells. So a phone that is unfolded in the middle of a level shows all
    // of the board between the bars.
    const float tallFactor = std::min(screenAspect / WidestBoardAspect, 1.0f);
    if (isZandor)
    {
        layout.BoardPosition = {0, (heightOfBoosters - 2) * tallFactor, 0};
        layout.BoardRotation = {0, 0, 180};
        layout.PetBoardPosition = {0, (heightOfBoosters - 0.78f) * tallFactor, 0};
        layout.PetCellSize = {layout.CellSize, layout.CellSize * 0.5f};
        layout.PetGridStartPosition = {layout.GridStartPosition.x, 3 * pitch + 0.07f};
    }
    else
    {
        // A height of 2 or less puts the board at 1, and 11 or more at -1, before tallFactor.
        const float rows = std::clamp(static_cast<float>(height - 2) / 9, 0.0f, 1.0f);
        layout.BoardPosition = {0, (1 - 2 * rows) * tallFactor, 0};
    }
    // Built last, as it takes in the position and rotation chosen above.
    layout.StartPose = Engine::Affine::Pose(layout.BoardPosition, layout.BoardRotation, {1, 1, 1});
    return layout;
}

Switcher::GridCoordinate BoardLayout::GetGridPosFromLocalPos(Engine::Vec2f local) const
{
    const Engine::Vec2f offset = local - GridStartPosition;
    return Switcher::ToGridCoord({offset.x / Pitch(), offset.y / Pitch()});
}

// Pet cells have no gaps between them, so their size is the whole step.
Switcher::GridCoordinate BoardLayout::GetPetGridPosFromLocalPos(Engine::Vec2f local) const
{
    const Engine::Vec2f offset = local - PetGridStartPosition;
    return Switcher::ToGridCoord({offset.x / PetCellSize.x, offset.y / PetCellSize.y});
}

Engine::Vec3f BoardLayout::GetWorldPosition(Engine::Vec2f cell) const
{
    return StartPose.Point(GetLocalPosition(cell));
}

// Undoes GetWorldPosition, including the half turn below a pet board. Nothing is checked against
// the grid, so a point beside the board gives a coordinate outside it.
Switcher::GridCoordinate BoardLayout::WorldToGridCoordinate(Engine::Vec3f world) const
{
    const Engine::Vec3f local = StartPose.Inverse().Point(world);
    return GetGridPosFromLocalPos({local.x, local.y});
}

} // namespace Vorsk::Game
