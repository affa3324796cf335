#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Audio
{
class AudioBankLoader;
class IAudioService;
} // namespace Vorsk::Audio

namespace Vorsk::CrashReporting
{
class CrashReportBehaviour;
class ICrashReportService;
} // namespace Vorsk::CrashReporting

namespace Vorsk::Shared
{

class GoalIconFactory;
class OvrinIAPManager;

// Starts what the whole game needs and takes its time, beside the first scene.
class SharedEntryPoint final : public Engine::IAsyncStartable
{
public:
    SharedEntryPoint(Audio::AudioBankLoader& bankLoader, Audio::IAudioService& audioService,
                     CrashReporting::CrashReportBehaviour& crashReports,
                     CrashReporting::ICrashReportService& crashReportService, OvrinIAPManager& iapManager,
                     GoalIconFactory& goalIcons)
        : _bankLoader(bankLoader)
        , _audioService(audioService)
        , _crashReports(crashReports)
        , _crashReportService(crashReportService)
        , _iapManager(iapManager)
        , _goalIcons(goalIcons)
    {
    }

    Engine::Task<> StartAsync() override;

private:
    Audio::AudioBankLoader& _bankLoader;
    Audio::IAudioService& _audioService;
    CrashReporting::CrashReportBehaviour& _crashReports;
    CrashReporting::ICrashReportService& _crashReportService;
    OvrinIAPManager& _iapManager;
    GoalIconFactory& _goalIcons;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
