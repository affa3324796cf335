#pragma once

#include "analytics/IEventDispatcherHandler.h"
#include "analytics/events/IEventProducer.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/net/BackgroundHttpClient.h"

#include <memory>
#include <mutex>
#include <vector>

namespace Engine
{
struct IClock;
class Network;
} // namespace Engine

namespace Vorsk::Dorvik::Client
{
class Dorvik;
class ISessionIdProvider;
} // namespace Vorsk::Dorvik::Client

namespace Vorsk::Shared
{

namespace Online
{
class ISignInService;
struct OnlineEnvironment;
} // namespace Online

// What a build says about its analytics.
struct AnalyticsSettings
{
    bool enabled = true;
    std::string AttributionKey = {}; // of the developer, at the attribution service
};

// Owns the client that journals and uploads what the game reports, and tells it who plays. Without an address
// for the events, or when the client can't start, they go nowhere and the game plays on.
class TrackingService final : public Dorvik::Client::IEventProducer,
                              public IEventDispatcherHandler,
                              public Engine::ITickable
{
public:
    TrackingService(const AnalyticsSettings& settings, const Online::OnlineEnvironment& environment,
                    Online::ISignInService& signInService, Dorvik::Client::ISessionIdProvider& sessions,
                    Engine::Network& network, const Engine::IClock& clock);
    ~TrackingService() override;

    void Submit(std::int64_t id, std::int32_t priority, std::string group,
                Dorvik::Client::Fields fields) override;
    Engine::Connection Add(std::function<void(const Dorvik::Client::RawEvent&)> dispatcher) override;
    void Tick() override;

private:
    Engine::Event<const Dorvik::Client::RawEvent&> _eventJournaled;
    std::mutex _mutex;
    std::vector<Dorvik::Client::RawEvent> _journaled; // since the last frame
    Engine::BackgroundHttpClient _http;
    std::unique_ptr<Dorvik::Client::Dorvik> _dorvik;
    Engine::Connection _signedIn;
};

} // namespace Vorsk::Shared
