#include "core/storage/RetryTimer.h"

#include "core/storage/Backend.h"
#include "engine/base/FrameClock.h"

#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

RetryTimer::RetryTimer(const Online::IConnectionHandler& connection, Engine::FrameClock& clock,
                       std::function<void()> tryAgain)
    : _connection(connection)
    , _clock(clock)
    , _tryAgain(std::move(tryAgain))
{
}

void RetryTimer::Start()
{
    if (!std::exchange(_isRunning, true))
        _tasks.Start(WaitAsync());
}

Engine::Task<> RetryTimer::WaitAsync()
{
    co_await _clock.DelayAsync(std::chrono::seconds(30));
    _isRunning = false;
    if (_connection.IsConnected())
        _tryAgain();
}

} // namespace Vorsk::Shared
