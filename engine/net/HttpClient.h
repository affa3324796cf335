#pragma once

#include "engine/net/IHttpClient.h"

namespace Engine
{

class Network;

class HttpClient final : public IHttpClient
{
public:
    explicit HttpClient(Network& network);

    Task<HttpResponse> SendAsync(HttpRequest request) override;

private:
    Network& _network;
};

} // namespace Engine
