#pragma once

#include "core/storage/Backend.h"
#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// What the server is to hear of. It is written down before it is sent, and stays written down until it has
// arrived, also when the game ends meanwhile.
template <class T>
class Outbox
{
public:
    // Answers whether it has arrived.
    using Send = std::function<Engine::Task<bool>(T)>;

    Outbox(IMutableStorage<std::vector<T>>& unsent, Online::IConnectionHandler& connection,
           const Online::ICurrentUser& user, Engine::FrameClock& clock, Send send)
        : _unsent(unsent)
        , _connection(connection)
        , _user(user)
        , _send(std::move(send))
        , _connected(connection.OnConnected.Connect([this] { SendAll(); }))
        , _retry(connection, clock, [this] { SendAll(); })
    {
        LoadOrReset(_unsent);
    }

    void Add(T record)
    {
        _unsent.Data().push_back(std::move(record));
        _unsent.Save();
        SendAll();
    }

private:
    void SendAll()
    {
        if (_sending.IsEmpty())
            _sending.Start(SendAllAsync());
    }

    Engine::Task<> SendAllAsync()
    {
        while (_connection.IsConnected() && !_unsent.Data().empty())
        {
            const std::int64_t player = _user.UserId();
            const bool hasArrived = co_await _send(_unsent.Data().front());
            if (player != _user.UserId() || _unsent.Data().empty())
                continue; // he keeps his own
            std::vector<T>& records = _unsent.Data();
            if (!hasArrived)
            {
                // The server may never take it, so the others go first.
                std::rotate(records.begin(), records.begin() + 1, records.end());
                co_return _retry.Start();
            }
            records.erase(records.begin());
            _unsent.Save();
        }
    }

    IMutableStorage<std::vector<T>>& _unsent;
    Online::IConnectionHandler& _connection;
    const Online::ICurrentUser& _user;
    const Send _send;
    Engine::Connection _connected;
    RetryTimer _retry;
    Engine::TaskScope _sending;
};

} // namespace Vorsk::Shared
