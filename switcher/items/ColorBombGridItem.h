#pragma once

#include "switcher/items/PowerUpGridItem.h"

#include <vector>

namespace Vorsk::Switcher
{

// Shoots at all pieces of the commonest colour, or of the piece that it is swapped with, and then destroys
// them together. Swapped with another power-up it turns them all into that kind first. Two colour bombs sweep
// the whole board.
class ColorBombGridItem final : public PowerUpGridItem
{
public:
    explicit ColorBombGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    GridColor PickedColor = GridColor::None; // others at work leave this colour alone

    Engine::Event<bool> TriggerSpinning;
    Engine::Event<GridItem&, float> ShootEffect;   // the target, and the seconds until it is armed
    Engine::Event<GridItemType> StartingColorBomb; // with the partner's kind
    Engine::Event<> ClearAllShootEffects;
    Engine::Event<> TriggerDeathEffect;
    Engine::Event<> ShakeTrigger;
    Engine::Event<GridCoordinate> TileHighlight;

private:
    struct Partner
    {
        GridItemType Type = GridItemType::None;
        GridColor Color = GridColor::None;
        GridCoordinate OwnCell = GridCoordinate::Null;
        GridCoordinate Cell = GridCoordinate::Null;
    };

    Engine::Task<> WaitForTurnAsync(IInteractionContext& context);
    Engine::Task<> ColorBombOtherMerge(IInteractionContext& context, Partner partner);
    using Conversions = std::vector<Engine::Task<GridItem*>>;
    Engine::Task<Conversions> ShootAsync(IInteractionContext& context, GridItemType convertTo);
    void Fire(IInteractionContext& context, std::vector<GridItem*> items, GridItemType convertedTo,
              int bombIndex);
    Engine::Task<> ColorBombMerge(IInteractionContext& context, GridCoordinate own, GridCoordinate other);
    void DealAdjacentDamage(IInteractionContext& context, GridCoordinate cell);
};

} // namespace Vorsk::Switcher
