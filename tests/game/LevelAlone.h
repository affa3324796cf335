/*
 * Opens levels one after the other on a stage of its own and brings each to the point where it can
 * be played. Start reads the level, ends what is left of the one before and launches OpenAsync,
 * which builds the scene, the board, the theme, the bars and the pieces in that order. The opening
 * runs as a task, so it is not finished when Start returns. Scene and services belong to this
 * object, and a scene lasts until the next Start.
 */
#pragma once

#include "core/ApplicationStart.h"
#include "core/Random.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Application.h"
#include "engine/base/Container.h"
#include "engine/base/Files.h"
#include "engine/base/Preferences.h"
#include "engine/base/TaskScope.h"
#include "game/GameScene.h"
#include "game/GameStage.h"
#include "game/GoalsAndMoves.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/themes/GameThemeManager.h"
#include "game/views/ViewJobs.h"
#include "levels/EverythingUnlocked.h"
#include "levels/UnkeptProgression.h"
#include "scenes/AudioBanks.h"
#include "switcher/board/LevelData.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/lookups/GoalIconFactory.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Game::Testing
{

// The stage with a board, its landscape and its bars, but without the session that would lead through the
// level: no opening, no lesson, no end. The same seed gives the same levels.
class LevelAlone : Engine::MemoryPreferences, public GameStage
{
public:
    // MemoryPreferences is the first base, so it is already built when GameStage receives it
    // through *this. The order of the two bases must stay.
    explicit LevelAlone(const std::filesystem::path& content, int seed = 7,
                        Engine::SoundTarget sound = Engine::SoundTarget::Loudspeakers)
        : GameStage(content, *this, sound)
        , _random(seed)
        , _services(
              [this](Engine::ContainerBuilder& builder)
              {
                  Install(builder);
                  builder.Instance(World);
                  builder.Instance(Launch);
                  builder.Instance(_progression).As<Shared::ILevelProgressionManager>();
                  builder.Instance(_features).As<Shared::IFeatureUnlockManager>();
                  builder.Instance(_application).As<Engine::IApplication>();
                  builder.Instance(_random).As<Core::RandomSource>();
              })
    {
    }

    // In place of any level before. It can be played once its board is active.
    void Start(int number)
    {
        _progression.SetCurrentLevel(number);
        const auto file = Content() / "levels" / (std::to_string(number) + ".json");
        Switcher::LevelData level = Switcher::ReadLevel(*Engine::ReadFile(file));
        level.TutorialConfig = Switcher::TutorialConfig(); // nobody would show its steps
        // The task goes before the scene, because OpenAsync keeps references into the scene across
        // its waits.
        _tasks.End();
        _scene = nullptr;
        _tasks.Start(OpenAsync(std::move(level)));
    }

    // Null before the first Start, and again after each Start until OpenAsync has passed the audio
    // banks. Don't keep the pointer beyond the next Start.
    GameScene* Scene() { return _scene.get(); }
    // What a level needs.
    Engine::Scope& Services() { return _services; }

    // For the levels to come.
    Shared::WorldToGameContext World;
    Core::ApplicationStart Launch;

private:
    // Takes the level by value, since the coroutine can outlive the call in Start that handed it
    // over.
    Engine::Task<> OpenAsync(Switcher::LevelData level)
    {
        co_await AddLevelBanksAsync(_services.Get<Audio::AudioBankLoader>(),
                                    _services.Get<Audio::IAudioService>());
        _scene = std::make_unique<GameScene>(_services);
        _scene->Start();
        Engine::Scope& services = _scene->Services();
        SwitcherGameController& board = _scene->Controller();
        auto& hud = services.Get<GameScreenView>();
        // A copy, because level is moved into StartAsync while the theme and the bars still need
        // its settings.
        const Switcher::LevelConfigData config = *level.Config;
        co_await services.Get<Shared::GoalIconFactory>().LoadAllAssetsAsync();
        co_await board.StartAsync(std::move(level));
        co_await _scene->Root().FindInTree<GameThemeManager>()->SetupTheme(
            config, nullptr, [&board] { board.Simulation().EndSequence().AllowSkip = true; }, true, false);

        const Shared::Online::UserProfile player{.avatar = GameThemeManager::OnboardingAvatar};
        hud.SetupDifficultySettings(config.GetDifficultyFromTags(), config.ZandorMode, false);
        hud.StartSetup(&player, nullptr, &player);
        hud.SetAvatarAnimation(Shared::AvatarViewAnimation::Idle2, true, false);
        for (const Shared::Consumable booster : Shared::CurrencyGroup::InGameBoosters)
            hud.bottomBarView->SetBoosterAmount(booster, GameBottomBarView::Locked);
        services.Get<GoalsAndMoves>().FollowLevel();
        hud.ShowTopBar();
        hud.ShowBottomBar();

        // The pieces are lifted first, so that they have a way to fall when they drop in.
        LiftItems(services.Get<SwitcherGridView>());
        co_await DropInItemsAsync(services.Get<SwitcherGridView>());
        // The lock outlasts MakeSwitcherActive: touches are let in only after the pieces have been
        // transformed and the boosters have had their sequences.
        board.Simulation().Input().InputLocked = true;
        co_await board.TriggerPiecesTransformationAsync();
        board.MakeSwitcherActive();
        // World is read only here, so what it holds at this point of the opening decides, not what
        // it held at Start.
        co_await board.TriggerBoosterSequencesAsync(
            {World.PreGameBoosters.begin(), World.PreGameBoosters.end()}, {});
        board.Simulation().Input().InputLocked = false;
    }

    // The order of these members matters. _services is set up with the four above it, so they come
    // first. Destruction goes the other way: the tasks, then the scene they work on, then the
    // services the scene was made from.
    Shared::UnkeptProgression _progression;
    Shared::EverythingUnlocked _features;
    Engine::NoApplication _application;
    Core::MersenneTwisterRandom _random;
    Engine::Scope _services;
    std::unique_ptr<GameScene> _scene;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Game::Testing
