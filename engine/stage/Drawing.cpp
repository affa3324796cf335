/*
 * Adds the component types for pictures, masks, cameras and texts to the registry that the caller
 * passes in.
 */
#include "engine/stage/Camera.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Text.h"

namespace Engine
{

void AddDrawing(ComponentRegistry& components)
{
    components.Add<SpriteRenderer>();
    components.Add<SpriteMask>();
    components.Add<MaskGroup>();
    components.Add<Camera>();
    components.Add<Text>();
}

} // namespace Engine
