#include "analytics/client/Dorvik.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <optional>
#include <utility>

namespace Vorsk::Dorvik::Client
{

namespace
{

DorvikConfiguration Checked(DorvikConfiguration configuration)
{
    const auto demand = [](bool isFine, const char* message)
    {
        if (!isFine)
            throw Engine::ArgumentError(message);
    };
    demand(configuration.ApplicationId > 0, "Application ID must be greater than 0.");
    demand(configuration.User >= 0, "User must be greater or equals to 0.");
    demand(!configuration.Backend.Endpoint.empty(), "Endpoint must not be null or empty.");
    demand(!configuration.StorageLocation.empty(), "StorageLocation must not be null or empty.");
    demand(!configuration.Backend.AuthorizationToken.empty(), "Authorization Token must not be null.");
    std::filesystem::create_directories(configuration.StorageLocation);
    return configuration;
}

} // namespace

Dorvik::Dorvik(DorvikConfiguration configuration, ISessionIdProvider& sessions, HttpExchange exchange,
               const Engine::IClock& clock, DataPipeline::Dispatcher dispatch)
    : _configuration(Checked(std::move(configuration)))
    , _clock(clock)
    , _pipeline(_configuration.Pipeline, _configuration.StorageLocation,
                BackendApi(_configuration.Backend, std::move(exchange), clock), clock, std::move(dispatch))
    , _journaledSession(sessions.GetSession())
    , _user(_configuration.User)
    , _session(_journaledSession)
    , _sessionChanged(sessions.SessionChangeCallback().Connect(
          [this](std::int64_t session)
          {
              const std::lock_guard lock(_mutex);
              _session = session;
          }))
{
    _pipeline.Start(_journaledSession);
    _thread = std::thread([this] { EventPumpLoop(); });
}

Dorvik::~Dorvik()
{
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_all();
    _thread.join();
}

void Dorvik::Submit(std::int64_t id, std::int32_t priority, std::string group, Fields fields)
{
    EnrichedEvent event{{.arg = std::move(fields), .id = id}, std::move(group), priority};
    const std::lock_guard lock(_mutex);
    if (_queue.size() < _configuration.SubmissionQueueSize)
        _queue.push_back(std::move(event));
    else
        ++_overflow;
}

void Dorvik::SetUser(std::int64_t user)
{
    const std::lock_guard lock(_mutex);
    _user = user;
}

int Dorvik::SubmissionQueueOverflow() const
{
    const std::lock_guard lock(_mutex);
    return _overflow;
}

void Dorvik::EventPumpLoop()
{
    for (;;)
    {
        bool isIdle = true;
        try
        {
            isIdle = !PumpOnce();
        }
        catch (...)
        {
            Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        }
        std::unique_lock lock(_mutex);
        if (_isEnding && _queue.empty())
            return;
        if (isIdle)
            _changed.wait_for(lock, _configuration.PumpInterval, [this] { return _isEnding; });
    }
}

bool Dorvik::PumpOnce()
{
    std::optional<EnrichedEvent> event;
    std::int64_t user = 0;
    std::int64_t session = 0;
    bool isEnding = false;
    {
        const std::lock_guard lock(_mutex);
        if (!_queue.empty())
        {
            event = std::move(_queue.front());
            _queue.pop_front();
        }
        user = _user;
        session = _session;
        isEnding = _isEnding;
    }

    _pipeline.SetUser(user);
    if (std::exchange(_journaledSession, session) != session)
        _pipeline.NewSession(session);
    if (event)
    {
        event->Event.app = _configuration.ApplicationId;
        event->Event.created = Timestamp();
        event->Event.session = session;
        event->Event.user = user;
        _pipeline.Write(*event);
    }
    if (!isEnding)
        _pipeline.Pump();
    return event.has_value();
}

// Two equal events in one millisecond must not look like one that arrived twice.
std::int64_t Dorvik::Timestamp()
{
    const std::int64_t now = _clock.UtcNow().UnixMilliseconds();
    const bool isSameMoment = now <= _lastTimestamp && _lastTimestamp - now < 1000;
    return _lastTimestamp = isSameMoment ? _lastTimestamp + 1 : now;
}

} // namespace Vorsk::Dorvik::Client
