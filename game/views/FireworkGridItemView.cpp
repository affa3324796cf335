/*
 * Shows a firework box whose lamps go out hit by hit until it explodes. The item reports a hit
 * with its colour, and the view darkens one lamp of that colour, flashes the glow and shakes the
 * box. The explosion runs as a task of the board, not of the view, because it ends after the view
 * has gone.
 */
#include "game/views/FireworkGridItemView.h"

#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "switcher/items/FireworkGridItem.h"

#include <chrono>

namespace Vorsk::Game
{

namespace
{

// What one colour shows on a hit: the effect where the bulb was, and the tint of the glow.
struct Lamp
{
    ParticleView Effect;
    Engine::Color Light;
};

// Also the step between colours in Parts, so the parts must come in pairs.
constexpr int lampsOfColor = 2;

// By colour.
constexpr Lamp lamps[] = {{ParticleView::FireworkBlockerRedBulbRemove, {1, 0.6f, 0.68f}},
                          {ParticleView::FireworkBlockerBlueBulbRemove, {0.62f, 0.87f, 1}},
                          {ParticleView::FireworkBlockerGreenBulbRemove, {0.75f, 1, 0.65f}},
                          {ParticleView::FireworkBlockerYellowBulbRemove, {1, 0.93f, 0.6f}}};

// The board reacts a moment later, when the view has gone.
Engine::Task<> ExplodeAsync(const SharedViewContainer& container, Engine::Vec3f place)
{
    constexpr std::chrono::milliseconds windUp(1000);
    container.Haptics.MediumBuildupVibrationOverTime(static_cast<int>(windUp.count()));
    co_await container.GridView.Clock().DelayAsync(windUp);
    container.Audio.PlayEvent(Audio::AudioEvents::BlockerFireworksDestroy);
    for (const ParticleView effect : {ParticleView::FireworkExplosion, ParticleView::FireworkBlockerRemoved})
        container.VfxFactory.CreateAndForget(effect, place, *container.GridView.ItemsTransform);
}

} // namespace

void FireworkGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                      bool fromSim)
{
    BlockGridItemView::Initialize(item, container, fromSim);
    auto& firework = dynamic_cast<Switcher::FireworkGridItem&>(item);
    // The health is read when the hit is reported, not when the handler is linked.
    Listen(firework.OnHit, [this, &firework](Switcher::GridColor color) { OnHit(color, firework.Health()); });
    Listen(firework.OnExplode,
           [this]
           {
               GlowPicture->Tint = Engine::White;
               Box->Play("Remove");
               // The place is handed over by value, since ViewTransform can no longer be asked
               // when the wind-up of one second is over.
               GridView().Start(ExplodeAsync(Container(), ViewTransform->WorldPosition()));
           });
}

void FireworkGridItemView::OnHit(Switcher::GridColor color, int health)
{
    FeelHit();
    PlaySound(health < 1 ? Audio::AudioEvents::BlockerDestroy : Audio::AudioEvents::BlockerHit);
    SwitchLampOff(color);

    // The colour is used as an index into the four lamps, so its value must lie from 0 to 3.
    GlowPicture->Tint = lamps[static_cast<std::size_t>(color)].Light;
    // Stopped before it is played, so that a hit during the last flash gets a flash of its own.
    // The box below is treated the same way.
    Glow->Stop();
    Glow->Play();
    Box->Stop();
    Box->Play(Core::PickIndex(Container().Random, 2) == 0 ? "ShakeLeft" : "ShakeRight");
}

void FireworkGridItemView::SwitchLampOff(Switcher::GridColor color) const
{
    // Colour 2 has the parts 4 and 5. The first hit puts out 4, the next finds it dark and puts
    // out 5, and a third changes nothing.
    const int first = static_cast<int>(color) * lampsOfColor;
    for (int lamp = first; lamp < first + lampsOfColor; ++lamp)
    {
        Engine::Object& bulb = *Parts.at(static_cast<std::size_t>(lamp));
        if (!bulb.IsActiveSelf())
            continue;
        bulb.SetActive(false);
        ShowEffect(lamps[static_cast<std::size_t>(color)].Effect, bulb.WorldPosition());
        return;
    }
}

} // namespace Vorsk::Game
