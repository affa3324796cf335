#include "app/SharedEntryPoint.h"

#include "analytics/outside/CrashReportService.h"
#include "app/GameServicesInit.h"
#include "core/NotificationManager.h"
#include "core/NotificationScheduler.h"
#include "economy/store/OvrinIAPManager.h"
#include "scenes/AudioBanks.h"
#include "ui/lookups/GoalIconFactory.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Shared
{

Engine::Task<> SharedEntryPoint::StartAsync()
{
    // First, since the player may leave at once.
    _notificationScheduler.SetupLocalizationText([this](const std::string& key)
                                                 { return _texts.GetSharedString(key); });
    // These may take as long as they like.
    _tasks.Start(_gameServicesInit.StartAsync());
    _tasks.Start(_iapManager.Init());
    _tasks.Start(_goalIcons.LoadAllAssetsAsync());
    co_await _crashReportService.InitializeAsync();
    co_await Game::AddBankAsync(_bankLoader, _audioService, "Common");
    if (_notificationManager.ShouldRequestUserPermission())
        _tasks.Start(_notificationManager.RequestUserPermission(false));
}

} // namespace Vorsk::Shared
