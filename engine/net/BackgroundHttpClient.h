#pragma once

#include "engine/net/IHttpClient.h"

#include <memory>

namespace Engine
{

class Network;

// For work on a thread of its own: waits for the answer there.
class BackgroundHttpClient
{
public:
    explicit BackgroundHttpClient(Network& network);
    ~BackgroundHttpClient();

    // One request at a time.
    HttpResponse Send(HttpRequest request);

    // Ends a request that is waiting and refuses all others. From any thread.
    void Close();

private:
    struct Running;

    Network& _network;
    std::unique_ptr<Running> _running;
};

} // namespace Engine
