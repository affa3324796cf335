/*
 * Fills the factory with effects before a level needs them. Each of the two entry points first
 * makes its fixed set and then the sets that belong to the items of the level, one for the main
 * board and one for the pet board.
 */
#include "game/views/EffectPreWarm.h"

#include "game/views/VfxFactory.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <algorithm>

namespace Vorsk::Game
{

namespace
{

void Make(VfxFactory& factory, const EffectAmounts& amounts)
{
    for (const auto& [name, amount] : amounts)
        factory.PreWarm(ParticleViewOf(name), amount);
}

// Type and colour must both match, so an entry without a colour serves only items listed without
// one. An entry counts once, however often its item occurs.
template <class ItemEffects, class TypeColor>
void MakeForItems(VfxFactory& factory, const std::vector<ItemEffects>& effects,
                  std::span<const TypeColor> items)
{
    for (const ItemEffects& each : effects)
        if (std::ranges::find(items, TypeColor{each.Type, each.Color}) != items.end())
            Make(factory, each.Effects);
}

} // namespace

void PreWarmEffects(VfxFactory& factory, const ReadyEffects& effects,
                    std::span<const Switcher::GridItemTypeColor> items)
{
    Make(factory, effects.Always);
    MakeForItems(factory, effects.ForItems, items);
}

void PreWarmPetEffects(VfxFactory& factory, const ReadyEffects& effects,
                       std::span<const Switcher::PetItemTypeColor> items)
{
    Make(factory, effects.WithPetBoard);
    MakeForItems(factory, effects.ForPetItems, items);
}

} // namespace Vorsk::Game
