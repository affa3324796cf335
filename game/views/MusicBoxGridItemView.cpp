/*
 * Plays a music box: each hit rings the box and sends a note to the collector, and a flip of the
 * item's state closes it after a short random wait. Construct must have set the collector before
 * the first hit.
 */
#include "game/views/MusicBoxGridItemView.h"

#include "core/Random.h"
#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/MusicBoxGridItem.h"

#include <chrono>

namespace Vorsk::Game
{

void MusicBoxGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                      bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& box = dynamic_cast<Switcher::MusicBoxGridItem&>(item);
    Listen(box.OnHit, [this] { PlayNote(); });
    Listen(box.OnStateFlip, [this] { Start(CloseAsync()); });
}

void MusicBoxGridItemView::PlayNote()
{
    FeelHit();
    // Stopping first lets quick hits ring from the start.
    Box->Stop();
    Box->Play("Hit");
    PlaySound(Audio::AudioEvents::BlockerMusicBox);
    _collector->SpawnItemToBeCollected(Item(), *Note);
}

// The boxes close one after the other rather than together.
Engine::Task<> MusicBoxGridItemView::CloseAsync()
{
    constexpr int longestPause = 150; // milliseconds
    // The pause is picked for each box separately, below 150 milliseconds.
    co_await Clock().DelayAsync(std::chrono::milliseconds(Core::PickIndex(Container().Random, longestPause)));
    Box->Play("Close");
}

} // namespace Vorsk::Game
