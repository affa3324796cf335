#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"

namespace Vorsk::Shared
{
class ILevelProgressionManager;
class LazyPrefabLoader;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class ForeshadowBarView;
class ForeshadowLadderView;

// Opens the ladder when its bar is touched.
class ForeshadowLadderController final : public Engine::IStartable
{
public:
    ForeshadowLadderController(ForeshadowBarView& bar, Shared::LazyPrefabLoader& screens,
                               const Shared::ILevelProgressionManager& progression);

    void Start() override;
    // Also when it is about to open.
    void Close();

private:
    Engine::Task<> OpenForeshadowLadder();

    ForeshadowBarView& _bar;
    Shared::LazyPrefabLoader& _screens;
    const Shared::ILevelProgressionManager& _progression;
    Engine::Connection _clicked;
    Engine::Ref<ForeshadowLadderView> _opened;
    Engine::TaskScope _ladder; // while it is open
};

} // namespace Vorsk::World
