#include "game/petviews/LockObstaclePetItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/motion/Clip.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/LockObstaclePetItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Game
{

void LockObstaclePetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& lock = dynamic_cast<Switcher::LockObstaclePetItem&>(item);
    Listen(lock.OnHit, [this] { OnAbsorb(); });
    Listen(lock.OnFloorHit, [this] { OnFloorHit(); });
    Listen(lock.OnKill, [this] { Start(OpenAsync()); });
}

// It shakes its head: only the key helps.
void LockObstaclePetItemView::OnAbsorb()
{
    if (_killSequenceStarted)
        return;
    ShowEffect(ParticleView::ShieldBlock);
    Owner().Get<Engine::ClipPlayer>().Play("Refuse");
}

void LockObstaclePetItemView::OnFloorHit()
{
    Key->SetActive(false);
    Owner().Get<Engine::ClipPlayer>().Play("KeyDrops");
}

Engine::Task<> LockObstaclePetItemView::OpenAsync()
{
    constexpr int ticksToOpen = 16;
    constexpr float strength = 1.5f;
    _killSequenceStarted = true;
    FeelHit();
    Key->SetActive(true);
    co_await Container().GridView.Simulation().WaitForTicks(ticksToOpen);
    if (const auto burst = ShowEffect(ParticleView::PetBoxHit))
        burst->Owner().LocalScale = burst->Owner().LocalScale * strength;
    ShowEffect(ParticleView::PetObjectRemovalEffect);
    OnKill();
}

} // namespace Vorsk::Game
