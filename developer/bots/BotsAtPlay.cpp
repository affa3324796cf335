/*
 * Extends the "Game" and "World" scenes with bots, which become ordinary services of each scene.
 * InstallBot registers the bot, its collaborators and a BotStart, and the scene's start reaches
 * the bot through that last one. The callback then gives a level bot its file and rounds, or calls
 * PostStart on the bot of the world. Progress through the levels is kept in one LevelSequence that
 * outlasts the single scenes, so the extensions must be in place before the first scene opens.
 */
#include "developer/bots/BotsAtPlay.h"

#include "app/Root.h"
#include "core/audio/AudioService.h"
#include "developer/bots/MetaBotController.h"
#include "developer/bots/SwitcherBotController.h"
#include "engine/base/Application.h"
#include "engine/base/Files.h"
#include "game/SwitcherGameController.h"
#include "game/session/LevelLoss.h"
#include "game/session/LevelRestart.h"
#include "game/session/SessionState.h"
#include "game/views/VfxFactory.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"

#include <functional>
#include <memory>
#include <utility>

namespace Vorsk::Developer
{

namespace
{

// Tells a bot to begin when its scene does.
template <class Bot>
class BotStart final : public Engine::IStartable
{
public:
    BotStart(Engine::Scope& scene, std::function<void(Bot&)> start)
        : _scene(scene)
        , _start(std::move(start))
    {
    }

    // The bot is fetched only now, so BotStart can be built before the bot and its collaborators
    // are.
    void Start() override { _start(_scene.Get<Bot>()); }

private:
    Engine::Scope& _scene;
    const std::function<void(Bot&)> _start;
};

// Bot has to name its collaborators in a nested type Parties, which is registered along with it.
template <class Bot>
void InstallBot(Engine::ContainerBuilder& builder, std::function<void(Bot&)> start)
{
    builder.Single<typename Bot::Parties>();
    builder.Single<Bot>();
    // The factory copies start into BotStart and keeps its own, so it can serve again when the
    // scene is built another time.
    builder.Single<BotStart<Bot>>([start = std::move(start)](Engine::Scope& scope)
                                  { return std::make_unique<BotStart<Bot>>(scope, start); });
}

} // namespace

void LetBotsPlay(Shared::Root& root, LevelSequence sequence, int rounds)
{
    // Shared by the extensions, which are kept after this function returns. SequenceIndex
    // therefore goes on from scene to scene.
    const auto shared = std::make_shared<LevelSequence>(std::move(sequence));
    const auto startLevel = [=](SwitcherBotController& bot)
    {
        const auto& files = shared->LevelSequenceData;
        // For three files the indices 0 to 2 name a level. At 3 the bot gets neither a level nor
        // RestartLevel.
        if (shared->SequenceIndex >= files.size())
            return; // the game ends
        bot.SetLevelOverride(Engine::ReadFile(files[shared->SequenceIndex]).value());
        bot.SetRoundsToPlay(rounds);
        bot.RestartLevel = true;
    };
    // Here the bot also needs the sequence among its services; the bot of the world does without
    // it.
    root.Scenes().Extend("Game",
                         [=](Engine::ContainerBuilder& builder)
                         {
                             builder.Instance(*shared);
                             InstallBot<SwitcherBotController>(builder, startLevel);
                         });
    root.Scenes().Extend(
        "World", [](Engine::ContainerBuilder& builder)
        { InstallBot<MetaBotController>(builder, [](MetaBotController& bot) { bot.PostStart(); }); });
}

} // namespace Vorsk::Developer
