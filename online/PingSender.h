#pragma once

#include "engine/base/Clock.h"
#include "engine/base/EntryPoints.h"

namespace Engine
{
class IWebsocket;
}

namespace Vorsk::Shared::Online
{

// Tells the backend every 15 seconds that the player is still there.
class PingSender final : public Engine::IFixedTickable
{
public:
    PingSender(Engine::IWebsocket& websocket, const Engine::IClock& clock);

    void FixedTick() override;

private:
    Engine::IWebsocket& _webSocket;
    Engine::Stopwatch _sinceLastPing;
};

} // namespace Vorsk::Shared::Online
