#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Engine
{
class Camera;
class Template;
} // namespace Engine

namespace Vorsk::Game
{

class DamagePop;
class PetViewHealthBar;

// What floats over an item of the pet board: its health, and the damage of a hit. It lies on a canvas of its
// own and follows the item.
class PetViewUserInterface : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> PopAnchor;
    Engine::Asset<Engine::Template> Pop; // of a DamagePop
    Engine::Ref<PetViewHealthBar> HealthBar;

    void Initialize(Engine::Object& canvas, bool isPetOnTheRight);
    void OnHit(int value, int currentHealth, int maxHealth);
    // Without a hit.
    void ShowProgress(int currentHealth, int maxHealth) const;
    void UpdatePosition(Engine::Vec3f world, const Engine::Camera& camera) const;

private:
    Engine::Vec3f FindPlaceForPop() const;
    Engine::Vec3f GetPlaceOnCanvas(Engine::Vec3f world, const Engine::Camera& camera) const;

    Engine::Ref<Engine::Object> _canvas;
    Engine::Ref<DamagePop> _activePop;
    bool _isPetOnTheRight = false;
};
BOOST_DESCRIBE_STRUCT(PetViewUserInterface, (), (PopAnchor, Pop, HealthBar))

} // namespace Vorsk::Game
