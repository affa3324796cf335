#include "game/petviews/PetViewUserInterface.h"

#include "engine/stage/Camera.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Template.h"
#include "game/petviews/DamagePop.h"
#include "game/petviews/PetViewHealthBar.h"

namespace Vorsk::Game
{

void PetViewUserInterface::Initialize(Engine::Object& canvas, bool isPetOnTheRight)
{
    _canvas = canvas;
    _isPetOnTheRight = isPetOnTheRight;
    Owner().SetParent(canvas, Engine::Keep::Local);
    Owner().LocalScale = {1, 1, 1};
    HealthBar->Initialize();
}

void PetViewUserInterface::OnHit(int value, int currentHealth, int maxHealth)
{
    if (!_activePop)
    {
        _activePop = Stage().Instantiate(Pop, *_canvas).Get<DamagePop>();
        _activePop->Owner().SetWorldPosition(FindPlaceForPop());
    }
    _activePop->UpdateValue(value, currentHealth < 1);
    ShowProgress(currentHealth, maxHealth);
}

// Beside the item, since a tag may hang over it, and where the pet comes from, since the next item gets a tag
// as soon as this one has gone. At the edge of the screen it is on the other side.
Engine::Vec3f PetViewUserInterface::FindPlaceForPop() const
{
    constexpr float reach = 50;
    Engine::Vec3f place = PopAnchor->WorldPosition();
    const float left = 2 * Owner().WorldPosition().x - place.x;
    if (_isPetOnTheRight ? place.x + reach > _canvas->Get<Engine::Rect>().Width() : left > reach)
        place.x = left;
    return place;
}

void PetViewUserInterface::ShowProgress(int currentHealth, int maxHealth) const
{
    HealthBar->UpdateProgressionBar(currentHealth, maxHealth);
}

void PetViewUserInterface::UpdatePosition(Engine::Vec3f world, const Engine::Camera& camera) const
{
    Owner().LocalPosition = GetPlaceOnCanvas(world, camera);
}

// From its middle.
Engine::Vec3f PetViewUserInterface::GetPlaceOnCanvas(Engine::Vec3f world, const Engine::Camera& camera) const
{
    const Engine::Vec2f view = camera.ToViewport(world);
    const Engine::Vec2f size = _canvas->Get<Engine::Rect>().Size();
    return {(view.x - 0.5f) * size.x, (view.y - 0.5f) * size.y, 0};
}

} // namespace Vorsk::Game
