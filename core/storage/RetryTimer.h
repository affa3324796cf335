#pragma once

#include "engine/base/TaskScope.h"

#include <functional>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
}

// Tries again after 30 seconds what hasn't reached the server. Without a connection it doesn't: whoever sends
// begins anew with the next one.
class RetryTimer
{
public:
    RetryTimer(const Online::IConnectionHandler& connection, Engine::FrameClock& clock,
               std::function<void()> tryAgain);

    // Once, however often it is called meanwhile.
    void Start();

private:
    Engine::Task<> WaitAsync();

    const Online::IConnectionHandler& _connection;
    Engine::FrameClock& _clock;
    std::function<void()> _tryAgain;
    bool _isRunning = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
