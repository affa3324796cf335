#pragma once

#include "switcher/board/MetaSettings.h"
#include "switcher/petboard/PetClaw.h"

#include <vector>

namespace Vorsk::Switcher
{

class PetCell;
class PetGrid;

// Carries a crate to a column of the pet's way and drops it there. The pet flees from below it.
class ClawObstaclePetItem final : public PetClaw
{
public:
    ClawObstaclePetItem(PetItemConfig config, GridColor color);

    ClawSpawnOptions ObstacleToSpawn;
    int TargetColumn = -1;

    Engine::Event<ClawSpawnOptions, GridCoordinate> OnSpawn;
    // With what the crate will land on, or null.
    Engine::Event<ZandorItem*> OnPrepareDrop;
    Engine::Event<ZandorItem*> OnRePrepareDrop;
    Engine::Event<ZandorItem*> OnDrop;
    Engine::Event<> OnAbortDrop;

    void InitialiseClaw(IPetItemContext& context, ZandorItem& spawner, const ClawSpawnData* spawned,
                        std::vector<int> legalColumns, GridCoordinate direction) override;
    void SwitchClawDirection(IPetItemContext& context, GridCoordinate direction,
                             std::vector<int> legalColumns) override;
    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;

private:
    Engine::Task<> EnterAsync(GridCoordinate cell, IPetItemContext& context);
    Engine::Task<> TakeTurnAsync(IPetItemContext& context);
    Engine::Task<> DropAsync(GridCoordinate place, IPetItemContext& context);
    Engine::Task<> CreateCrateAsync(GridCoordinate place, IPetItemContext& context);
    void Leave(IPetItemContext& context);

    // The columns that the claw has yet to pass.
    void DropColumnsBehind();
    void ChooseTarget(GridCoordinate from, IPetItemContext& context);
    int FindNextEmptySpot(const PetGrid& grid, GridCoordinate from) const;
    void PrepareDrop(PetCell& cell);
    void Reserve(PetCell* cell);

    std::vector<int> _legalPositions;
    PetCell* _landingCell = nullptr; // reserved for the crate
    bool _preparingDrop = false;
    bool _listenToDropUpdate = false;
    Engine::Connection _itemRemoved;
};

} // namespace Vorsk::Switcher
