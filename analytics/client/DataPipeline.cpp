#include "analytics/client/DataPipeline.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <exception>
#include <optional>
#include <string>
#include <utility>

namespace Vorsk::Dorvik::Client
{

DataPipeline::DataPipeline(PipelineSettings settings, const std::filesystem::path& folder, BackendApi api,
                           const Engine::IClock& clock, Dispatcher dispatch)
    : _settings(settings)
    , _configurations(folder)
    , _sessions(FileStreamDataChunks(folder), folder)
    , _api(std::move(api))
    , _clock(clock)
    , _dispatch(std::move(dispatch))
    , _configuration(_configurations.Load())
    , _limiter(clock, std::max(0, _configuration.ratePerSecond))
    // Who may upload nothing hears of no new configuration either, unless it asks.
    , _needsConfiguration(_configuration.version == 0 || _configuration.ratePerSecond <= 0)
    , _lastFlush(clock.Monotonic())
{
}

void DataPipeline::Start(std::int64_t activeSession)
{
    _sessions.Start(activeSession);
}

void DataPipeline::NewSession(std::int64_t activeSession)
{
    _sessions.NewSession(activeSession);
    _pending = 0; // what is left of the old one goes with the earlier sessions
}

void DataPipeline::Write(const EnrichedEvent& event)
{
    if (!_configuration.IsWanted(event.Event.id, event.Priority, event.Group))
        return;
    const std::string line = Engine::ToJson(event.Event);
    if (event.Event.user == 0)
        _sessions.WriteUnknownUser(line);
    else if (_sessions.Write(line))
    {
        ++_pending;
        _dispatch(event.Event);
    }
}

void DataPipeline::Pump()
{
    if (!_api.Available())
        return;
    if (std::exchange(_needsConfiguration, false))
        RefreshLogConfiguration();

    const int limit = std::min(_settings.MaxBatchSize, _limiter.TokensPerSecond);
    const auto count = static_cast<std::size_t>(limit);
    if (_pending > 0 && (_pending >= limit || _clock.Monotonic() - _lastFlush >= _settings.FlushInterval))
    {
        if (_limiter.Peek(std::min(_pending, limit)) && SubmitEvents(_sessions.Read(count)))
        {
            _lastFlush = _clock.Monotonic();
            _pending = 0;
        }
        return;
    }
    // Without a player they stay where they are.
    if (_user != 0)
        SubmitEvents(_sessions.ReadUnknownUser(count));
    SubmitEvents(_sessions.ReadSecondary(count));
}

void DataPipeline::RefreshLogConfiguration()
{
    std::optional<LogConfiguration> configuration = _api.FetchLogConfiguration();
    if (!configuration)
        return;
    configuration->ratePerSecond = std::max(0, configuration->ratePerSecond);
    _configuration = *std::move(configuration);
    _limiter.TokensPerSecond = _configuration.ratePerSecond;
    _configurations.Save(_configuration);
}

bool DataPipeline::SubmitEvents(SessionManager::Reading reading)
{
    if (reading.Entries.empty() || _limiter.ShouldThrottle(static_cast<std::int64_t>(reading.Entries.size())))
        return false;
    // A line that a crash or a dying disk has damaged would make the server refuse the whole batch, for ever.
    std::erase_if(reading.Entries, [this](std::string& line) { return !Prepare(line); });
    if (!reading.Entries.empty())
    {
        const std::optional<IngestionResponse> answer = _api.SubmitEvents(reading.Entries);
        if (!answer)
            return false;
        _needsConfiguration |= answer->config != _configuration.version;
    }
    reading.Commit();
    return true;
}

bool DataPipeline::Prepare(std::string& line) const
{
    try
    {
        auto event = Engine::FromJson<RawEvent>(line);
        if (event.user == 0)
        {
            event.user = _user;
            line = Engine::ToJson(event);
        }
        return true;
    }
    catch (...)
    {
        Engine::Log(Engine::LogLevel::Exception, std::current_exception());
        return false;
    }
}

} // namespace Vorsk::Dorvik::Client
