#include "ui/gallery/GalleryPlayer.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/Shared.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/base/Preferences.h"
#include "engine/base/Sound.h"
#include "levels/UnkeptProgression.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"

#include <memory>
#include <string>

namespace Vorsk::Shared
{

namespace
{

// Takes every event and does nothing with it, so callers need no special case for the gallery.
struct NoReports final : Dorvik::Client::IEventProducer
{
    void Submit(std::int64_t, std::int32_t, std::string, Dorvik::Client::Fields) override {}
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
    builder.Single<UnkeptProgression>().As<ILevelProgressionManager>();
    // Made by hand from the sound device, the preferences and the frame clock, so the scope must
    // be able to supply all three.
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
