#pragma once

#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/motion/Clip.h"
#include "game/views/BlockGridItemView.h"
#include "switcher/board/GridItemType.h"

namespace Vorsk::Game
{

// A rocket that waits for its lamps to go out: two of each colour, which are its parts, in the order of the
// colours.
class FireworkGridItemView : public BlockGridItemView
{
public:
    Engine::Ref<Engine::ClipPlayer> Box;  // with the clips "ShakeLeft", "ShakeRight" and "Remove"
    Engine::Ref<Engine::ClipPlayer> Glow; // flashes in the colour of a hit
    Engine::Ref<Engine::SpriteRenderer> GlowPicture;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void OnHit(Switcher::GridColor color, int health);
    void SwitchLampOff(Switcher::GridColor color) const;
};
BOOST_DESCRIBE_STRUCT(FireworkGridItemView, (BlockGridItemView), (Box, Glow, GlowPicture))

} // namespace Vorsk::Game
