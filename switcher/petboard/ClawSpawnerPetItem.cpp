/*
 * Drives the claws turn by turn. Player input leads, one tick later, to an Activation of the
 * spawner itself, and TakeTurn passes it on to the claws in list order before it considers letting
 * a new one in. InitialiseClaws has to run before the first turn, because it loads the settings,
 * the legal columns and the direction that spawning relies on. With fixed settings claws come from
 * a queue, otherwise by weighted chance; both ways share the turn counter and end in SpawnClaw.
 */
#include "switcher/petboard/ClawSpawnerPetItem.h"

#include "core/Debug.h"
#include "core/Random.h"
#include "switcher/board/LevelData.h"
#include "switcher/petboard/ClawObstaclePetItem.h"
#include "switcher/petboard/ClawPetPetItem.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr GridCoordinate lureSpawnCoord{0, 1};

// A claw that is to bring a crate must have one.
template <class Choice>
bool IsEmpty(const Choice& choice)
{
    return choice.ClawType == ClawTypes::ClawObstacle && choice.ClawConfig == ClawSpawnOptions::None;
}

} // namespace

ClawSpawnerPetItem::ClawSpawnerPetItem()
    : ZandorItem(PetItemType::ClawSpawner, PetItemConfig::Default, GridColor::None)
{
}

void ClawSpawnerPetItem::InitialiseClaws(IPetItemContext& context, std::vector<PetClaw*> claws)
{
    ReadSettings(context);
    _activeClaws = std::move(claws);
    for (PetClaw* claw : _activeClaws)
        claw->InitialiseClaw(context, *this, nullptr, _legalPositions, _direction);
    if (context.PetModeType() == ZandorModeType::Lure)
    {
        // In this mode claws enter at column 0 instead of 8. The claws above were set up with the
        // usual direction {-1, 0}, so they have to be turned afterwards.
        _spawnCoord = lureSpawnCoord;
        InvertClaws(context);
    }
}

void ClawSpawnerPetItem::ReadSettings(IPetItemContext& context)
{
    const MetaSettings& settings = context.GetMetaSettings();
    // Fixed settings win: the random ones are not even looked up when these exist. The optional
    // holds its own copy, so erasing choices below leaves the level's settings as they are.
    _fixedClawSpawnData = settings.TryGet<FixedClawSpawnerSettings>();
    if (_fixedClawSpawnData)
    {
        std::erase_if(_fixedClawSpawnData->clawQueue, IsEmpty<ClawSpawnData>);
        _startOffset = _fixedClawSpawnData->startSpawnOffset;
        AllowColumns(_fixedClawSpawnData->columns, context.GetPetGrid());
        return;
    }
    _randomClawSpawnData = settings.TryGet<RandomClawSpawnerSettings>();
    if (_randomClawSpawnData)
    {
        std::erase_if(_randomClawSpawnData->randomClawWeights, [](const RandomClawConfiguration& choice)
                      { return choice.Weight <= 0 || IsEmpty(choice); });
        _startOffset = _randomClawSpawnData->startSpawnOffset;
        // SpawnByChance counts up before it compares. With 3 turns between spawns the counter
        // starts at 3, becomes 4 and passes at once; after a spawn it restarts at 0 and passes
        // again on the fourth turn.
        _turnCounter = _randomClawSpawnData->turnsBetweenSpawns; // the first claw does not wait
        AllowColumns(_randomClawSpawnData->columns, context.GetPetGrid());
        return;
    }
    Debug::LogError("No data found for ClawSpawners");
}

void ClawSpawnerPetItem::AllowColumns(const std::vector<ColumnSpawnCheck>& columns, const PetGrid& grid)
{
    for (const ColumnSpawnCheck& column : columns)
        if (column.allowSpawn && grid.IsInside(column.index))
            _legalPositions.push_back(column.index);
}

void ClawSpawnerPetItem::InvertClaws(IPetItemContext& context)
{
    // The list is reversed together with the direction, so the claw that was last now takes its
    // turn first.
    _direction = {-_direction.X, 0};
    std::ranges::reverse(_activeClaws);
    for (PetClaw* claw : _activeClaws)
        claw->SwitchClawDirection(context, _direction, _legalPositions);
}

Engine::Task<> ClawSpawnerPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    // This wait doesn't end once the pet is in its goal, so no further turn is sent then.
    co_await context.WaitForTicks(1);
    context.Send(*this, {.Op = PetItemOp::Activation});
}

Engine::Task<bool> ClawSpawnerPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Activation)
    {
        TakeTurn(context);
        co_return true;
    }
    // Interact takes the sending claw off the list. The result is false when it wasn't there, so a
    // repeated request does no harm.
    co_return (operation.Op == PetItemOp::Interact &&
               std::erase(_activeClaws, operation.InteractingItem) > 0);
}

