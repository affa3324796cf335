#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Audio
{
class AudioBankLoader;
class IAudioService;
} // namespace Vorsk::Audio

namespace Vorsk::Core
{
class NotificationManager;
class NotificationScheduler;
} // namespace Vorsk::Core

namespace Vorsk::CrashReporting
{
class ICrashReportService;
} // namespace Vorsk::CrashReporting

namespace Vorsk::Shared
{

class GameServicesInit;
class GoalIconFactory;
class LocalizationUtil;
class OvrinIAPManager;

// Starts what the whole game needs and takes its time, beside the first scene.
class SharedEntryPoint final : public Engine::IAsyncStartable
{
public:
    SharedEntryPoint(Audio::AudioBankLoader& bankLoader, Audio::IAudioService& audioService,
                     CrashReporting::ICrashReportService& crashReportService,
                     GameServicesInit& gameServicesInit, OvrinIAPManager& iapManager,
                     GoalIconFactory& goalIcons, Core::NotificationManager& notificationManager,
                     Core::NotificationScheduler& notificationScheduler, const LocalizationUtil& texts)
        : _bankLoader(bankLoader)
        , _audioService(audioService)
        , _crashReportService(crashReportService)
        , _gameServicesInit(gameServicesInit)
        , _iapManager(iapManager)
        , _goalIcons(goalIcons)
        , _notificationManager(notificationManager)
        , _notificationScheduler(notificationScheduler)
        , _texts(texts)
    {
    }

    Engine::Task<> StartAsync() override;

private:
    Audio::AudioBankLoader& _bankLoader;
    Audio::IAudioService& _audioService;
    CrashReporting::ICrashReportService& _crashReportService;
    GameServicesInit& _gameServicesInit;
    OvrinIAPManager& _iapManager;
    GoalIconFactory& _goalIcons;
    Core::NotificationManager& _notificationManager;
    Core::NotificationScheduler& _notificationScheduler;
    const LocalizationUtil& _texts;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
