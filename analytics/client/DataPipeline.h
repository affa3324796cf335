#pragma once

#include "analytics/client/BackendApi.h"
#include "analytics/client/LogConfiguration.h"
#include "analytics/client/RateLimiter.h"
#include "analytics/client/RawEvent.h"
#include "analytics/client/SessionManager.h"

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>

namespace Vorsk::Dorvik::Client
{

struct PipelineSettings
{
    int MaxBatchSize = 10;
    std::chrono::milliseconds FlushInterval = std::chrono::seconds(30); // the longest wait of a partial batch
};

// The way of an event from the queue over the journal to the server. All of it runs on the pump thread.
class DataPipeline
{
public:
    // Is told of every event once it stands in the journal under a known player.
    using Dispatcher = std::function<void(const RawEvent&)>;

    DataPipeline(PipelineSettings settings, const std::filesystem::path& folder, BackendApi api,
                 const Engine::IClock& clock, Dispatcher dispatch);

    void Start(std::int64_t activeSession);
    void NewSession(std::int64_t activeSession);
    void SetUser(std::int64_t user) { _user = user; }

    // Journals what the server wants to hear.
    void Write(const EnrichedEvent& event);
    // Uploads a batch when one is due: of this session, of events without a player, or of earlier sessions.
    void Pump();

private:
    void RefreshLogConfiguration();
    bool SubmitEvents(SessionManager::Reading reading);
    // Gives a line without a player the present one. False for one that cannot be read.
    bool Prepare(std::string& line) const;

    PipelineSettings _settings;
    LogConfigurationManager _configurations;
    SessionManager _sessions;
    BackendApi _api;
    const Engine::IClock& _clock;
    Dispatcher _dispatch;
    LogConfiguration _configuration;
    RateLimiter _limiter;
    bool _needsConfiguration = false;
    std::chrono::nanoseconds _lastFlush;
    int _pending = 0; // of this session, since the last flush
    std::int64_t _user = 0;
};

} // namespace Vorsk::Dorvik::Client
