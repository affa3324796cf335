#pragma once

#include "core/storage/Backend.h"

namespace Vorsk::Shared::Online
{

// Nobody connects by himself while the account changes. However that ends, the game goes online again.
class NoReconnection
{
public:
    explicit NoReconnection(IConnectionHandler& connection)
        : _connection(connection)
    {
        _connection.AutoReconnect = false;
    }
    ~NoReconnection() { _connection.AutoReconnect = true; }
    NoReconnection(const NoReconnection&) = delete;
    NoReconnection& operator=(const NoReconnection&) = delete;

private:
    IConnectionHandler& _connection;
};

} // namespace Vorsk::Shared::Online
