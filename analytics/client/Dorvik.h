#pragma once

#include "analytics/client/DataPipeline.h"
#include "analytics/events/IEventProducer.h"
#include "analytics/events/ISessionIdProvider.h"
#include "engine/base/Clock.h"
#include "engine/base/Event.h"

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>

namespace Vorsk::Dorvik::Client
{

struct DorvikConfiguration
{
    std::int64_t ApplicationId = 0; // at least 1
    std::int64_t User = 0;          // 0 while nobody is signed in
    BackendAddress Backend;
    std::filesystem::path StorageLocation; // made when it is missing
    std::size_t SubmissionQueueSize = 256;
    PipelineSettings Pipeline = {};
    std::chrono::milliseconds PumpInterval{113};
};

// Takes events from any thread without making it wait, keeps them in a journal on the device, and uploads
// them in small batches. What was journaled arrives, also after a crash; what arrives twice is the same to
// the letter.
//
// A thread of its own does the work. When the client goes, it writes what was submitted and leaves the rest
// to the next run.
class Dorvik final : public IEventProducer
{
public:
    // Throws an ArgumentError that says which setting is missing. `exchange` and `dispatch` are called on the
    // client's thread, so whoever owns `exchange` ends a running one before the client goes.
    Dorvik(DorvikConfiguration configuration, ISessionIdProvider& sessions, HttpExchange exchange,
           const Engine::IClock& clock, DataPipeline::Dispatcher dispatch);
    ~Dorvik() override;

    void Submit(std::int64_t id, std::int32_t priority, std::string group, Fields fields) override;

    // Events that still wait are counted as this player's.
    void SetUser(std::int64_t user);

    // Events that came while the queue was full, and are lost.
    int SubmissionQueueOverflow() const;

private:
    void EventPumpLoop();
    // One event, or one upload. False when there was no event.
    bool PumpOnce();
    std::int64_t Timestamp();

    const DorvikConfiguration _configuration;
    const Engine::IClock& _clock;
    DataPipeline _pipeline;
    std::int64_t _lastTimestamp = 0;
    std::int64_t _journaledSession;

    mutable std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<EnrichedEvent> _queue;
    std::int64_t _user;
    std::int64_t _session;
    int _overflow = 0;
    bool _isEnding = false;

    Engine::Connection _sessionChanged;
    std::thread _thread;
};

} // namespace Vorsk::Dorvik::Client
