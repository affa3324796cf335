#include "life/ShownNumbers.h"

#include "app/PlayedGame.h"
#include "core/KeyValueStore.h"
#include "economy/ICurrencyInventory.h"
#include "engine/base/Record.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayPopupController.h"
#include "online/ISignInService.h"
#include "online/ProgressRecords.h"
#include "people/SaveLureManager.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/yard/HomeScreenView.h"

namespace Vorsk::Tests
{

using namespace Shared;
using Online::EventId;

namespace
{

class Comparison
{
public:
    explicit Comparison(PlayedGame& game)
        : _game(game)
        , _home(game.Home())
    {
    }

    std::string Run()
    {
        CompareCounters();
        CompareEvents();
        if (!_events.IsParticipating(EventId::EndOfContent))
        {
            if (IsProgressKnown())
                CompareNextFeature();
            CompareYard();
        }
        return _faults;
    }

private:
    void Compare(const std::string& what, const std::string& shown, const std::string& real)
    {
        if (shown != real)
            _faults += "Home shows " + shown + " instead of " + real + " as " + what + ". ";
    }
    void Compare(const std::string& what, std::int64_t shown, std::int64_t real)
    {
        Compare(what, std::to_string(shown), std::to_string(real));
    }

    void CompareCounters()
    {
        Compare("coins", _home.Coins.GetLastSetAmount(),
                _game.Get<ICurrencyInventory>().Amount(Consumable::Coin));
        if (const auto& lives = _game.Get<LifeManager>(); !lives.InfiniteLives)
            Compare("lives", _home.Lives.amount->Content, std::to_string(lives.Life()));
        Compare("multiplier", _home.Services.Get<World::HomeScreenView>().ShownMultiplier(),
                _game.Get<PlayPopupController>().CollectMultiplier(1));
    }

    // A clock that is set lets two run at once that share a bar.
    void CompareEvents()
    {
        if (_events.IsParticipating(EventId::HatOfPossibility) && _events.IsParticipating(EventId::BombBlast))
            return;
        for (const auto& participation : _events.GetParticipation())
        {
            const EventId id = participation.WorldEventId;
            const auto state = _events.GetWorldEventState(id);
            const auto* bar = _home.Services.Get<World::WorldUIController>().QueryEventView(id);
            if (state && !state->Finished() && bar && bar->barText && bar->Owner().IsActive())
                Compare("progress of event " + std::to_string(static_cast<int>(id)), bar->barText->Content,
                        std::to_string(state->NumCollected()) + "/" + std::to_string(state->CurrentTarget()));
        }
    }

    // Right after a change of the account, the old home stays open until the server tells the new one's
    // progress.
    bool IsProgressKnown() const
    {
        const auto& preferences = _game.Get<Core::IKeyValueStore>();
        return _game.Get<Online::ISignInService>().UserId() == 0 ||
               preferences.GetInt(Engine::FullTypeName<Online::LevelProgression>() + "-hasMetServer", 0) == 1;
    }

    // The bar stays full when the last one has opened.
    void CompareNextFeature()
    {
        const auto& bar = _home.Services.Get<World::ForeshadowBarView>();
        const auto next = _home.Services.Get<World::ForeshadowManager>().CalculateCurrentFeature(false);
        if (next && bar.Owner().IsActive() && !_game.Get<ILevelProgressionManager>().EndOfContent())
            Compare("way to the next feature", bar.barLabel->Content,
                    std::to_string(next->CurrentProgress) + "/" + std::to_string(next->MaxProgress));
    }

    void CompareYard()
    {
        if (_game.Get<IFeatureUnlockManager>().HasUnlocked(FeatureId::NurtureEvent, false))
            Compare("golden hearts", _home.Services.Get<World::MetaTopAreaController>().GoldenHeartActive(),
                    _game.Get<SaveLureManager>().IsYardFull());
    }

    PlayedGame& _game;
    const HomeParts _home;
    const WorldEventManager& _events = _game.Get<WorldEventManager>();
    std::string _faults;
};

} // namespace

std::string FindWrongNumbers(PlayedGame& game)
{
    return Comparison(game).Run();
}

} // namespace Vorsk::Tests
