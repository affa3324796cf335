#pragma once

#include "engine/base/EntryPoints.h"
#include "online/IRPCHandler.h"

#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Shared::Online
{

// Takes in the log lines that the server sends to players whom its makers look after. They last for a frame.
class ServerLoggerService final : public Engine::IStartable, public Engine::ITickable
{
public:
    explicit ServerLoggerService(IRPCHandler& rpcHandler)
        : _rpcHandler(rpcHandler)
    {
    }

    void Start() override
    {
        _serverLogged = _rpcHandler.TraceService.OnServerLog.Connect([this](const ServerLogs& logs)
                                                                     { TraceServiceOnServerLog(logs); });
    }
    void Tick() override { _actions.clear(); }

    void TraceServiceOnServerLog(const ServerLogs& logs) { _actions.push_back(logs.logs); }

private:
    IRPCHandler& _rpcHandler;
    std::vector<std::vector<std::string>> _actions;
    Engine::Connection _serverLogged;
};

} // namespace Vorsk::Shared::Online
