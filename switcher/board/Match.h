#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <cstdint>
#include <vector>

namespace Vorsk::Switcher
{

// A match that is on the board now.
struct Match
{
    GridItemType Type = GridItemType::Piece; // what it creates; Piece for nothing
    GridCoordinate PowerUpSpawnerPos;
    GridColor Color = GridColor::None;
    std::vector<GridCoordinate> Coordinates; // each cell once, in the order in which they joined

    bool Contains(GridCoordinate coordinate) const;
    void Add(GridCoordinate coordinate);
    // The first of the other's cells that this match has too, or Null.
    GridCoordinate Intersection(const Match& other) const;
    bool IsPowerUpMatch() const { return HasItemAttribute(Type, GridItemType::PowerUp); }
};

enum class MatchingType : std::int32_t
{
    Pieces = 0, // a swap that makes a match
    Booster = 1 // a swap or tap that fires a power-up
};

// A move that the player could make.
struct MatchFound
{
    GridCoordinate first;  // the cell whose item moves, or is tapped
    GridCoordinate second; // where it moves to
    GridItemType itemTypeCreated = GridItemType::None;
    std::vector<GridCoordinate> coordinatesInvolved = {}; // the other cells of the match; a cell may repeat
    MatchingType mType = MatchingType::Pieces;
    GridColor colorOfMatch = GridColor::None;

    bool operator==(const MatchFound&) const = default;

    bool PosCheck(const MatchFound& other) const { return first == other.first && second == other.second; }
    // The same cells, the other way round.
    bool InvertedCheck(const MatchFound& other) const
    {
        return first == other.second && second == other.first;
    }

    // By axis -1, 0 or 1.
    Engine::Vec2f MatchDirection() const;
    Engine::Vec2f MatchDirectionInverse() const { return MatchDirection() * -1; }
};

// The cells of the runs of three and squares through one cell, with repeats, and what such a match is called.
struct MatchesFrom
{
    std::vector<GridCoordinate> Coordinates;
    GridItemType PiecesMatched = GridItemType::None;
};

// Finds the matches of a level's board.
class IMatcher
{
public:
    virtual ~IMatcher() = default;

    // Matches that do not overlap, each with what it creates.
    virtual std::vector<Match> GetMatches(const CellGrid& grid) const = 0;
    virtual MatchesFrom HasMatchesFrom(const CellGrid& grid, GridCoordinate coordinate) const = 0;
};

// For boards on which nothing ever matches. Nothing in the game uses this.
class NullMatcher final : public IMatcher
{
public:
    std::vector<Match> GetMatches(const CellGrid&) const override { return {}; }
    MatchesFrom HasMatchesFrom(const CellGrid&, GridCoordinate) const override { return {}; }
};

} // namespace Vorsk::Switcher
