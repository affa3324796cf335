#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Template.h"
#include "game/views/ModelView.h"

#include <boost/describe/class.hpp>

#include <unordered_map>

namespace Vorsk::Switcher
{
class PetCell;
class ZandorItem;
class ZandorSimulation;
struct GridCoordinate;
} // namespace Vorsk::Switcher

namespace Vorsk::Game
{

class PetItemView;
class PetSigns;
class PetViewFactory;
class PlayerPetItemView;
class SwitcherGridView;
struct SharedViewContainer;

// Draws the pet board of a level: a view for every item, for the pet and for every projectile. It hears from
// the simulation what comes and goes; the host only moves what moves by itself.
class PetBoardView : public ModelView
{
public:
    // --- Set by the scene

    Engine::Ref<SwitcherGridView> Board;              // the match-3 board below it
    Engine::Ref<Engine::Object> PetTransform;         // the pet board, with its own space
    Engine::Ref<Engine::Object> CellsTransform;       // in it, unmoved
    Engine::Ref<Engine::Object> ItemsTransform;       // the same; also for effects
    Engine::Ref<Engine::Object> ProjectilesTransform; // the same
    Engine::Ref<Engine::Object> Interface;            // a canvas for health and damage
    Engine::Ref<PetSigns> Signs;
    Engine::Asset<Engine::Template> CellTemplate;

    void Construct(PetViewFactory& factory) { _factory = &factory; }

    // --- A level

    // Makes all views. The match-3 board has its place already. What is given is used until the next call.
    Engine::Task<> InitializeAsync(Switcher::ZandorSimulation& simulation,
                                   const SharedViewContainer& container);
    void Clear();

    // Of a large item the view of the whole. None for an item without a view.
    PetItemView* GetPetItemView(const Switcher::ZandorItem& item) const;
    PlayerPetItemView* GetPlayerPetView() const;

    // What stands on the ground is drawn in front of the row above it.
    static constexpr int OrdersPerRow = 20;
    int SortOrderOfRow(int row) const;

    // Where a cell of the match-3 board is in the space of this one.
    Engine::Vec3f PlaceOfBoardCell(Switcher::GridCoordinate cell) const;

    Switcher::ZandorSimulation& Simulation() const { return *_simulation; }

private:
    using Views = std::unordered_map<const Switcher::ZandorItem*, Engine::Ref<PetItemView>>;

    void CreatePetCellViews();
    void CreatePetItemViews();
    void CreatePetItemView(Switcher::GridCoordinate coordinate, Switcher::ZandorItem& item);
    void StackInCell(PetItemView& view, const Switcher::PetCell& cell) const;
    void CreatePetProjectileView(Switcher::ZandorItem& item);

    PetViewFactory* _factory = nullptr;
    Switcher::ZandorSimulation* _simulation = nullptr;
    const SharedViewContainer* _container = nullptr;
    Views _itemViews;
    Views _projectileViews;
};
BOOST_DESCRIBE_STRUCT(PetBoardView, (),
                      (Board, PetTransform, CellsTransform, ItemsTransform, ProjectilesTransform, Interface,
                       Signs, CellTemplate))

} // namespace Vorsk::Game
