#pragma once

#include "engine/base/Completion.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "ui/screen/Navigation.h"
#include "world/screens/MetaScreenId.h"

#include <array>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::World
{

class MetaScreensView;
class NavBarView;
class SnappingWorldCameraController;

// Takes the player from page to page, by the bar or because the game leads him there.
class MetaNavigationController final : public Engine::IStartable, public Shared::INavigation
{
public:
    MetaNavigationController(SnappingWorldCameraController& camera, NavBarView& navBar,
                             MetaScreensView& screens, Dorvik::Events::Meta& tracking,
                             Audio::IAudioService& audio);

    void Start() override;

    // The page that is shown, or the one that is on its way.
    MetaScreenId CurrentScreenId() const { return _current; }
    bool IsUnderWay() const { return _moves > 0; }

    Engine::Event<MetaScreenId> OnNavigationStarted;
    // The player is where he wanted to go. Whoever leads him somewhere awaits his arrival instead.
    Engine::Event<MetaScreenId> OnNavigationFinished;

    // Ends when the pages rest again.
    Engine::Task<> NavigateTo(MetaScreenId id);

    bool CanNavigate() const override { return true; }
    void NativeNavigate(int navigateTo) override;

private:
    void OnButtonClicked(MetaScreenId id);
    void SetOut(MetaScreenId id);
    Engine::Task<> MoveAsync(MetaScreenId id);

    SnappingWorldCameraController& _camera;
    NavBarView& _navBar;
    MetaScreensView& _screens;
    Dorvik::Events::Meta& _tracking;
    Audio::IAudioService& _audio;

    MetaScreenId _current = MetaScreenId::Home;
    bool _isLed = false; // there, by the game
    int _moves = 0;      // under way
    Engine::Completion<> _arrival;
    std::array<Engine::Connection, 2> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
