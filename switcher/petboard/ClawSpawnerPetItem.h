#pragma once

#include "switcher/board/MetaSettings.h"
#include "switcher/petboard/ZandorItem.h"

#include <optional>
#include <vector>

namespace Vorsk::Switcher
{

class PetClaw;
class PetGrid;

// Gives all claws of a level their turns, and lets new ones in from the goal side: a fixed queue, or by
// chance. It stands in no cell.
class ClawSpawnerPetItem final : public ZandorItem
{
public:
    ClawSpawnerPetItem();

    // With the claws that the level has from its start.
    void InitialiseClaws(IPetItemContext& context, std::vector<PetClaw*> claws);
    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

private:
    void ReadSettings(IPetItemContext& context);
    void AllowColumns(const std::vector<ColumnSpawnCheck>& columns, const PetGrid& grid);
    void InvertClaws(IPetItemContext& context);

    void TakeTurn(IPetItemContext& context);
    bool CanSpawn(int turnsToWait, IPetItemContext& context) const;
    void SpawnFromQueue(IPetItemContext& context);
    void SpawnByChance(IPetItemContext& context);
    void SpawnClaw(const ClawSpawnData& spawned, IPetItemContext& context);

    std::optional<FixedClawSpawnerSettings> _fixedClawSpawnData;
    std::optional<RandomClawSpawnerSettings> _randomClawSpawnData;
    std::vector<int> _legalPositions; // columns where crates may be dropped
    GridCoordinate _spawnCoord{8, 1};
    GridCoordinate _direction{-1, 0};

    std::vector<PetClaw*> _activeClaws; // in the order of their turns
    int _startOffset = 0;               // turns to wait before the first spawn
    int _turnCounter = 0;               // turns since the last spawn
    int _spawnedClaws = 0;
    std::size_t _activeIndex = 0; // in the fixed queue
};

} // namespace Vorsk::Switcher
