#pragma once

#include "economy/Consumables.h"
#include "economy/Rewards.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "engine/stage/Ref.h"
#include "events/WorldEvent.h"
#include "events/ladder/IRewardFlights.h"
#include "levels/FeatureId.h"
#include "switcher/board/GridItemType.h"
#include "ui/effects/CanvasEffectData.h"
#include "world/unlocks/ForeshadowConfig.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace Engine
{
class Object;
class Rect;
class Stage;
} // namespace Engine

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{
class CanvasEffectPlayer;
class EventBarView;
class LocalizationUtil;
class PlayButtonView;
class RewardIconFactory;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class ForeshadowBarView;
class MetaTopAreaController;
class MetaTopAreaView;
class NavBarView;
class WorldUIController;

// What flies over home to the counter, bar or button that it feeds. All of it is booked already: a flight
// that is missed changes no number. Places are those of the interface, in its units.
class WorldEffectSequencer final : public Shared::IRewardFlights
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        Shared::CanvasEffectPlayer& CanvasEffects;
        Audio::IAudioService& Audio;
        Core::VorskHaptics& Haptics;
        const Shared::LocalizationUtil& Texts;
        const Shared::RewardDataController& Payouts;
        const Shared::RewardIconFactory& RewardIcons;
        const ForeshadowConfig& Features;
        MetaTopAreaController& TopArea;
        const MetaTopAreaView& TopAreaView;
        const NavBarView& NavBar;
        const Shared::PlayButtonView& PlayButton;
        const WorldUIController& Views;
    };

    explicit WorldEffectSequencer(const Parties& parties);

    // Where a flight starts that is given no place: the middle of the screen.
    Engine::Vec3f StartPosition() const;

    // The counter goes up with each coin that lands. With a text size the number is shown too; 0 keeps the
    // size that the text has. Ends when the last coin has landed.
    Engine::Task<> CoinSequence(int number, int multiplier, std::optional<Engine::Vec3f> start,
                                std::optional<float> textSize);
    // A number that drifts up, after some milliseconds. Ends when it is there.
    Engine::Task<> TextSequence(int number, float fontSize, Engine::Vec3f startPosition,
                                Switcher::GridColor color, int multiplier, int tickOffset);
    Engine::Task<> TokenSequence(Engine::Ref<Engine::Rect> iconRect);
    Engine::Task<> EocTokenSequence(Engine::Ref<Engine::Rect> iconRect);
    Engine::Task<> GatheredLifeSequence(Engine::Vec3f startPos);
    Engine::Task<> AvatarSequence();
    Engine::Task<> MultiplierSequence(int multiplier);
    void SpawnParticleOnElement(Shared::CanvasParticleType type, Engine::Vec3f position,
                                Shared::CanvasParticleRenderOrder frontOrder,
                                Shared::CanvasParticleRenderOrder backOrder);

    // What a level has brought for an event.
    struct EventGain
    {
        // The bar goes from reward to reward, if it is to.
        struct Progress
        {
            std::int32_t PreviousRewardLevel;
            std::int32_t TotalCollected; // with the gain
        };

        Shared::WorldEvent Event;
        Shared::EventBarView& Bar;
        int Collected = 1;
        int Multiplier = 1;
        std::optional<Engine::Vec3f> Start = {};
        std::optional<float> TextSize = {}; // as for coins
        std::optional<Progress> Update = {};
    };
    Engine::Task<> EventSequence(EventGain gain);
    Engine::Task<> UpdateEventBar(Shared::EventBarView& progressView, Shared::WorldEvent worldEvent,
                                  std::int32_t prevRewardLevel, std::int32_t totalCollected);

    // An event's part in the quick summary. One without a bar shows nothing.
    struct EventSummary
    {
        Shared::WorldEvent Event;
        Shared::WorldEventState State;
        Engine::Ref<Shared::EventBarView> Bar;
        int Amount;
    };
    // All at once, for who has skipped the rest. Bars jump to their end and stay there.
    Engine::Task<> QuickGameWonSequence(std::vector<Shared::Reward> rewards,
                                        std::vector<EventSummary> activeEvents,
                                        std::vector<Shared::ConsumableAmount> currencies);

    // A new feature takes the screen, and goes to where it is found from now on.
    Engine::Task<> ForeshadowUnlockSequence(Shared::FeatureId dataFeatureId, ForeshadowBarView& bar);

    Engine::Task<> GiftSequence(Engine::Rect& giftRect, Engine::Rect& slotRect);
    Engine::Task<> GiftSocialBoosterSequence(Engine::Rect& giftRect);
    Engine::Task<> RetrySocialBoosterSequence(Engine::Rect& giftRect, Engine::Rect& slotRect) override;

    Engine::Task<> RewardSequence(std::vector<Engine::Ref<Shared::RewardItemView>> rewards,
                                  std::vector<Shared::ConsumableAmount> rewardData, bool noTargets,
                                  bool additionalEffects) override;
    // Icons appear at these places first; the last place serves those that have none.
    Engine::Task<> RewardSequence(std::vector<Shared::ConsumableAmount> consumable,
                                  std::vector<Engine::Vec3f> startPosition, float scale, bool useSpawnFX,
                                  bool useDelays);
    void RewardSequenceSingleItem(Engine::Vec3f startPos, const Shared::ConsumableAmount& ca);
    // Takes the icon of a mission along, by way of a point in the middle.
    Engine::Task<> RewardSequenceDailyMissionSingleItem(int index, Engine::Object& reward,
                                                        Engine::Rect& targetRect, Engine::Vec3f middlePos,
                                                        Engine::Vec3f startPos, float addedPause);

private:
    const Shared::CanvasMovingParticleData& Effect(Shared::CanvasParticleType type) const;
    Engine::Task<> WaitAsync(float seconds);
    // What an effect lacks is left out.
    void Burst(const Shared::ParticleTemplate& particle, Engine::Vec3f place,
               Shared::CanvasParticleRenderOrder order);
    void BurstAtStart(const Shared::CanvasMovingParticleData& effect, Engine::Vec3f place);
    void BurstAtEnd(const Shared::CanvasMovingParticleData& effect, Engine::Vec3f place);

    void LandCoin(int worth, Engine::Vec3f place);

    // Where a reward is kept, or used.
    Engine::Rect& PlaceOf(Shared::Consumable consumable) const;
    Shared::RewardItemView& SpawnReward(const Shared::ConsumableAmount& amount, Engine::Vec3f place,
                                        float scale, Shared::CanvasParticleRenderOrder order);
    void SendReward(Shared::RewardItemView& view, const Shared::ConsumableAmount& amount);

    // Where a new feature is found, with the object that takes notice, if there is one.
    struct FeaturePlace
    {
        Engine::Vec3f Position;
        Engine::Ref<Engine::Object> Target = {};
    };
    std::optional<FeaturePlace> PlaceOf(ForeshadowTargets target) const;

    Engine::Task<> FlyGiftAsync(Shared::CanvasParticleType type, Engine::Vec3f from, Engine::Rect& slot,
                                float seconds, std::optional<float> endScale);

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
