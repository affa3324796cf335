#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "switcher/board/Flags.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/ItemOperation.h"

#include <cstdint>

namespace Vorsk::Switcher
{

class IInteractionContext;

enum class GridItemState : std::int32_t
{
    None = 0,
    Swapping = 1,
    SwappingBack = 2,
    MarkedForRemoval = 4,
    Falling = 8,
    FallingDiagonallyLeft = 24,  // Falling and a bit of its own
    FallingDiagonallyRight = 40, // Falling and a bit of its own
    FirstMovedItem = 64,
    SecondMovedItem = 128,
    HorizontalMove = 256,
    VerticalMove = 512,
    MarkedForActivation = 1024,
    TargetedByColorBomb = 2048,
    PrebookedByItem = 4096,
    Active = 8192,
    Intent = 16384 // set off by the player's own move
};
template <>
inline constexpr bool IsFlags<GridItemState> = true;

// Everything that lies in a layer of a cell: pieces, power-ups, obstacles, overlays and base tiles. Items
// live in the level's ItemStore until the level ends, so plain pointers to them stay valid after they have
// left the board.
class GridItem
{
public:
    static constexpr int MaxColors = 5;

    GridItem(GridItemType type, GridItemConfig config, GridColor color);
    virtual ~GridItem() = default;
    GridItem(const GridItem&) = delete;
    GridItem& operator=(const GridItem&) = delete;

    // The item's reaction, which may span many ticks. The base reacts to nothing.
    virtual Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context);

    // Whether so many missiles destroy the item, so that no other needs to fly there.
    virtual bool WillDieFromMissileHit(int hits) const { return hits != 0; }

    // What a tick looks at lies together.
    const GridItemType Type;

private:
    // The board alone writes it (CellGrid::SetStateOnItem), since it keeps ready which pieces may match.
    friend class CellGrid;
    GridItemState _state = GridItemState::None;

public:
    std::int16_t FallDelayTicks = 0;
    std::int16_t LandingDelayTicks = 0;
    GridCoordinate TargetCoordinate = GridCoordinate::Null; // where the item is heading
    std::uint16_t ItemIndex = 0;                            // given by the store

    // In cells; a resting item stands exactly on its cell's coordinate. Views draw between the two.
    Engine::Vec2f Position;
    Engine::Vec2f PreviousPosition;
    Engine::Vec2f Velocity; // cells per second
    int LastMoveTick = 0;

    GridColor Color;
    bool IsHinting = false;
    const GridItemConfig Config;
    Engine::Vec3f ViewScale{1, 1, 1};

    // Stands on this cell, and has stood there.
    void PlaceAt(GridCoordinate coordinate) { Position = PreviousPosition = coordinate.ToVector2(); }

    bool HasItemAttribute(GridItemType attribute) const
    {
        return Switcher::HasItemAttribute(Type, attribute);
    }
    bool IsPiece() const { return HasItemAttribute(GridItemType::Piece); }
    bool IsStatic() const { return HasItemAttribute(GridItemType::Static); }
    bool IsBlocker() const { return HasItemAttribute(GridItemType::Blocker); }
    bool IsPowerUp() const { return HasItemAttribute(GridItemType::PowerUp); }
    bool IsMultiItem() const { return HasItemAttribute(GridItemType::MultiItem); }
    bool IsCover() const { return HasItemAttribute(GridItemType::Cover); }
    bool CanFollow() const { return HasItemAttribute(GridItemType::Follow); }

    bool IsPowerFullDamage() const { return IsPowerUp() || Type == GridItemType::Firework; }
    bool CantBeHit() const { return Type == GridItemType::Cuckoo || Type == GridItemType::Curtain; }
    bool IsPushDownBlocker() const { return Type == GridItemType::Cuckoo; }
    // A hit on such an item also reaches the base under it.
    bool WillBaseBeHit() const { return Type == GridItemType::Cuckoo || IsPiece() || IsPowerUp(); }

    GridItemState State() const { return _state; }
    bool IsStateSet(GridItemState state) const { return HasAll(_state, state); }

    bool IsSwapping() const { return HasAny(_state, GridItemState::Swapping | GridItemState::SwappingBack); }
    bool IsFalling() const { return IsStateSet(GridItemState::Falling); }
    bool IsSliding() const
    {
        return IsStateSet(GridItemState::FallingDiagonallyLeft) ||
               IsStateSet(GridItemState::FallingDiagonallyRight);
    }
    bool HasSameSlidingDirection(const GridItem& other) const
    {
        return HasAll(_state & other._state, GridItemState::FallingDiagonallyLeft) ||
               HasAll(_state & other._state, GridItemState::FallingDiagonallyRight);
    }
    // Busy with something that nothing else may disturb.
    bool IsActive() const
    {
        return HasAny(_state, GridItemState::Swapping | GridItemState::SwappingBack |
                                  GridItemState::MarkedForRemoval | GridItemState::Active);
    }
    bool CantStartFalling() const
    {
        return HasAny(_state, GridItemState::Swapping | GridItemState::SwappingBack |
                                  GridItemState::MarkedForActivation);
    }
    // What a colour bomb has claimed waits for the colour bomb.
    bool CanActivate() const
    {
        return IsPowerUp() && !IsFalling() && !IsActive() && !IsStateSet(GridItemState::TargetedByColorBomb);
    }
};

} // namespace Vorsk::Switcher
