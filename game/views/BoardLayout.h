#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Affine.h"
#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Game
{

// No board is wider than on a phone of 9:16.
inline constexpr float WidestBoardAspect = 0.5625f;

// What a board is fitted to.
struct BoardFrame
{
    Engine::Vec2f Screen; // pixels
    float CameraAspect = 1;
    float CameraSize = 5; // half the height that the camera sees
    int MaxGridWidth = 9; // a board of so many columns is as wide as the screen allows
    float HorizontalPadding = 0.05f;
    float SpacingPercentageOfWidth = 0.01f; // the gap between two cells, in cells
};

// Where the cells of a level lie: as large as the screen allows, in the middle, and on wide screens no wider
// than on a phone. On levels with a pet board the match-3 board is turned upside down below it, so that its
// items fall towards the pet.
struct BoardLayout
{
    static BoardLayout Fit(const BoardFrame& frame, int width, int height, bool isZandor);

    float CellSize = 0;
    float Spacing = 0;
    Engine::Vec2f GridStartPosition; // the centre of cell (0, 0) in the board's own space

    // Of the boards' objects in the world.
    Engine::Vec3f BoardPosition;
    Engine::Vec3f BoardRotation;
    Engine::Vec3f PetBoardPosition;

    Engine::Vec2f PetCellSize;
    Engine::Vec2f PetGridStartPosition;

    // Where the board stands at rest. Shakes and the camera's flights move the board itself, but not this.
    Engine::Affine StartPose;

    float Pitch() const { return CellSize + Spacing; }

    // On the board, also between two cells.
    Engine::Vec3f GetLocalPosition(Engine::Vec2f cell) const
    {
        const Engine::Vec2f place = GridStartPosition + cell * Pitch();
        return {place.x, place.y, 0};
    }
    Engine::Vec3f GetLocalPosition(Switcher::GridCoordinate cell) const
    {
        return GetLocalPosition(cell.ToVector2());
    }
    Engine::Vec3f GetPetGridLocalPosition(Engine::Vec2f cell) const
    {
        return {PetGridStartPosition.x + cell.x * PetCellSize.x,
                PetGridStartPosition.y + cell.y * PetCellSize.y, 0};
    }
    Engine::Vec3f GetPetGridWorldPosition(Engine::Vec2f cell) const
    {
        return PetBoardPosition + GetPetGridLocalPosition(cell);
    }

    // The nearest cell, which may lie beside the board.
    Switcher::GridCoordinate GetGridPosFromLocalPos(Engine::Vec2f local) const;
    Switcher::GridCoordinate GetPetGridPosFromLocalPos(Engine::Vec2f local) const;

    Engine::Vec3f GetWorldPosition(Engine::Vec2f cell) const;
    Engine::Vec3f GetWorldPosition(Switcher::GridCoordinate cell) const
    {
        return GetWorldPosition(cell.ToVector2());
    }
    Switcher::GridCoordinate WorldToGridCoordinate(Engine::Vec3f world) const;
};

} // namespace Vorsk::Game
