#include "ui/gallery/GalleryPlayer.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/Shared.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/base/Preferences.h"
#include "engine/base/Sound.h"
#include "levels/ILevelProgressionManager.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"

#include <memory>
#include <string>

namespace Vorsk::Shared
{

namespace
{

struct NoReports final : Dorvik::Client::IEventProducer
{
    void Submit(std::int64_t, std::int32_t, std::string, Dorvik::Client::Fields) override {}
};

// A player who has just begun.
struct FirstLevel final : ILevelProgressionManager
{
    std::int32_t CurrentLevel() const override { return 1; }
    void SetCurrentLevel(std::int32_t) override {}
    std::int32_t EndOfContentCurrentLevel() const override { return 0; }
    void SetEndOfContentCurrentLevel(std::int32_t) override {}
    std::int32_t CurrentLevelAttempt() const override { return 0; }
    void SetCurrentLevelAttempt(std::int32_t) override {}
    std::int32_t LevelStreak() const override { return 0; }
    void SetLevelStreak(std::int32_t) override {}
    std::int32_t CachedLevelStreak() const override { return -1; }
    bool IsStreakMultiplyActive() const override { return false; }
    void StartingNewLevel() override {}
    void CurrentLevelWin() override {}
    void CurrentLevelLose() override {}
    std::int32_t CalculateCurrentLevel() const override { return 1; }
    bool EndOfContent() const override { return false; }
    bool IsInEndOfContent() const override { return false; }
    std::int32_t CalculateEndOfContentForMaxLevel() const override { return 0; }
    std::int32_t CalculateEndOfContentStartLevel() const override { return 0; }
    std::int32_t FetchEocLevelFromStage(std::int32_t) const override { return -1; }
};

} // namespace

void InstallGalleryPlayer(Engine::ContainerBuilder& builder)
{
    builder.Single<NoReports>().As<Dorvik::Client::IEventProducer>();
    builder.Single<Dorvik::Events::Meta>();
    builder.Single<Dorvik::Events::Onboarding>();
    builder.Single<Dorvik::Events::Shared>();
    builder.Single<TutorialFunnelManager>();
    builder.Single<LazyPrefabLoader>();
    builder.Single<WorldInputToggler>();
    builder.Single<FirstLevel>().As<ILevelProgressionManager>();
    builder
        .Single<Audio::AudioService>(
            [](Engine::Scope& services)
            {
                return std::make_unique<Audio::AudioService>(services.Get<Engine::ISoundDevice>(),
                                                             services.Get<Engine::IPreferences>(),
                                                             services.Get<Engine::FrameClock>());
            })
        .As<Audio::IAudioService>();
}

} // namespace Vorsk::Shared
