#include "app/LevelScene.h"

#include "analytics/events/Meta.h"
#include "app/NextLevel.h"
#include "core/Debug.h"
#include "economy/FeatureUnlockManager.h"
#include "economy/GameToWorldContext.h"
#include "economy/ICurrencyInventory.h"
#include "economy/ILevelProgressionManager.h"
#include "economy/LifeManager.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/ErrorPopupView.h"

#include <optional>
#include <utility>

namespace Vorsk::Shared
{

LevelScene::LevelScene(Engine::Scope& app)
    : _app(app)
    , _game(app)
    , _result(std::make_shared<GameToWorldContext>())
{
}

Engine::Task<> LevelScene::PlayAsync()
{
    std::optional<Switcher::LevelData> level = co_await ReadNextLevelAsync(_app);
    if (!level || !co_await TryPlayAsync(std::move(*level)))
    {
        ReturnLife();
        _app.Get<CachedUIRoot>().Owner().FindInTree<ErrorPopupView>()->Show(
            ErrorPopupTypes::SomethingWentWrong);
    }
    co_await _app.Get<LoadingScreen>().FadeInAsync(0.15f);
    co_await _app.Get<SceneLoader>().LoadWorldAsync(_result);
}

Engine::Task<bool> LevelScene::TryPlayAsync(Switcher::LevelData level)
{
    auto& progression = _app.Get<ILevelProgressionManager>();
    _rewards.SetupRewardCalculator(level.Config->GetDifficultyFromTags());
    _rewards.CollectBaseReward(level.Config->ZandorMode);
    _won = _game.Won.Connect([this](int movesLeft) { Win(movesLeft); });
    progression.StartingNewLevel();
    co_await _app.Get<LoadingScreen>().FadeOutAsync(0.2f);
    _result->Empty = false;
    try
    {
        if (!co_await _game.PlayAsync(std::move(level)))
            progression.CurrentLevelLose();
        co_return true;
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
    if (!_result->CompletedLevel)
        progression.SetLevelStreak(progression.CachedLevelStreak());
    co_return _result->CompletedLevel;
}

// At once and not after the celebration, so that nobody loses a won level by closing the game.
void LevelScene::Win(std::int32_t movesLeft)
{
    auto& progression = _app.Get<ILevelProgressionManager>();
    progression.CurrentLevelWin();
    if (_app.Get<IFeatureUnlockManager>().HasUnlocked(FeatureId::LevelStreak, false))
        progression.SetLevelStreak(progression.LevelStreak() + 1);
    ReturnLife();
    _rewards.AddItemsToCollected(Game::CoinRewardCalculator::GameMovesToRewards(movesLeft));
    const ConsumableAmount coins(Consumable::Coin, _rewards.GetCurrentReward());
    _app.Get<ICurrencyInventory>().Deposit(coins, "level_completed");
    *_result = {
        .Empty = false, .CompletedLevel = true, .MovesLeft = movesLeft, .GatheredCurrencies = {coins}};
}

void LevelScene::ReturnLife()
{
    if (_app.Get<ICurrencyInventory>().Amount(Consumable::InfiniteLife) != 0)
        return;
    LifeManager& lives = _app.Get<LifeManager>();
    lives.SetLife(lives.Life() + 1);
    _app.Get<Dorvik::Events::Meta>().LivesChanged(lives.Life(), 1, "level_cleared");
}

} // namespace Vorsk::Shared
