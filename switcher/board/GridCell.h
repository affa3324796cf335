#pragma once

#include "switcher/board/Flags.h"
#include "switcher/board/GridItem.h"

#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>

namespace Vorsk::Switcher
{

// Nothing lies, swaps or lands in a void cell.
enum class GridCellType : std::uint8_t
{
    Normal = 0,
    Void = 1
};
BOOST_DESCRIBE_ENUM(GridCellType, Normal, Void)

enum class GridCellState : std::uint8_t
{
    None = 0,
    Swapping = 1,
    ToBeOccupied = 2,         // a moving item has booked the cell as its next place
    CellSpawnReserved = 4,    // kept for an item that is about to be placed here
    CellSlideNotAvailable = 8 // no item may slide into the cell
};
template <>
inline constexpr bool IsFlags<GridCellState> = true;

// One square of the board with its three layers. The items belong to the level's ItemStore.
struct GridCell
{
    GridItem* Base = nullptr;
    GridItem* Item = nullptr;
    GridItem* Overlay = nullptr;
    GridCellType Type = GridCellType::Void;
    bool NonInteractable = false; // above the topmost playable cell of its column
    bool IsFloor = false;         // the lowest playable cell of its column
    GridCellState State = GridCellState::None;
    std::int32_t StateSetByIndex = -1; // the index of the item that set a state last
    std::int32_t BookedByIndex = -1;   // of the one that set ToBeOccupied, whatever others set meanwhile

    GridCell() = default;
    explicit GridCell(GridCellType type, GridItem* item = nullptr)
        : Item(item)
        , Type(type)
    {
    }

    bool IsVoid() const { return Type == GridCellType::Void; }
    bool IsSwappable() const { return !IsVoid() && !Overlay; }
    bool NotTargetable() const { return IsVoid() || NonInteractable; }
    // Ice, chains and curtains pin the item under them; covers do not.
    bool ItemIsStaticByOverlay() const { return Overlay && Overlay->IsStatic() && !Overlay->IsCover(); }

    std::optional<GridColor> GetPieceColor() const
    {
        return Item && Item->IsPiece() ? std::optional(Item->Color) : std::nullopt;
    }

    void SetState(GridCellState state, const GridItem* item)
    {
        State |= state;
        StateSetByIndex = item ? item->ItemIndex : -1;
        if (HasAll(state, GridCellState::ToBeOccupied))
            BookedByIndex = StateSetByIndex;
    }
    void ClearState(GridCellState state)
    {
        State &= ~state;
        if (state == GridCellState::ToBeOccupied)
            StateSetByIndex = -1;
    }
    bool IsStateSet(GridCellState state) const { return HasAll(State, state); }
};

} // namespace Vorsk::Switcher
