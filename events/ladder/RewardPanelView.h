#pragma once

#include "core/SerializedDictionary.h"
#include "economy/Rewards.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Timeline.h"
#include "online/EventId.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

namespace Vorsk::Shared
{

class CanvasEffectPlayer;
class IRewardFlights;
class WorldInputToggler;

// How rewards are handed out: those in the chest come out of it, the others stand beside it.
struct RewardPanelContents
{
    // What the feeding event has for those who have won all of it.
    static constexpr std::int32_t MaxedOutTier = -2;

    RewardPanelContents(const std::vector<Reward>& rewards, std::optional<Online::EventId> event);

    std::int32_t ChestTier = -1; // below 0 there is no chest
    std::vector<ConsumableAmount> InChest;
    std::vector<ConsumableAmount> Plain;
};

// Shows what the player has got, over the whole screen. A tap sends it to the counters that it belongs to:
// events/RewardPanel. All of it is in the wallet already.
class RewardPanelView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> container;            // around plain rewards
    Engine::Ref<Engine::Object> layoutGroup;          // or a row of them, when there are few
    Engine::Ref<Engine::Object> chestRewardContainer; // around those from the chest
    Engine::Asset<Engine::Template> itemTemplate;
    std::vector<Engine::Ref<Engine::Rect>> availableSpawnPoints;
    Engine::Ref<ButtonView> fullButton;
    Core::SerializedDictionary<Online::EventId, Engine::Ref<Engine::Object>> decorations;
    Engine::Ref<Engine::Object> endlessOffer;
    Engine::Ref<Engine::ClipPlayer> animation;            // out; calls HideDone
    std::array<Engine::Ref<Engine::Image>, 3> chestIcons; // closed, squashed, open
    Engine::Ref<Engine::TimelinePlayer> playableDirector; // in; calls RewardPanelReady
    Engine::Ref<Engine::ClipPlayer> chestOpenAnimation;   // by itself; calls OnChestOpen
    Engine::Ref<Engine::ClipPlayer> maxedOutOpenAnimation;
    Engine::Ref<Engine::Object> maxOutRewardItem; // around the reward

    // Both end when the rewards have flown away. What was bought vanishes where it is.
    Engine::Task<> StartGenericHandoutPanel(std::vector<Reward> rewards);
    Engine::Task<> StartEventHandoutPanel(std::vector<Reward> rewards, Online::EventId eventId);

    void Construct(const RewardIconFactory& icons, const UISpriteLookup& sprites, IRewardFlights& flights,
                   CanvasEffectPlayer& effects, Audio::IAudioService& audioService,
                   Core::VorskHaptics& haptics, WorldInputToggler& toggler)
    {
        _icons = &icons;
        _sprites = &sprites;
        _flights = &flights;
        _effects = &effects;
        _audioService = &audioService;
        _haptics = &haptics;
        _toggler = &toggler;
    }
    void OnCreate() override;

private:
    struct Item
    {
        Engine::Ref<RewardItemView> View;
        ConsumableAmount Amount;
    };

    Engine::Task<> HandOutAsync(std::vector<Reward> rewards, std::optional<Online::EventId> event);
    void Decorate(std::optional<Online::EventId> event);
    void Spawn(const RewardPanelContents& contents);
    void RewardPanelReady();
    void OnChestOpen();
    Engine::Task<> ShowChestContent();
    Engine::Task<> DeliverRewards(bool noTargets);
    void HideDone();

    const RewardIconFactory* _icons = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    IRewardFlights* _flights = nullptr;
    CanvasEffectPlayer* _effects = nullptr;
    Audio::IAudioService* _audioService = nullptr;
    Core::VorskHaptics* _haptics = nullptr;
    WorldInputToggler* _toggler = nullptr;
    std::int32_t _chestTier = -1;
    std::vector<Item> _spawnedItems;
    std::vector<Item> _chestSpawnedItems;
    std::array<Engine::Connection, 3> _calls;
    Engine::TaskScope _reveal;
};
BOOST_DESCRIBE_STRUCT(RewardPanelView, (),
                      (container, layoutGroup, chestRewardContainer, itemTemplate, availableSpawnPoints,
                       fullButton, decorations, endlessOffer, animation, chestIcons, playableDirector,
                       chestOpenAnimation, maxedOutOpenAnimation, maxOutRewardItem))

} // namespace Vorsk::Shared
