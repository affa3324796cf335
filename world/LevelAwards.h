#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class CollectionManager;
struct GameToWorldContext;
class ICurrencyInventory;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class WorldEventManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EventBars;
class ForeshadowBarView;
class ForeshadowManager;
struct ForeshadowData;
class IEventIcons;
class MetaTopAreaController;
class MetaTopAreaView;
class WorldEffectSequencer;
class WorldUIController;

// Shows what a won level has brought, on its way to the bars and counters that it fills. They begin with what
// they showed before the level.
class LevelAwards
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const WorldUIController& Views;
        ForeshadowBarView& ForeshadowBar;
        const ForeshadowManager& Foreshadow;
        MetaTopAreaController& TopArea;
        EventBars& Bars;
        const IEventIcons& EventIcons;
        const MetaTopAreaView& TopAreaView;
        WorldEffectSequencer& Effects;
        Shared::CollectionManager& Collection;
        const Shared::WorldEventManager& Events;
        const Shared::IFeatureUnlockManager& Features;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::ICurrencyInventory& Inventory;
        Audio::IAudioService& Audio;
    };

    explicit LevelAwards(const Parties& parties)
        : _with(parties)
    {
    }

    // `delayOneLevel`: as it was before the level that was just won.
    void InitBars(bool delayOneLevel);

    // A paw flies to the bar that leads to the next feature, and opens that when the bar is full.
    Engine::Task<> AwardPetToken(const Shared::GameToWorldContext& context);
    Engine::Task<> VisualiseCollectEvent(const Shared::GameToWorldContext& context,
                                         const Engine::Completion<>& skip);
    Engine::Task<> VisualiseCoins(const Shared::GameToWorldContext& context,
                                  const Engine::Completion<>& skip);
    // All of it at once, for who has skipped the rest.
    Engine::Task<> QuickGameWonSequence();

private:
    void InitForeshadowData(bool delayOneLevel);
    Engine::Task<> FillForeshadowBarAsync(ForeshadowData next);

    const Parties _with;
    Engine::Connection _progressed;
    Engine::Connection _released;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
