#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/LevelData.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetInputHandler.h"
#include "switcher/petboard/PetItemManager.h"
#include "switcher/petboard/PlayerPetManager.h"
#include "switcher/petboard/ProjectileManager.h"
#include "switcher/petboard/ZandorSpecialItemHandler.h"
#include "switcher/simulation/IPetBoard.h"

#include <string>
#include <vector>

namespace Vorsk::Switcher
{

// What a pet board is built on. Whoever builds it keeps these alive and may go on using them.
struct ZandorSimulationParts
{
    PetGrid& Grid;
    PetItemFactory& Items;
    Core::RandomSource& Random; // shared with the match-3 board
    const ZandorSimulationSettings& Settings;
    const Switcher::MetaSettings& MetaSettings;
    Engine::FrameClock& FrameClock;
    ZandorModeType PetModeType = ZandorModeType::Save;
    int PetModeTheme = 0; // of that mode
    bool IsEndOfContent = false;
};

struct PetItemTypeColor
{
    PetItemType Type = PetItemType::None;
    GridColor Color = GridColor::None;
    auto operator<=>(const PetItemTypeColor&) const = default;
    std::string ToString() const;
};

// The pet board of a rescue or lure level. Every piece that leaves the match-3 board fires a projectile into
// it, every move gives it a turn, and the pet walks whenever the way is free.
//
// A tick: projectiles, the pet, the turn, waits.
class ZandorSimulation final : public IPetBoard, public IPetItemContext
{
public:
    explicit ZandorSimulation(const ZandorSimulationParts& parts);

    // --- What the match-3 board tells

    void Tick(FixedTime time) override;
    void PieceRemoved(GridCoordinate coordinate, GridColor color, bool intent) override;
    void OnPlayerInput() override { _input.OnPlayerInput(); }
    IPetInteractionContext& GetInteractionContext() override { return _specialItems; }
    bool IsIdleIgnorePending() const override;
    void SetPetSortOrder(int order) override { _pet.PlayerPet().SetSortOrder.Raise(order); }

    // Once, when the level has started.
    Engine::Task<> PostStartInvoke();

    // For scripted moves: books something for the pet's turn to wait for, and lets it arrive.
    void TestRegisterIntent() { _input.RegisterIntentItem(_pet.PlayerPet()); }
    void TestClearIntent()
    {
        _input.TestClearIntent();
        _input.OnLastMoveOver(); // nor will anything else be sent
    }

    // Nothing moves, and nothing will before the player's next move.
    bool IsIdle() const;

    // Everything that the board shows at the start.
    std::vector<PetItemTypeColor> GetUniqueItemsUsed() const;

    PlayerPetManager& GetPlayerPetManager() { return _pet; }
    ProjectileManager& GetProjectileManager() { return _projectiles; }
    PetInputHandler& GetPetInputHandler() { return _input; }

    // --- What the pet board tells

    Engine::Event<GridCoordinate, ZandorItem&> PetItemCreated;
    Engine::Event<Engine::Vec2f, ZandorItem&> ProjectileCreated;
    Engine::Event<ZandorItem&> RemovePetProjectile;
    Engine::Event<> PetMarkedForActivationChanged;
    Engine::Event<> OnIdle; // the board has come to rest

    // --- What its items may do

    void RemoveItemFromGrid(ZandorItem& item) override { _items.RemoveItemFromGrid(item); }
    void CreateItemInGrid(GridCoordinate coordinate, ZandorItem& item) override;
    void CreateItemOutsideGrid(GridCoordinate coordinate, ZandorItem& item) override;
    void AddItemToGrid(GridCoordinate coordinate, ZandorItem& item) override;
    void RemoveAndMoveToPositionInGrid(GridCoordinate coordinate, ZandorItem& item) override;
    TickWaits::Wait WaitForTicks(int ticks) override;
    TickWaits::Wait WaitFor(float seconds) override;
    Engine::Task<> WaitUntil(std::function<bool()> condition) override;
    void OnSpawnSwitcherItem(GridItemType type, GridCoordinate from, int ticks, OperationData data) override;
    void OnSpawnSwitcherItems(GridItemType type, GridCoordinate center, Engine::Vec2f shape) override;
    GridCoordinate OnGetSafeAreaForSpawnInSwitcher(GridCoordinate start, GridItemType layer,
                                                   Engine::Vec2f width, Engine::Vec2f height) override;
    std::vector<GridCoordinate> OnGetSafeAreaForIceInSwitcher(GridCoordinate start) override;
    void MarkedForActivationChange() override { PetMarkedForActivationChanged.Raise(); }
    ZandorModeType PetModeType() const override { return _parts.PetModeType; }
    int PetModeTheme() const { return _parts.PetModeTheme; }
    bool IsEndOfContent() const override { return _parts.IsEndOfContent; }
    PetGrid& GetPetGrid() override { return _parts.Grid; }
    PetItemManager& GetPetItemManager() override { return _items; }
    PetItemFactory& GetItemFactory() override { return _parts.Items; }
    const ZandorSimulationSettings& GetSettings() const override { return _parts.Settings; }
    const MetaSettings& GetMetaSettings() const override { return _parts.MetaSettings; }
    Core::RandomSource& GetRandom() override { return _parts.Random; }
    Engine::FrameClock& GetFrameClock() override { return _parts.FrameClock; }

private:
    Engine::TaskScope& GetTasks() override { return _tasks; }

    ZandorSimulationParts _parts;
    int _tickCount = 0;
    TickWaits _waits;
    bool _isIdle = false;

    PetItemManager _items;
    PlayerPetManager _pet;
    ZandorSpecialItemHandler _specialItems;
    ProjectileManager _projectiles;
    PetInputHandler _input;

    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Switcher
