#include "app/LevelScene.h"

#include "analytics/events/Meta.h"
#include "app/NextLevel.h"
#include "economy/FeatureUnlockManager.h"
#include "economy/GameToWorldContext.h"
#include "economy/ICurrencyInventory.h"
#include "economy/ILevelProgressionManager.h"
#include "economy/LifeManager.h"
#include "switcher/board/LevelData.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/ErrorPopupView.h"

#include <optional>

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
    auto& progression = _app.Get<ILevelProgressionManager>();
    std::optional<Switcher::LevelData> level = ReadNextLevel(_app);
    auto& loadingScreen = _app.Get<LoadingScreen>();
    if (level)
    {
        _rewards.SetupRewardCalculator(level->Config->GetDifficultyFromTags());
        _rewards.CollectBaseReward(level->Config->ZandorMode);
        _won = _game.Won.Connect([this](int movesLeft) { Win(movesLeft); });
        progression.StartingNewLevel();
        co_await loadingScreen.FadeOutAsync(0.2f);
        _result->Empty = false;
        if (!co_await _game.PlayAsync(std::move(*level)))
            progression.CurrentLevelLose();
    }
    else
    {
        ReturnLife();
        _app.Get<CachedUIRoot>().Owner().FindInTree<ErrorPopupView>()->Show(
            ErrorPopupTypes::SomethingWentWrong);
    }
    co_await loadingScreen.FadeInAsync(0.15f);
    co_await _app.Get<SceneLoader>().LoadWorldAsync(_result);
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
