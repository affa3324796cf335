#pragma once

#include "economy/Consumables.h"
#include "economy/Rewards.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "levels/FeatureId.h"
#include "online/EventId.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace Vorsk::Switcher
{
struct LevelData;
}

namespace Vorsk::Shared
{
class PetView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

struct HomeViewMapper;

// The home screen: the yard with its pets, and the interface in front of it.
class HomeScreenController final
{
public:
    struct Parties;

    explicit HomeScreenController(const Parties& parties);
    ~HomeScreenController();

    // Somebody wants to see a player's card.
    Engine::Event<const Shared::Online::UserProfile&> OnProfileClicked;

    // Once, when all views are there.
    void Start();

    void SetUpPlayButton();
    // Coming back from a won level, the medals of the show are counted.
    void ToggleHomeUI(bool toggle, bool animate, bool contextCompletedLevel);
    // Ends with the last such change.
    Engine::Task<> UIAnimatingTask() const;
    void ToggleNormalUI();
    void ToggleEndOfContentVisuals();
    Engine::Task<> PlayEndOfContentTransition();
    Engine::Task<> PlayFromEocToHomeTransition();
    // The house of a new pet unpacks itself.
    Engine::Task<> UnlockHome() { return _tasks.Run(UnlockHomeAsync()); }
    // All that a level brought, at once.
    Engine::Task<> QuickGameWonSequence(std::vector<Shared::Reward> rewards,
                                        Engine::OrderedMap<Shared::Online::EventId, int> collectables,
                                        std::vector<Shared::ConsumableAmount> currencies);
    void TriggerForeshadowBarGlow(bool trigger);
    void ShowEventIconOnFeatureUnlock(Shared::FeatureId id);

    // Pets on their ways: YardPetFlows.cpp.
    Engine::Task<> HandlePlayerPetLured(Shared::Online::UserProfile by)
    {
        return _tasks.Run(LureAsync(std::move(by)));
    }
    // Whether somebody has lured the pet while the player was away.
    Engine::Task<> UpdateSaveLureState() { return _tasks.Run(UpdateSaveLureAsync()); }
    Engine::Task<> PlayerPetSavedAnimation();
    void PlayerPetSavedInstant();
    // Who has the player's pet.
    void ShowGrolter(std::int64_t userId, bool animate);
    void HideGrolter();
    void SetupViewForCollectedPet(std::int64_t userId);
    void HandlePetClicked(std::int64_t userId);
    // On the screen, in pixels. Nothing when the pet isn't in the yard.
    std::optional<Engine::Vec3f> TryGetViewPositionFromId(std::int64_t userId) const;
    Engine::Task<> NonPlayerPetArrivedAnimation(Shared::Online::UserProfile owner);
    Engine::Task<> NonPlayerPetLeave(std::int64_t userId, Shared::Online::PetType type,
                                     bool endOfContentLure);
    Engine::Task<> ShowPetPlatforms(bool animate);
    void PlayPetHappyAnimation(std::int64_t userId, std::function<void(std::int64_t)> callback);
    void TriggerPetHappyAnimationAll(std::int64_t ignorePetId);
    Engine::Task<> GatheredHeartAnimation();

    // The bowl at which visitors eat: NurtureVisuals.cpp.
    void SetNurtureMode();
    void SetNurtureBowlPet(std::int64_t userId, int previousFoodAmount, int foodAmount);
    Engine::Task<> RunBowlIntro(Shared::Online::PetType petType);
    // Until it has been seen, or is skipped.
    Engine::Task<> PlayNurture(const Engine::Completion<>* skipped = nullptr);
    // Waits until the bowl is empty.
    Engine::Task<> StopNurture();
    Engine::Task<> NurtureTriggerPetRunIn(std::int64_t finishedPetUserId);
    Engine::Vec3f GetNurturePetPosition() const;
    void HideNurtureBowl();
    void SetHomePetToNurtureStartPoint();
    Engine::Task<> TriggerNurtureTutorial();
    Engine::Task<> TriggerNurtureFirstFeedingPopup();
    void HandleNurturePetClicked(std::int64_t userId, Shared::PetView& pet);

private:
    void UpdateProgression();
    void CurrencyChanged(Shared::Consumable consumable, std::int32_t amount);
    void ToggleHomeTransitionVisuals();
    void ToggleEndOfContentTransitionVisuals();
    const HomeViewMapper& GetPetRoot() const;
    Engine::Task<> UnlockHomeAsync();
    Engine::Task<> LureAsync(Shared::Online::UserProfile by);
    Engine::Task<> UpdateSaveLureAsync();

    const Parties& _with;
    std::shared_ptr<Engine::Completion<>> _uiAnimating;
    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
