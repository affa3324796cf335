#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"
#include "levels/start/LifeBarView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class CanvasEffectPlayer;
class ICurrencyInventory;
class LifeManager;
class SocialScreenSlotView;

// The player's lives, while he takes one that a friend has left: friends/LivesPanel.
class SocialLivesPanelView : public Engine::Component
{
public:
    Engine::Ref<LifeBarView> lifeBarView;
    Engine::Ref<Engine::Rect> heartIconTransform;
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> showClip;
    Engine::Asset<Engine::Clip> hideClip;

    // A heart flies here from a friend's window. It takes the longer the farther that is, up to the distance
    // of the other window. The panel goes with the last heart.
    void TriggerExtraLifeGainedAnimation(SocialScreenSlotView& from, const SocialScreenSlotView& farthest);

    void Construct(CanvasEffectPlayer& effects, const ICurrencyInventory& inventory, const LifeManager& lives)
    {
        _effects = &effects;
        _inventory = &inventory;
        _lives = &lives;
    }

private:
    Engine::Task<> FlyAsync(SocialScreenSlotView& from, const SocialScreenSlotView& farthest);
    Engine::Task<> Show();
    Engine::Task<> Hide();
    void ShowLives();
    void IncrementLives();

    CanvasEffectPlayer* _effects = nullptr;
    const ICurrencyInventory* _inventory = nullptr;
    const LifeManager* _lives = nullptr;
    int _incomingLives = 0;
};
BOOST_DESCRIBE_STRUCT(SocialLivesPanelView, (),
                      (lifeBarView, heartIconTransform, animator, showClip, hideClip))

} // namespace Vorsk::Shared
