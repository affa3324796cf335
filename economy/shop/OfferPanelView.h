#pragma once

#include "economy/Rewards.h"
#include "economy/store/ProductCatalogue.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <vector>

namespace Vorsk::Shared
{

class OvrinProductViewFactory;

// The chest that stands for a product of many things.
Reward ToChest(const OvrinProduct& product);
bool IsChest(const OvrinProduct& product);

// One step of a chain of offers. Until its turn comes a lock lies over it.
class OfferPanelView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> self;
    Engine::Ref<ButtonView> buyButton;
    Engine::Ref<ButtonView> chestButton;
    Engine::Ref<Engine::Rect> rewardList;
    Engine::Ref<Engine::Text> buttonText;
    Engine::Ref<Engine::Object> lockTransform;
    Engine::Ref<Engine::ClipPlayer> animation;
    Engine::Asset<Engine::Clip> claimClip;
    Engine::Asset<Engine::Clip> unlockClip;
    Engine::Ref<Engine::ClipPlayer> lockAnimation;

    using Callback = std::function<void()>;

    // The chest's contents are shown by whoever listens to it.
    void SetupRewards(const OvrinProduct& offer, const OvrinProductViewFactory& products,
                      const Engine::Asset<Engine::Template>& rewardItem, Callback onChest);
    RewardItemView& FirstReward() const { return *_spawnedItems.front(); }

    // What a touch of the price does from here on.
    void SetBuy(Callback callback) { _buy = buyButton->AddListener(std::move(callback)); }
    void ShakeLock();
    void DisableLock() { lockTransform->SetActive(false); }

    void PlayPanelClaimAnimation() { animation->Play(claimClip); }
    void PlayPanelUnlockAnimation() { animation->Play(unlockClip); }
    void DetachAllSpawnedItems(Engine::Object& parent);
    // The things go one after the other, and the panel with them.
    Engine::Task<> PlayClaimAnimation();

private:
    std::vector<Engine::Ref<RewardItemView>> _spawnedItems;
    Engine::Connection _buy;
    Engine::Connection _chest;
};
BOOST_DESCRIBE_STRUCT(OfferPanelView, (),
                      (self, buyButton, chestButton, rewardList, buttonText, lockTransform, animation,
                       claimClip, unlockClip, lockAnimation))

} // namespace Vorsk::Shared
