/*
 * Sets up what all scenes share: assets, texts, settings, sound, haptics, lookups and the stage
 * itself. The constructor reads the tuning files, teaches Assets how to load each kind of content,
 * registers the component types that templates are made of, and then reads the lookup tables.
 * Install afterwards offers the results to a scope, from which a GameScene draws what it doesn't
 * make itself.
 */
#include "game/GameStage.h"

#include "engine/base/Container.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Font.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Interface.h"
#include "engine/stage/motion/Motion.h"
#include "engine/stage/sound/Sounds.h"
#include "game/hud/Registration.h"
#include "game/petviews/Registration.h"
#include "game/themes/Registration.h"
#include "game/tutorial/Registration.h"
#include "game/views/GridItemView.h"
#include "game/views/Registration.h"
#include "people/avatars/Registration.h"
#include "people/pets/Registration.h"
#include "scenes/AudioBanks.h"
#include "ui/controls/Registration.h"
#include "ui/effects/Registration.h"
#include "ui/popups/Registration.h"
#include "ui/tutorial/Registration.h"
#include "ui/views/Registration.h"

#include <utility>

namespace Vorsk::Game
{

// The initialisers depend on the order of declaration in the class. _content and Assets come first
// because the settings are read with them, Stage comes before the haptics and sound that take its
// clocks, and _audio before the bank loader that takes its configuration. The parameter content
// has been moved from, so everything after it reads _content.
GameStage::GameStage(std::filesystem::path content, Engine::IPreferences& preferences,
                     Engine::SoundTarget sound, const std::string& language, Engine::IHapticDevice* motor)
    : _content(std::move(content))
    , Settings(Engine::ReadRecordFile<SwitcherGameSettings>(_content, "tuning/level.json", Assets))
    , Texts(_content / "texts", language)
    , _haptics(motor ? *motor : _noMotor, preferences, Stage.Clock)
    , _sound(Engine::ReadRecordFile<Engine::MixerSettings>(_content, "audio/mixer.json", Assets),
             Stage.RealClock, sound)
    , _audio(_sound, preferences, Stage.Clock, {.Config = ReadAudioConfig(_content, Assets)})
    , _audioBanks(MakeAudioBankLoader(_audio.Config(), _content, Assets))
{
    // The rules have a file of their own, which replaces whatever Rules held after level.json was
    // read.
    Settings.Rules = Engine::ReadRecordFile<Switcher::LevelTuning>(_content, "tuning/rules.json", Assets);
    Engine::AddPictures(Assets, _content);
    Engine::AddClips(Assets, _content);
    Engine::AddSkeletons(Assets, _content);
    Engine::AddSounds(Assets, _content);
    // Components is still empty when it is passed on here. The calls below fill it, and no
    // template may be built before they are done.
    Engine::AddTemplates(Assets, _content, Components);
    Engine::AddDrawing(Components);
    Engine::AddInterface(Components);
    Engine::AddMotion(Components);
    Engine::AddFigures(Components);
    // A component type that a template uses has to be registered in this block. A new group of
    // components needs its call here too, before the first scene is built.
    AddBoard(Components);
    AddPowerUpViews(Components);
    AddObstacleViews(Components);
    AddCreatureViews(Components);
    AddPetViews(Components);
    Shared::AddPets(Components);
    Shared::AddAvatars(Components);
    Shared::AddControls(Components);
    Shared::AddSharedPopups(Components);
    Shared::AddViews(Components);
    Shared::AddCanvasEffects(Components);
    Shared::AddTutorial(Components);
    AddHud(Components);
    AddThemes(Components);
    AddLevelTutorials(Components);
    // Hangs from the stage's root and not from a scene, so it stays when a GameScene destroys its
    // own objects.
    Stage.Root().AddChild("Interface").Add<Engine::EventSystem>();
    Stage.DefaultFont = Assets.Load<Engine::Font>("round");
    Stage.SortingLayers = {"Default",       PetBoardLayer, BackgroundLayer,
                           ForegroundLayer, OverlayLayer,  ParticlesLayer};
    // The lookups are read after the loaders have been added, since the reader is handed Assets.
    // _goalIcons was already constructed with _items, which gets its content only now.
    _items = Engine::ReadRecordFile<Shared::GridItemRegistry>(_content, "lookups/GridItems.json", Assets);
    _sprites = Engine::ReadRecordFile<Shared::UISpriteLookup>(_content, "lookups/UISprites.json", Assets);
    _swaps = Engine::ReadRecordFile<Shared::UISwapLookup>(_content, "lookups/UISwaps.json", Assets);
    _petItems = Engine::ReadRecordFile<Shared::PetItemRegistry>(_content, "lookups/PetItems.json", Assets);
    // Sound pauses while the game is in the background. The connection is the last member and so
    // the first to be destroyed, before the _sound its handler uses.
    _focusChanged = Stage.Screen.FocusChanged.Connect([this](bool hasFocus) { _sound.SetPaused(!hasFocus); });
}

// The scope must end before this object does. In LevelFlow it does, because there the scope is a
// member of the derived class and GameStage is a base.
void GameStage::Install(Engine::ContainerBuilder& builder)
{
    builder.Instance(Stage);
    builder.Instance(Stage.Clock);
    builder.Instance(Assets);
    builder.Instance(Texts);
    builder.Instance(Settings);
    builder.Instance(_items);
    builder.Instance(_sprites);
    builder.Instance(_swaps);
    builder.Instance(_goalIcons);
    builder.Instance(_words);
    builder.Instance(_lastPlace);
    builder.Instance(_petItems);
    builder.Instance(_haptics);
    // Registered under the interface, which is the type GameScene asks for.
    builder.Instance(_audio).As<Audio::IAudioService>();
    builder.Instance(_audioBanks);
    Shared::InstallPets(builder, _content);
    Shared::InstallAvatars(builder, _content);
}

} // namespace Vorsk::Game
