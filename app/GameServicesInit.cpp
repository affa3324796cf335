#include "app/GameServicesInit.h"

#include "core/Debug.h"
#include "engine/base/Application.h"
#include "engine/base/GameServices.h"

namespace Vorsk::Shared
{

Engine::Task<> GameServicesInit::StartAsync()
{
    try
    {
        co_await _services.InitializeAsync("production", _application.DeviceId());
    }
    catch (const std::exception&)
    {
        Debug::LogException(std::current_exception());
    }
}

} // namespace Vorsk::Shared
