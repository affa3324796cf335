#include "online/PingSender.h"

#include "engine/net/IWebsocket.h"

namespace Vorsk::Shared::Online
{

PingSender::PingSender(Engine::IWebsocket& websocket, const Engine::IClock& clock)
    : _webSocket(websocket)
    , _sinceLastPing(clock)
{
    _sinceLastPing.Start();
}

void PingSender::FixedTick()
{
    if (_sinceLastPing.ElapsedSeconds() < 15)
        return;
    _sinceLastPing.Restart();
    if (_webSocket.State() == Engine::WebsocketState::Open)
        _webSocket.Send("ping");
}

} // namespace Vorsk::Shared::Online
