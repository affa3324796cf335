#include "game/views/EffectPreWarm.h"

#include "game/views/VfxFactory.h"

#include <algorithm>

namespace Vorsk::Game
{

void PreWarmEffects(VfxFactory& factory, const ReadyEffects& effects,
                    std::span<const Switcher::GridItemTypeColor> items)
{
    const auto make = [&factory](const EffectAmounts& amounts)
    {
        for (const auto& [name, amount] : amounts)
            factory.PreWarm(ParticleViewOf(name), amount);
    };
    make(effects.Always);
    for (const ItemEffects& each : effects.ForItems)
        if (std::ranges::find(items, Switcher::GridItemTypeColor{each.Type, each.Color}) != items.end())
            make(each.Effects);
}

} // namespace Vorsk::Game
