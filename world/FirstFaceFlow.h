#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class AvatarEditorController;
class IUserProfileManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaTopAreaController;
class NavBarView;
class NextLevelButton;
class WorldEffectSequencer;

// A player who has a pet makes a face and a name. What the server remembers of somebody who is back wins.
class FirstFaceFlow
{
public:
    FirstFaceFlow(Engine::Stage& stage, Shared::AvatarEditorController& editor,
                  Shared::IUserProfileManager& profiles, Shared::WorldInputToggler& input, NavBarView& navBar,
                  MetaTopAreaController& topArea, NextLevelButton& nextLevel, WorldEffectSequencer& effects)
        : _stage(stage)
        , _editor(editor)
        , _profiles(profiles)
        , _input(input)
        , _navBar(navBar)
        , _topArea(topArea)
        , _nextLevel(nextLevel)
        , _effects(effects)
    {
    }

    Engine::Task<> ShowAvatarEditorAsync();

private:
    Engine::Stage& _stage;
    Shared::AvatarEditorController& _editor;
    Shared::IUserProfileManager& _profiles;
    Shared::WorldInputToggler& _input;
    NavBarView& _navBar;
    MetaTopAreaController& _topArea;
    NextLevelButton& _nextLevel;
    WorldEffectSequencer& _effects;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World