// The loop goes by index and reads the size anew each time, because a claw may take itself off the
// list while its Activation runs, which would invalidate iterators.
void ClawSpawnerPetItem::TakeTurn(IPetItemContext& context)
{
    // When a claw leaves, the one behind it waits until the next turn.
    for (std::size_t i = 0; i < _activeClaws.size(); ++i)
        context.Send(*_activeClaws[i], {PetItemOp::Activation, _spawnCoord, this, _spawnCoord, {}});
    // A turn that lowers the offset spawns nothing and leaves _turnCounter alone. With an offset
    // of 2, the third turn is the first that can spawn.
    if (_startOffset > 0)
        --_startOffset;
    else if (_fixedClawSpawnData)
        SpawnFromQueue(context);
    else if (_randomClawSpawnData)
        SpawnByChance(context);
}

bool ClawSpawnerPetItem::CanSpawn(int turnsToWait, IPetItemContext& context) const
{
    // While something hangs in the spawn cell the counter keeps growing, so a delayed claw enters
    // on the first turn that finds the cell free.
    return _turnCounter > turnsToWait && !context.GetPetGrid().Get(_spawnCoord)->Above;
}

void ClawSpawnerPetItem::SpawnFromQueue(IPetItemContext& context)
{
    const FixedClawSpawnerSettings& settings = *_fixedClawSpawnData;
    // A maximum of -1 means no limit. A queue that doesn't loop ends here too, once the index has
    // reached its size.
    if (_activeIndex >= settings.clawQueue.size() ||
        (settings.maxClawSpawnCount != -1 && _spawnedClaws >= settings.maxClawSpawnCount))
        return;
    // An entry with TurnsToSpawn 0 can enter on this very turn, since 1 > 0; one with 2 needs
    // three turns.
    ++_turnCounter;
    const ClawSpawnData& next = settings.clawQueue[_activeIndex];
    if (!CanSpawn(next.TurnsToSpawn, context))
        return;
    ++_activeIndex;
    // The size can't be zero here, since the index was below it. Three entries give 0, 1, 2, 0 and
    // so on.
    if (settings.loopingQueue)
        _activeIndex %= settings.clawQueue.size();
    SpawnClaw(next, context);
}

void ClawSpawnerPetItem::SpawnByChance(IPetItemContext& context)
{
    const RandomClawSpawnerSettings& settings = *_randomClawSpawnData;
    const auto& choices = settings.randomClawWeights;
    // Without choices the sum of weights would be 0 and there would be nothing to draw from.
    if (_spawnedClaws >= settings.totalClawCount || choices.empty())
        return;
    ++_turnCounter;
    if (!CanSpawn(settings.turnsBetweenSpawns, context))
        return;
    const int sum = std::accumulate(choices.begin(), choices.end(), 0,
                                    [](int weights, const RandomClawConfiguration& choice)
                                    { return weights + choice.Weight; });
    int drawn = PickIndex(context.GetRandom(), sum);
    // Each weight is taken off the drawn number until it falls below zero; drawn has to be below
    // sum for a choice to be found. With weights 2 and 3, 0 and 1 give the first choice, 2 to 4
    // the second. The capture is by reference so that the remainder carries over from one choice
    // to the next.
    const auto choice = std::ranges::find_if(choices, [&drawn](const RandomClawConfiguration& candidate)
                                             { return (drawn -= candidate.Weight) < 0; });
    SpawnClaw({choice->ClawType, choice->ClawConfig, 0}, context);
}

void ClawSpawnerPetItem::SpawnClaw(const ClawSpawnData& spawned, IPetItemContext& context)
{
    _turnCounter = 0;
    ++_spawnedClaws;
    auto& claw = static_cast<PetClaw&>(context.GetItemFactory().Create(
        spawned.ClawType == ClawTypes::ClawObstacle ? PetItemType::ClawObstacle : PetItemType::ClawPet));
    claw.Direction = _direction; // it is seen from now on
    context.CreateItemOutsideGrid(_spawnCoord, claw);
    std::vector<int> columns = _legalPositions;
    // Columns whose path is full now are left out for this claw only; _legalPositions keeps them
    // for later ones.
    std::erase_if(columns,
                  [&](int column) { return context.GetPetGrid().Get(column, _spawnCoord.Y)->IsPathFull(); });
    claw.InitialiseClaw(context, *this, &spawned, std::move(columns), _direction);
    context.Send(claw, {PetItemOp::Spawn, _spawnCoord, this, _spawnCoord, {}});
    // The claw joins the list after this turn's activations have gone out, so its first Activation
    // comes with the next turn.
    _activeClaws.push_back(&claw);
}

} // namespace Vorsk::Switcher
