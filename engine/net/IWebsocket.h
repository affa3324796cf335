#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/net/IHttpClient.h"

#include <string>
#include <string_view>

namespace Engine
{

enum class WebsocketState
{
    Connecting,
    Open,
    Closing,
    Closed,
    Aborted // the connection was lost or never came about
};

enum class WebsocketCloseCode : int
{
    Normal = 1000,
    Missing = 1005, // the server closed without naming a code
    Abnormal = 1006 // no proper close: refused, cut off, silent for too long
};

// A connection for text messages to one address. It is made unconnected and may be connected again after
// every close. Everything is raised on the main thread: messages inside DispatchMessages, the rest when the
// worker delivers.
class IWebsocket
{
public:
    virtual ~IWebsocket() = default;

    // Replaces the headers that the next Connect sends.
    virtual void SetHeaders(HttpHeaders headers) = 0;

    // Starts an attempt, which ends in OnOpen, or in OnError and OnClose. Nothing happens unless the state is
    // Closed or Aborted.
    virtual void Connect() = 0;

    // Ends after OnClose, at once when there is nothing to close. An attempt that still runs is given up.
    virtual Task<> CloseAsync() = 0;

    virtual WebsocketState State() const = 0;

    // Doesn't wait. A message is lost when the connection is not open or breaks before it is sent.
    virtual void Send(std::string text) = 0;

    // Raises OnMessage for everything received since the last call, in order.
    virtual void DispatchMessages() = 0;

    Event<> OnOpen;
    Event<std::string_view> OnError; // why an attempt failed; OnClose follows
    Event<WebsocketCloseCode> OnClose;
    Event<std::string_view> OnMessage;
};

} // namespace Engine
