#pragma once

#include "analytics/outside/LoggedSdks.h"
#include "app/Root.h"
#include "engine/base/Clock.h"
#include "engine/base/GameServices.h"
#include "engine/base/Notifications.h"
#include "engine/base/Sharing.h"
#include "engine/base/Store.h"
#include "engine/base/SupportDesk.h"
#include "engine/stage/window/DesktopApplication.h"
#include "engine/stage/window/DesktopDevice.h"

#include <string>
#include <utility>

namespace Vorsk::Shared
{

// What a desktop has to offer: a window, and nobody who sells or reminds.
class DesktopPlatform
{
public:
    DesktopPlatform(std::string version, Engine::Window& window, Engine::DesktopDevice& device)
        : _application(std::move(version), window)
        , _device(device)
    {
    }

    operator Platform()
    {
        return {_application, _device,       _clock,          _notifications, _store,      _gameServices,
                _attribution, _appAnalytics, _crashReporting, _shareSheet,    _supportDesk};
    }

private:
    Engine::DesktopApplication _application;
    Engine::DesktopDevice& _device;
    Engine::SystemClock _clock;
    Engine::NoNotifications _notifications;
    Engine::NoStore _store;
    Engine::NoGameServices _gameServices;
    LoggedAttributionSdk _attribution;
    LoggedAppAnalyticsSdk _appAnalytics;
    CrashReporting::LoggedCrashReportingSdk _crashReporting;
    Engine::LetterShareSheet _shareSheet{_application};
    Engine::LinkSupportDesk _supportDesk{_application};
};

} // namespace Vorsk::Shared
