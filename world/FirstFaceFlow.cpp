/*
 * Leads a player through the avatar editor and back to the home screen. The navigation bar is
 * hidden while the editor is open; afterwards input is locked while the play button is set up, the
 * effect runs and the top area appears.
 */
#include "world/FirstFaceFlow.h"

#include "engine/stage/Stage.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/editor/AvatarEditorController.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"
#include "world/yard/NextLevelButton.h"

#include <chrono>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::StateLock;

Engine::Task<> FirstFaceFlow::ShowAvatarEditorAsync()
{
    _tasks.Start(_navBar.Hide(true));
    Shared::AvatarEditorResult made = co_await _editor.CreateOrUpdateAvatarAsync({}, {});
    _tasks.Start(_navBar.Show(true));
    const Shared::Online::UserProfile& player = _profiles.PlayerUserProfile();
    // A profile that has been set up by now is kept, and what was made in the editor is dropped.
    if (!Shared::HasSetupProfile(&player))
        _profiles.SaveAvatar(std::move(made.Name), made.PlayerAvatar);
    const auto lock = _input.DisableInput(StateLock::World);
    _nextLevel.SetUpPlayButton();
    co_await _stage.Clock.DelayAsync(250ms);
    co_await _effects.AvatarSequence();
    _topArea.Show(player);
}

} // namespace Vorsk::World
