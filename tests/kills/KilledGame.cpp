#include "app/PlayedGame.h"
#include "core/KeyValueStore.h"
#include "engine/base/Log.h"
#include "scenes/loading/LoadingScreen.h"

#include <cstdio>
#include <cstdlib>
#include <random>

// The whole game goes to and fro between home and the next level until somebody kills it, and tells on its
// output what became of it:
//
//     SCENE    it has come there, and the player sees it
//     error TEXT
//
//     killed-game FOLDER SERVER CERTIFICATE SEED
namespace Vorsk::Shared
{

namespace
{

void Tell(const std::string& what)
{
    std::puts(what.c_str());
    std::fflush(stdout);
}

// The cover has gone, or the player has to agree first.
void WaitForScene(PlayedGame& game)
{
    const LoadingScreen& cover = game.Get<LoadingScreen>();
    if (!game.StepUntil([&] { return !cover.Owner().IsActive() || game.Consent(); }))
        Tell("error: the cover stays");
    if (game.Consent())
    {
        game.Agree();
        WaitForScene(game);
    }
}

void Play(PlayedGame& game, std::mt19937& random)
{
    for (;;)
    {
        WaitForScene(game);
        Tell(game.Root->Scenes().Name());
        game.Step(static_cast<int>(random() % 120));
        SceneLoader& scenes = game.Root->Scenes();
        if (scenes.Name() == "World")
        {
            game.Get<LifeManager>().SetLife(LifeManager::MaxLives);
            game.Get<Core::IKeyValueStore>().SetInt("played", static_cast<int>(random()));
            const Engine::Task<> change = scenes.LoadGameAsync(nullptr);
            game.Step(2);
        }
        else
        {
            game.Get<ILevelProgressionManager>().CurrentLevelWin();
            const Engine::Task<> change = scenes.LoadWorldAsync(nullptr);
            game.Step(2);
        }
    }
}

} // namespace

} // namespace Vorsk::Shared

int main(int count, char** arguments)
{
    using namespace Vorsk::Shared;
    if (count != 5)
        return EXIT_FAILURE;
    const Engine::LogSink errors(
        [](Engine::LogLevel level, std::string_view text)
        {
            if (level >= Engine::LogLevel::Error)
                Tell("error: " + std::string(text));
        });
    std::mt19937 random(static_cast<unsigned>(std::atoi(arguments[4])));
    PlayedGame game({.Content = Engine::ContentFolder(),
                     .Online = {.BackendHost = arguments[2]},
                     .Seed = 11,
                     .Network = {.TrustedCertificates = Engine::ReadFile(arguments[3]).value_or("")}},
                    arguments[1]);
    Play(game, random);
}
