#pragma once

#include "core/storage/Backend.h"
#include "engine/base/Task.h"
#include "online/ReleaseMetadata.h"

#include <string>

namespace Engine
{
class FrameClock;
class IApplication;
class IHttpClient;
} // namespace Engine

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared::Online
{

class ReleaseMetaDataCache;
struct OnlineEnvironment;
struct OnlineSettings;

// Tells players that their version is too old.
class IUpdateGamePopup
{
public:
    virtual ~IUpdateGamePopup() = default;

    // Ends when the player has pressed the update button.
    virtual Engine::Task<> ShowAsync() = 0;
};

class IVersionUpdateService
{
public:
    virtual ~IVersionUpdateService() = default;

    virtual Engine::Task<Result<ReleaseMetadata>> GetReleaseInfo() = 0;
    // False when the backend doesn't say.
    virtual Engine::Task<bool> IsUpdateRequiredAsync(std::string currentVersion) = 0;
    // Leaves the player no other way than to the store.
    virtual Engine::Task<> UpdateAsync() = 0;
    virtual void RedirectToAppStore() = 0;
};

class VersionUpdateService final : public IVersionUpdateService
{
public:
    VersionUpdateService(const OnlineEnvironment& environment, const OnlineSettings& settings,
                         IUpdateGamePopup& popup, Dorvik::Events::Meta& metaTracking,
                         ReleaseMetaDataCache& metaDataCache, Engine::IHttpClient& http,
                         Engine::IApplication& application, Engine::FrameClock& clock);

    Engine::Task<Result<ReleaseMetadata>> GetReleaseInfo() override;
    Engine::Task<bool> IsUpdateRequiredAsync(std::string currentVersion) override;
    Engine::Task<> UpdateAsync() override;
    void RedirectToAppStore() override;

private:
    const OnlineEnvironment& _environment;
    const OnlineSettings& _settings;
    IUpdateGamePopup& _popup;
    Dorvik::Events::Meta& _metaTracking;
    ReleaseMetaDataCache& _metaDataCache;
    Engine::IHttpClient& _http;
    Engine::IApplication& _application;
    Engine::FrameClock& _clock;
};

} // namespace Vorsk::Shared::Online
