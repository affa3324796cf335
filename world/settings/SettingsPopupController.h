#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"

namespace Engine
{
class IApplication;
}

namespace Vorsk::Shared
{
class IUserProfileManager;
class LazyPrefabLoader;
class LocalizationUtil;

namespace Online
{
struct OnlineEnvironment;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSettingsButtonView;
class SettingsPopupView;

// Opens the settings when their button is touched.
class SettingsPopupController final : public Engine::IStartable
{
public:
    struct Parties
    {
        HomeSettingsButtonView& Button;
        Shared::LazyPrefabLoader& Popups;
        const Shared::IUserProfileManager& Profiles;
        const Shared::Online::OnlineEnvironment& Environment;
        const Engine::IApplication& Application;
        const Shared::LocalizationUtil& Texts;
    };

    explicit SettingsPopupController(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;
    void Show();

private:
    Engine::Task<> ShowAsync();
    Engine::Task<> LazyInit();

    const Parties _with;
    Engine::Ref<SettingsPopupView> _view; // once it has been opened
    Engine::Connection _clicked;
    Engine::TaskScope _opening;
};

} // namespace Vorsk::World
