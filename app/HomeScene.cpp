#include "app/HomeScene.h"

#include "analytics/events/Meta.h"
#include "app/HomeView.h"
#include "app/NextLevel.h"
#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "economy/ILevelProgressionManager.h"
#include "economy/LevelContextConfigurator.h"
#include "economy/LifeManager.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Stage.h"
#include "game/AudioBanks.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/views/CountdownText.h"

#include <chrono>
#include <string>

namespace Vorsk::Shared
{

HomeScene::HomeScene(Engine::Scope& app)
    : _app(app)
    , _home(app.Get<Engine::Stage>().Instantiate(
          *app.Get<Engine::Assets>().Get<Engine::Template>("home/Home"), app.Get<Engine::Stage>().Root()))
    , _view(*_home.Find<HomeView>())
{
}

HomeScene::~HomeScene()
{
    _home.Destroy();
}

void HomeScene::Start()
{
    TakeUpNextLevel();
    _view.ShowLevel(_app.Get<ILevelProgressionManager>().CalculateCurrentLevel());
    _connections = {_app.Get<LifeManager>().OnLifeChanged.Connect([this] { ShowWhatIsOwned(); }),
                    _app.Get<ICurrencyInventory>().CurrencyChanged.Connect(
                        [this](Consumable, std::int32_t, std::int32_t) { ShowWhatIsOwned(); }),
                    _view.Play->Clicked.Connect(
                        [this]
                        {
                            if (!_isLeaving)
                                _tasks.Start(PlayLevelAsync());
                        })};
    _tasks.Start(_app.Get<LoadingScreen>().FadeOutAsync(0.25f));
    _tasks.Start(CountDownAsync());
    _tasks.Start(PlayMusicAsync());
}

Engine::Task<> HomeScene::CountDownAsync()
{
    while (true)
    {
        _app.Get<LifeManager>().CheckGenerateLife();
        ShowWhatIsOwned();
        co_await _app.Get<Engine::Stage>().Clock.DelayAsync(std::chrono::seconds(1));
    }
}

Engine::Task<> HomeScene::PlayMusicAsync()
{
    auto& audio = _app.Get<Audio::IAudioService>();
    co_await Game::AddBankAsync(_app.Get<Audio::AudioBankLoader>(), audio, "World");
    audio.PlayEvent(Audio::AudioEvents::WorldMusic);
}

// The pet's own board has no pictures yet, so its levels can't be played.
void HomeScene::TakeUpNextLevel()
{
    auto& progression = _app.Get<ILevelProgressionManager>();
    for (auto level = ReadNextLevel(_app); level && level->Config->ZandorMode; level = ReadNextLevel(_app))
        progression.SetCurrentLevel(progression.CurrentLevel() + 1);
}

void HomeScene::ShowWhatIsOwned()
{
    const LifeManager& lives = _app.Get<LifeManager>();
    const LocalizationUtil& texts = _app.Get<LocalizationUtil>();
    if (lives.InfiniteLives)
        _view.ShowLives({}, texts.GetSharedString("LifeCounter_GoldenHeart"));
    else
        _view.ShowLives(std::to_string(lives.Life()),
                        lives.HasMaxLives() ? texts.GetSharedString("LifeCounter_Full")
                                            : FormatTimeSpan(lives.RemainingRegenTime(), "m:ss"));
    _view.ShowCoins(_app.Get<ICurrencyInventory>().Amount(Consumable::Coin));
}

Engine::Task<> HomeScene::PlayLevelAsync()
{
    LifeManager& lives = _app.Get<LifeManager>();
    if (!lives.TakeLife())
    {
        _view.PointAtLives();
        co_return;
    }
    _isLeaving = true;
    _app.Get<Dorvik::Events::Meta>().LivesChanged(lives.Life(), -1, "level_start");
    const auto context = std::make_shared<WorldToGameContext>();
    auto& loadingScreen = _app.Get<LoadingScreen>();
    if (const auto level = ReadNextLevel(_app))
    {
        co_await _app.Get<LevelContextConfigurator>().Config(*context);
        loadingScreen.SetLevelType(level->Config->ZandorMode, true, level->Config->GetDifficultyFromTags());
    }
    co_await loadingScreen.FadeInAsync(0.15f, 0.7f);
    co_await _app.Get<SceneLoader>().LoadGameAsync(context);
}

} // namespace Vorsk::Shared
