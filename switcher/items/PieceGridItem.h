#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

struct RemovalOptions;

// The coloured piece that players swap and match.
class PieceGridItem final : public GridItem
{
public:
    explicit PieceGridItem(GridColor color, GridItemConfig config = GridItemConfig::Default);

    // The piece belongs to a match that creates a power-up at a cell. The one that stands there turns into
    // it.
    void SetupPowerUpValues(GridItemType powerUpSpawn, GridCoordinate coordinate);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    // A colour bomb claims the piece and, with a type, turns it into a power-up of that type. Answers what
    // stands there then.
    Engine::Task<GridItem*> ReplacePieceWithPowerUp(IInteractionContext& context, int spawnDelay,
                                                    GridItemType replaceType);

    Engine::Event<> PieceExplosion;
    Engine::Event<> KillItem; // the view has to go now
    Engine::Event<> Highlight;
    Engine::Event<> ShrinkItem;
    Engine::Event<GridCoordinate> PieceMoveToPowerUpTarget;

private:
    Engine::Task<> ExplodeAsync(IInteractionContext& context);
    Engine::Task<> LeaveInMatchAsync(GridCoordinate cell, int groupIndex, IInteractionContext& context);
    Engine::Task<> LeaveToColorBombAsync(int delay, int groupIndex, IInteractionContext& context);
    void Leave(GridCoordinate cell, int groupIndex, RemovalOptions options, IInteractionContext& context);
    void AdjacentDamage(GridCoordinate cell, int groupIndex, IInteractionContext& context);
    void Collect(GridCoordinate cell, IInteractionContext& context);
    void ReleaseTarget(IInteractionContext& context);

    GridItemType _powerUpSpawn = GridItemType::None;
    GridCoordinate _powerUpLocation = GridCoordinate::Null;
};

} // namespace Vorsk::Switcher
