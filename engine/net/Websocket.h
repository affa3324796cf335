/*
 * Offers the IWebsocket operations for one connection and keeps its data in an implementation
 * defined elsewhere, so that code including this header doesn't compile the networking behind it.
 */
#pragma once

#include "engine/base/Clock.h"
#include "engine/net/IWebsocket.h"

#include <memory>
#include <string>

namespace Engine
{

class Network;

class Websocket final : public IWebsocket
{
public:
    // The clock goes on while the device sleeps. Several threads read it.
    Websocket(Network& network, std::string url,
              std::shared_ptr<const IClock> clock = std::make_shared<SystemClock>());
    ~Websocket() override;

    void SetHeaders(HttpHeaders headers) override;
    void Connect() override;
    Task<> CloseAsync() override;
    WebsocketState State() const override;
    void Send(std::string text) override;
    void DispatchMessages() override;

private:
    struct Implementation;

    // Shared, so work still under way can hold it beyond the life of this object.
    std::shared_ptr<Implementation> _implementation;
};

} // namespace Engine
