/*
 * Runs levels one after another in a coroutine. PlayAsync reads the level file for the current
 * number, plays it in a fresh GameScene and moves the number on after a win, so winning with
 * 1.json leads to 2.json. Files that can't be read are logged and replaced by the default level.
 */
#include "game/LevelFlow.h"

#include "core/Debug.h"
#include "engine/base/Files.h"
#include "game/DefaultLevel.h"
#include "game/GameScene.h"
#include "switcher/board/LevelData.h"

#include <string>
#include <utility>

namespace Vorsk::Game
{

// MemoryPreferences is the first base, so it is ready when GameStage receives it as its
// preferences.
LevelFlow::LevelFlow(const std::filesystem::path& content, int seed, Engine::SoundTarget sound)
    : GameStage(content, *this, sound)
    , _random(seed)
    , _services(
          [this](Engine::ContainerBuilder& builder)
          {
              Install(builder);
              builder.Instance(World);
              builder.Instance(_progression).As<Shared::ILevelProgressionManager>();
              builder.Instance(_features).As<Shared::IFeatureUnlockManager>();
              builder.Instance(_application).As<Engine::IApplication>();
              builder.Instance(_random).As<Core::RandomSource>();
          })
{
}

LevelFlow::~LevelFlow() = default;

void LevelFlow::Start(int level)
{
    // The old coroutine must end before the scene it is playing in is destroyed.
    _tasks.End();
    _scene = nullptr;
    _progression.SetCurrentLevel(level);
    _tasks.Start(PlayAsync());
}

Switcher::LevelData LevelFlow::ReadLevel() const
{
    const std::filesystem::path file = Content() / "levels" / (std::to_string(LevelNumber()) + ".json");
    try
    {
        if (const auto text = Engine::ReadFile(file))
            return Switcher::ReadLevel(*text);
        Debug::LogError(file.string() + ": there is no such level");
    }
    catch (...)
    {
        Debug::LogException(std::current_exception());
    }
    return DefaultLevelData();
}

Engine::Task<std::optional<bool>> LevelFlow::TryPlayAsync(Switcher::LevelData level)
{
    std::optional<bool> isWon;
    _scene = std::make_unique<GameScene>(_services);
    try
    {
        isWon = co_await _scene->PlayAsync(std::move(level));
    }
    catch (...)
    {
        Debug::LogException(std::current_exception());
    }
    _scene = nullptr;
    co_return isWon;
}

Engine::Task<> LevelFlow::PlayAsync()
{
    co_await LoadSoundsAsync();
    Switcher::LevelData level = ReadLevel();
    while (true)
    {
        std::optional<bool> isWon = co_await TryPlayAsync(std::move(level));
        // The first call has consumed the level, so the fallback gets a new one.
        if (!isWon) // a file may read well and describe a board that nobody can build
            isWon = co_await TryPlayAsync(DefaultLevelData());
        // If the default level breaks as well, the loop ends instead of failing forever, and only
        // Start plays again.
        if (!isWon)
            co_return;
        if (*isWon)
            _progression.CurrentLevelWin();
        level = ReadLevel();
    }
}

} // namespace Vorsk::Game
