#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/motion/Timeline.h"
#include "game/themes/GameTheme.h"
#include "switcher/board/LevelData.h"
#include "ui/views/SaveToasterView.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{
class AvatarFactory;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class GameScreenView;
class SwitcherGridView;

enum class GameThemeType : std::int32_t
{
    SwitcherDefault = 0,
    PetLureDefault = 1,
    PetSaveCrypt = 2,
    PetSaveBurningHouse = 3,
    PetSaveFactory = 4,
    PetSaveIceWorld = 5,
    PetEndOfContent = 6,
    SwitcherEndOfContent = 7,
    PetSaveDarkTunnel = 8,
    PetLurePark = 9
};
BOOST_DESCRIBE_ENUM(GameThemeType, SwitcherDefault, PetLureDefault, PetSaveCrypt, PetSaveBurningHouse,
                    PetSaveFactory, PetSaveIceWorld, PetEndOfContent, SwitcherEndOfContent, PetSaveDarkTunnel,
                    PetLurePark)

// Raises an ArgumentOutOfRangeError for a level that names no known scene.
GameThemeType ChooseTheme(const Switcher::LevelConfigData& level, bool endOfContent);

struct GameThemeConfig
{
    GameThemeType gameTheme = GameThemeType::SwitcherDefault;
    Engine::AssetPath<Engine::Template> themeReference;
};
BOOST_DESCRIBE_STRUCT(GameThemeConfig, (), (gameTheme, themeReference))

// The scene in which a level plays: how it opens, how the danger grows, how a win is celebrated.
class GameThemeManager : public Engine::Component
{
public:
    // Who watches where no player is known.
    static const Shared::Online::PlayerAvatar OnboardingAvatar;

    std::vector<GameThemeConfig> gameThemeConfigs;
    Engine::Ref<Engine::TimelinePlayer> _onboardingMissingPoster;
    Engine::Ref<World::SaveToasterView> _saveToasterView;
    std::string OnboardingCharacter; // whose pet is missing in the first level

    // Once the board has its size. A replay has no opening and no end. `lessThreat` for the player's first
    // rescue. The celebration calls `allowSkip` from when on a touch may end it. `player` may be null.
    Engine::Task<> SetupTheme(const Switcher::LevelConfigData& level,
                              const Shared::Online::UserProfile* player, std::function<void()> allowSkip,
                              bool isReplay, bool lessThreat);
    // Once the bars over the board have their places.
    void PostStartSetup() { _activeTheme->PostStartSetup(); }
    void TearDown();

    Engine::Task<> OnGameStart();
    // True when the pet feels threatened.
    bool OnMoveMade(int currentMoves) { return _activeTheme->UpdateThreat(currentMoves); }
    Engine::Task<> OnGameEnd();
    Engine::Task<> PlayCelebrationSequence() { return _activeTheme->PlayCelebrationSequence(); }
    // Tells the player what it is all about, and then brings the bars over the board.
    Engine::Task<> ShowMissingPoster() { co_await Run(PlayPosterAsync()); }
    void ShowAvatarToaster() { _saveToasterView->Owner().SetActive(true); }
    void HideAvatarToaster() { _saveToasterView->Owner().SetActive(false); }
    void StopIfActive() { _activeTheme->StopCelebrationSequenceIfActive(); }

    void Construct(Engine::Assets& assets, SwitcherGridView& board,
                   const Shared::WorldToGameContext& worldToGameContext, GameScreenView& gameScreenView,
                   Audio::IAudioService& audioService, Shared::AvatarFactory& avatarFactory)
    {
        _assets = &assets;
        _board = &board;
        _worldToGameContext = &worldToGameContext;
        _gameScreenView = &gameScreenView;
        _audioService = &audioService;
        _avatarFactory = &avatarFactory;
    }

private:
    void SetupToaster();
    Engine::Task<> PlayPosterAsync();

    Engine::Assets* _assets = nullptr;
    SwitcherGridView* _board = nullptr;
    const Shared::WorldToGameContext* _worldToGameContext = nullptr;
    GameScreenView* _gameScreenView = nullptr;
    Audio::IAudioService* _audioService = nullptr;
    Shared::AvatarFactory* _avatarFactory = nullptr;
    Engine::Ref<GameTheme> _activeTheme;
    bool _isReplay = false;
};
BOOST_DESCRIBE_STRUCT(GameThemeManager, (),
                      (gameThemeConfigs, _onboardingMissingPoster, _saveToasterView, OnboardingCharacter))

} // namespace Vorsk::Game
