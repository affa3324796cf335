#pragma once

#include "core/VorskHaptics.h"
#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "engine/base/Haptics.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/sound/SoundOutput.h"
#include "game/themes/PlaceTheme.h"
#include "game/views/SwitcherGameSettings.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/GridItemRegistry.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/PetItemRegistry.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/views/StyledImages.h"

#include <filesystem>
#include <string>

namespace Engine
{
class ContainerBuilder;
struct IPreferences;
} // namespace Engine

namespace Vorsk::Game
{

// The stage on which all scenes play, with the pictures, texts and sounds of the whole game.
class GameStage
{
public:
    // The language is the nearest there is to one such as "de_AT". Without a motor nothing vibrates.
    GameStage(std::filesystem::path content, Engine::IPreferences& preferences,
              Engine::SoundTarget sound = Engine::SoundTarget::Loudspeakers,
              const std::string& language = "en", Engine::IHapticDevice* motor = nullptr);
    GameStage(const GameStage&) = delete;
    GameStage& operator=(const GameStage&) = delete;

    // Brings all of it to the services of a scope.
    void Install(Engine::ContainerBuilder& builder);

    const std::filesystem::path& Content() const { return _content; }
    Engine::SoundOutput& Sound() { return _sound; }

private:
    std::filesystem::path _content;

public:
    Engine::Assets Assets;
    SwitcherGameSettings Settings; // for the levels to come
    Engine::ComponentRegistry Components;
    Engine::Localization Texts;
    Engine::Stage Stage;

private:
    Engine::NoHapticDevice _noMotor;
    Core::VorskHaptics _haptics;
    Engine::SoundOutput _sound;
    Audio::AudioService _audio;
    Audio::AudioBankLoader _audioBanks;
    Shared::GridItemRegistry _items;
    Shared::UISpriteLookup _sprites;
    Shared::UISwapLookup _swaps;
    Shared::GoalIconFactory _goalIcons{_items, Assets};
    Shared::LocalizationUtil _words{Texts, Stage.Clock};
    LastPlace _lastPlace;
    Shared::PetItemRegistry _petItems;
    Engine::Connection _focusChanged;
};

} // namespace Vorsk::Game
