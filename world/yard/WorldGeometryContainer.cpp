/*
 * Answers for the yard's layout: switches the houses and fences of both teams together, makes lure
 * effects from a template, and works out where pets start running.
 */
#include "world/yard/WorldGeometryContainer.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "world/yard/EndOfContentLureEffectController.h"

#include <algorithm>

namespace Vorsk::World
{

void WorldGeometryContainer::TogglePetHouses(bool toggle)
{
    for (const HomeViewMapper* team : {&Cat, &Dog})
    {
        team->House->SetActive(toggle);
        team->Fence->SetActive(toggle);
    }
}

EndOfContentLureEffectController& WorldGeometryContainer::GetEoCLureEffect()
{
    return Stage()
        .Instantiate(endOfContentLureEffectController, *WorldTypeContainer)
        .Get<EndOfContentLureEffectController>();
}

float WorldGeometryContainer::RunStartX() const
{
    constexpr float halfAPet = 2; // with its tail
    const float width = Engine::Canvas::FromScreen(Stage().Screen, Stage().Screen.Size).x;
    // The one further left wins. With a picture 12 units wide and the target at -5, that is
    // min(-5, -6 - 2) = -8.
    return std::min(nurtureStartRunTarget->WorldPosition().x, -width * Engine::UnitsPerPixel / 2 - halfAPet);
}

} // namespace Vorsk::World
