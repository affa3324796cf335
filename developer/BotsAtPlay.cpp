/*
 * Registers factories for the "Game" and "World" scenes that build the ordinary scene and wrap it
 * in a SceneWithBot. The wrapper gives the bot a scope of its own under the scene's services,
 * starts the scene, and only then runs the callback passed here. For a level the callback hands
 * over a level file and the number of rounds; for the world it calls PostStart. The place in the
 * sequence lives in one LevelSequence object that the level bots share.
 */
#include "developer/BotsAtPlay.h"

#include "app/Root.h"
#include "core/audio/AudioService.h"
#include "developer/MetaBotController.h"
#include "developer/SceneWithBot.h"
#include "developer/SwitcherBotController.h"
#include "engine/base/Application.h"
#include "engine/base/Files.h"
#include "game/SwitcherGameController.h"
#include "game/plugins/Registration.h"
#include "game/session/GameSessionController.h"
#include "game/session/LevelLoss.h"
#include "game/session/LevelScene.h"
#include "game/session/SessionState.h"
#include "game/views/VfxFactory.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"
#include "world/WorldScene.h"

#include <memory>
#include <utility>

namespace Vorsk::Developer
{

void LetBotsPlay(Shared::Root& root, LevelSequence sequence, int rounds)
{
    // The factories are kept after this call returns, so they own the sequence together. A copy
    // for each scene would lose SequenceIndex.
    const auto shared = std::make_shared<LevelSequence>(std::move(sequence));
    const auto startLevel = [=](SwitcherBotController& bot)
    {
        const auto& files = shared->LevelSequenceData;
        // With two files, the indices 0 and 1 pick a level, and 2 leaves the bot without one.
        if (shared->SequenceIndex >= files.size())
            return; // the game ends
        bot.SetLevelOverride(Engine::ReadFile(files[shared->SequenceIndex]).value());
        bot.SetRoundsToPlay(rounds);
        bot.RestartLevel = true;
    };
    root.Scenes().Add("Game",
                      [=](Engine::Scope& app)
                      {
                          auto level = std::make_unique<Shared::LevelScene>(app, Game::InstallLevelPlugins);
                          // The reference stays good after the move below, which hands over the
                          // pointer and leaves the scene where it is.
                          Engine::Scope& services = level->Game().Services();
                          return std::make_unique<SceneWithBot<SwitcherBotController>>(
                              std::move(level), services,
                              [&](Engine::ContainerBuilder& builder) { builder.Instance(*shared); },
                              startLevel);
                      });
    root.Scenes().Add("World",
                      [](Engine::Scope& app)
                      {
                          auto home = std::make_unique<World::WorldScene>(app);
                          Engine::Scope& services = home->Services();
                          return std::make_unique<SceneWithBot<MetaBotController>>(
                              std::move(home), services, [](Engine::ContainerBuilder&) {},
                              [](MetaBotController& bot) { bot.PostStart(); });
                      });
}

} // namespace Vorsk::Developer
