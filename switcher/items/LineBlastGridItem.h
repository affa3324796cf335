#pragma once

#include "switcher/items/DirectionBlast.h"
#include "switcher/items/PowerUpGridItem.h"
#include "switcher/items/ThrownItems.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Vorsk::Switcher
{

class BombGridItem;
class CellGrid;

enum class LineBlastType : std::int32_t
{
    Default = 0,
    Horizontal = 1,
    Vertical = 2,
    Big = 3
};

// Sends rays along its row or its column; swapped onto another line blast along both, onto a bomb along three
// of each. The same item is the in-game row and column booster, and what a missile carries and releases.
class LineBlastGridItem final : public PowerUpGridItem
{
public:
    LineBlastGridItem(GridItemType type, GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    // Fires from a position, also from one outside the board.
    void SingleLineBlastLogic(IInteractionContext& context, Engine::Vec2f position);

    // A ray on the pet board has struck something, a shield when it is no hit.
    void DestroySingleBlastCall(int viewIndex, bool hit, IInteractionContext& context);

    const std::vector<std::unique_ptr<DirectionBlast>>& DirectionBlasts() const { return _directionBlasts; }

    bool HorizontalPetMode = false; // released on the pet board: its rays there sweep the whole row
    LineBlastType InGameType = LineBlastType::Default;
    bool ShowInGameBooster = false;

    Engine::Event<int, bool> DestroySingleBlast; // view index, hit
    // The view draws a ray and answers the index by which it will be told of its end.
    Engine::Query<int(Engine::Vec2f, DirectionBlast&)> SpawnLineBlasts;
    Engine::Event<> SpawnLineBlastBomb;
    Engine::Event<int, bool> SpawnLineBlastBombSpawnEffect; // for views that draw it: along a row unless 0
    Engine::Event<> SpawnLineBlastLineBlast;
    Engine::Event<bool> StartLineBlast;                             // true together with a bomb
    Engine::Event<GridCoordinate, bool, float> InvokeTileHiqhlight; // cell, vertical, delay
    Engine::Event<> TriggerSmallShake;
    Engine::Event<LineBlastType> AttachViewToInGameBooster;
    Engine::Event<> TravelHaptic;
    PetFlight OnPetSpawn;

private:
    using Rays = std::vector<DirectionBlast*>;

    Engine::Task<> FireAsync(IInteractionContext& context, Engine::Vec2f position);
    Engine::Task<> FireCombinedAsync(ItemOperation operation, IInteractionContext& context);
    Engine::Task<> FireCrossAsync(IInteractionContext& context, LineBlastGridItem& other, GridCoordinate from,
                                  GridCoordinate center, int groupIndex);
    Engine::Task<> FireWithBombAsync(IInteractionContext& context, BombGridItem& bomb, GridCoordinate from,
                                     GridCoordinate center, int groupIndex);
    Engine::Task<> ReportDestroyedAsync(int viewIndex, bool hit, IInteractionContext& context);
    Rays MakeColumnRays(IInteractionContext& context, GridCoordinate center, int groupIndex);
    Rays MakeRowRays(IInteractionContext& context, GridCoordinate center, int groupIndex);
    Engine::Task<> ResolveBlasts(IInteractionContext& context, int column, Rays rays);

    DirectionBlast& AddRay(IInteractionContext& context, Engine::Vec2f start, GridCoordinate direction,
                           int groupIndex);
    DirectionBlast& AddPetRay(IInteractionContext& context, Engine::Vec2f start, GridCoordinate direction,
                              int viewIndex);
    int Draw(Engine::Vec2f start, DirectionBlast& ray)
    {
        return SpawnLineBlasts.Ask(start, ray).value_or(-1);
    }
    void VerticalSlideStateToggle(int column, CellGrid& grid, bool state) const;
    void End(IInteractionContext& context);

    std::vector<std::unique_ptr<DirectionBlast>> _directionBlasts;
};

} // namespace Vorsk::Switcher
