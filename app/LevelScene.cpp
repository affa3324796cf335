#include "app/LevelScene.h"

#include "analytics/events/Meta.h"
#include "core/Debug.h"
#include "economy/FeatureUnlockManager.h"
#include "economy/GameToWorldContext.h"
#include "economy/ICurrencyInventory.h"
#include "economy/ILevelProgressionManager.h"
#include "economy/LevelDataLoader.h"
#include "economy/LifeManager.h"
#include "switcher/board/LevelData.h"
#include "ui/loading/LoadingScreen.h"

#include <optional>

namespace Vorsk::Shared
{

namespace
{

// Nothing when there is no such level, or none that can be played.
std::optional<Switcher::LevelData> ReadNextLevel(Engine::Scope& app)
{
    try
    {
        const std::int32_t level = app.Get<ILevelProgressionManager>().CalculateCurrentLevel();
        if (auto data = app.Get<LevelDataLoader>().LoadFromProgression(level))
            return data;
        Debug::LogError("There is no file for level " + std::to_string(level));
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
    return {};
}

} // namespace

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
        ReturnLife();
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
