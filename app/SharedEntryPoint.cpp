#include "app/SharedEntryPoint.h"

#include "analytics/outside/CrashReportBehaviour.h"
#include "analytics/outside/CrashReportService.h"
#include "economy/OvrinIAPManager.h"
#include "game/AudioBanks.h"
#include "ui/lookups/GoalIconFactory.h"

namespace Vorsk::Shared
{

Engine::Task<> SharedEntryPoint::StartAsync()
{
    _tasks.Start(_iapManager.Init()); // the store may take as long as it likes
    _tasks.Start(_goalIcons.LoadAllAssetsAsync());
    co_await _crashReports.InitializeAsync(_crashReportService);
    co_await Game::AddBankAsync(_bankLoader, _audioService, "Common");
}

} // namespace Vorsk::Shared
