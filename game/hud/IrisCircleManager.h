#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"

#include <boost/describe/class.hpp>

#include <functional>

namespace Vorsk::Shared
{
class PetAnimator;
}

namespace Vorsk::Game
{

class GameScreenView;
class SwitcherGridView;

// Closes the picture round the pet when a rescue or lure level is failed, and opens it again.
class IrisCircleManager : public Engine::Component
{
public:
    Engine::AssetPath<Engine::Template> Iris{"game/hud/Iris"}; // its clips close and open it

    // Both end when the picture stands still.
    Engine::Task<> IrisSequence(bool lure) { co_await Run(CloseAsync(lure)); }
    Engine::Task<> ReverseIrisSequence(bool stillFailed) { co_await Run(OpenAsync(stillFailed)); }

    void Construct(Engine::Assets& assets, SwitcherGridView& gridView, GameScreenView& hud)
    {
        _assets = &assets;
        _gridView = &gridView;
        _hud = &hud;
    }

private:
    Engine::Task<> CloseAsync(bool lure);
    Engine::Task<> OpenAsync(bool stillFailed);
    // None when the level has none.
    Shared::PetAnimator* FindPet() const;
    // Something else shows in its face while it is held.
    bool IsPetHeld() const;
    void MoveCameraTo(Engine::Vec2f place, std::function<float()> size) const;

    Engine::Assets* _assets = nullptr;
    SwitcherGridView* _gridView = nullptr;
    GameScreenView* _hud = nullptr;
    Engine::Ref<Engine::Object> _iris;
    Engine::Vec3f _cachedSwitcherPosition;
    Engine::Vec3f _cachedCameraPosition;
};
BOOST_DESCRIBE_STRUCT(IrisCircleManager, (), (Iris))

} // namespace Vorsk::Game
