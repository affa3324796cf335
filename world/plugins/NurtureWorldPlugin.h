#pragma once

#include "engine/stage/Component.h"
#include "people/SaveLureData.h"
#include "world/plugins/IWorldPlugin.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{
class CollectionManager;
struct CollectData;
class EndOfContentManager;
class IFeatureUnlockManager;
class IUserProfileManager;
class LazyPrefabLoader;
class NurtureYard;
class SaveLureManager;
class WorldEventManager;
class WorldInputToggler;
struct YardGain;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EventBars;
class HomeLessons;
class HomeView;
class LuredPet;
class MetaTopAreaController;
class NurtureVisuals;
class ThankYouCardController;
class WorldEffectSequencer;
class WorldPluginManager;
class WorldUIController;
class YardPets;

// The yard fills with pets that won levels have brought. Each comes to the bowl, eats a portion with every
// further win, and takes its place when it has finished. What has happened is booked already, and told by
// CollectionManager: this shows it.
class NurtureWorldPlugin : public Engine::Component, public IWorldPlugin
{
public:
    struct Parties
    {
        WorldPluginManager& Plugins;
        EventBars& Bars;
        HomeView& Yard;
        YardPets& Pets;
        LuredPet& OwnPet;
        NurtureVisuals& Feeding;
        MetaTopAreaController& TopArea;
        const WorldUIController& Views;
        HomeLessons& Lessons;
        WorldEffectSequencer& Effects;
        Shared::LazyPrefabLoader& Popups;
        ThankYouCardController& Thanks;
        Shared::WorldInputToggler& Input;
        const Shared::CollectionManager& Collection;
        Shared::SaveLureManager& SaveLure;
        Shared::NurtureYard& NurtureYard;
        Shared::WorldEventManager& Events;
        const Shared::EndOfContentManager& EndOfContent;
        const Shared::IFeatureUnlockManager& Features;
        Shared::IUserProfileManager& Profiles;
    };

    // Shows the yard as it was before the level, at once: OnUpdate waits for events that need the server.
    Engine::Task<> Configure(Shared::Online::PluginConfig pluginConfig) override;
    Engine::Task<> OnEventHandout(const Shared::GameToWorldContext& level,
                                  Engine::Completion<>& skip) override;
    Engine::Task<> OnPostEventHandout(const Shared::GameToWorldContext& level) override;

    void Construct(const Parties& parties) { _with = &parties; }

private:
    const Shared::YardGain& Gain() const;
    // The bowl comes with a lesson, after the level in which the event opens.
    bool TeachesNow() const;
    bool HasFed() const;
    std::int64_t OwnerOf(const Shared::CollectedPet& pet) const;

    // They wait to take their leave.
    std::vector<std::int64_t> FormerGuests() const;

    void SetUpYard();
    void SetUpBowl();
    void PlaceGuests();

    Engine::Task<> WelcomeAsync(const Shared::CollectedPet& pet, Engine::Completion<>& skip);
    Engine::Task<> CreditMealAsync(const Shared::CollectData& meal, const Engine::Completion<>& skip);
    Engine::Task<> TakePlaceAsync(Shared::CollectedPet pet);
    Engine::Task<> TeachAsync();
    Engine::Task<> ExplainFirstMealAsync();
    // A new one has begun. Whose pets have eaten up thank the player.
    Engine::Task<> EndRoundAsync();
    void SendGuestsHome();
    // Once a round with a popup.
    Engine::Task<> CelebrateFullYardAsync();

    const Parties* _with = nullptr;
};
BOOST_DESCRIBE_STRUCT(NurtureWorldPlugin, (), ())

} // namespace Vorsk::World
