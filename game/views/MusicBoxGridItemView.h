#pragma once

#include "engine/stage/motion/Clip.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "game/views/GridItemView.h"

namespace Vorsk::Game
{

// Sends a note to the goal with every hit, and closes with all others once the tune is complete.
class MusicBoxGridItemView : public GridItemView
{
public:
    Engine::Ref<Engine::ClipPlayer> Box; // with the clips "Hit" and "Close"
    Engine::Ref<Engine::Object> Note;    // what flies; it never shows on the board itself

    void Construct(CoinSwitcherSpawnHandle& collector) { _collector = &collector; }
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override { Wobble(); }

private:
    void PlayNote();
    Engine::Task<> CloseAsync();

    CoinSwitcherSpawnHandle* _collector = nullptr;
};
BOOST_DESCRIBE_STRUCT(MusicBoxGridItemView, (GridItemView), (Box, Note))

} // namespace Vorsk::Game
