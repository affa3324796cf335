#include "game/LevelFlow.h"

#include "core/Debug.h"
#include "engine/base/Files.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Font.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/sound/Sounds.h"
#include "game/AudioBanks.h"
#include "game/DefaultLevel.h"
#include "game/GameScene.h"
#include "game/LevelLine.h"
#include "game/views/BoardComponents.h"
#include "game/views/GridItemView.h"
#include "switcher/board/LevelData.h"

#include <string>
#include <utility>

namespace Vorsk::Game
{

LevelFlow::LevelFlow(const std::filesystem::path& content, int seed, Engine::SoundTarget sound)
    : Settings(Engine::ReadRecordFile<SwitcherGameSettings>(content, "tuning/level.json", Assets))
    , Texts(content / "texts", "en")
    , _levels(content / "levels")
    , _haptics(_hapticDevice, _preferences, Stage.Clock)
    , _sound(Engine::ReadRecordFile<Engine::MixerSettings>(content, "audio/mixer.json", Assets),
             Stage.RealClock, sound)
    , _audio(_sound, _preferences, Stage.Clock, {.Config = ReadAudioConfig(content, Assets)})
    , _audioBanks(MakeAudioBankLoader(_audio.Config(), content, Assets))
    , _random(seed)
    , _services(
          [this](Engine::ContainerBuilder& builder)
          {
              builder.Instance(Stage);
              builder.Instance(Assets);
              builder.Instance(Texts);
              builder.Instance(Settings);
              builder.Instance(World);
              builder.Instance(_items);
              builder.Instance(_haptics);
              builder.Instance(_audio).As<Audio::IAudioService>();
              builder.Instance(_random).As<Core::RandomSource>();
          })
{
    Engine::AddPictures(Assets, content);
    Engine::AddClips(Assets, content);
    Engine::AddSkeletons(Assets, content);
    Engine::AddSounds(Assets, content);
    Engine::AddTemplates(Assets, content, Components);
    Engine::AddDrawing(Components);
    Engine::AddInterface(Components);
    Engine::AddMotion(Components);
    Engine::AddFigures(Components);
    _items = Engine::ReadRecordFile<Shared::GridItemRegistry>(content, "lookups/GridItems.json", Assets);
    AddBoard(Components);
    AddPowerUpViews(Components);
    AddObstacleViews(Components);
    AddCreatureViews(Components);
    Components.Add<LevelLine>();
    Stage.Root().AddChild("Interface").Add<Engine::EventSystem>();
    Stage.DefaultFont = Assets.Load<Engine::Font>("round");
    _focusChanged = Stage.Screen.FocusChanged.Connect(
        [this](bool hasFocus)
        {
            _sound.SetPaused(!hasFocus);
            if (!hasFocus)
                _preferences.Flush();
        });
    Stage.SortingLayers = {"Default", BackgroundLayer, ForegroundLayer, OverlayLayer, ParticlesLayer};
}

LevelFlow::~LevelFlow() = default;

void LevelFlow::Start(int level)
{
    _tasks.End();
    _scene = nullptr;
    _level = level;
    _tasks.Start(PlayAsync());
}

Switcher::LevelData LevelFlow::ReadLevel() const
{
    const std::filesystem::path file = _levels / (std::to_string(_level) + ".json");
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

Engine::Task<> LevelFlow::PlayAsync()
{
    for (const char* bank : {"Game", "Common"})
    {
        co_await AddBankAsync(_audioBanks, _audio, bank);
    }
    Switcher::LevelData level = ReadLevel();
    while (true)
    {
        _scene = std::make_unique<GameScene>(_services);
        const bool isWon = co_await _scene->PlayAsync(std::move(level));
        _scene = nullptr;
        if (isWon)
            ++_level;
        level = ReadLevel();
        for (; level.Config->ZandorMode; level = ReadLevel()) // the pet's half has no pictures yet
            ++_level;
    }
}

} // namespace Vorsk::Game
