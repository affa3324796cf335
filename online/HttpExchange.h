#pragma once

#include "engine/base/Task.h"
#include "engine/net/IHttpClient.h"

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Shared::Online
{

// An exchange that ends within 7 seconds of game time, with an error at the latest.
Engine::Task<Engine::HttpResponse> SendInTimeAsync(Engine::IHttpClient& http, Engine::FrameClock& clock,
                                                   Engine::HttpRequest request);

} // namespace Vorsk::Shared::Online
