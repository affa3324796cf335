#pragma once

#include <span>

namespace Vorsk::Switcher
{
struct GridItemTypeColor;
}

namespace Vorsk::Game
{

class VfxFactory;

// Makes the effects that a level with these items will show most, so that none has to be made in a busy
// moment.
void PreWarmEffects(VfxFactory& effects, std::span<const Switcher::GridItemTypeColor> items);

} // namespace Vorsk::Game
