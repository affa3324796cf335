#pragma once

#include "engine/stage/Rect.h"
#include "ui/screen/ExtensionMethods.h"

// The distance of each edge of a rectangle from its anchors, inwards.
// Nothing in the game uses this.
namespace Vorsk::Shared
{

inline void SetLeft(Engine::Rect& rect, float left)
{
    rect.SetOffsetMin(WithNewX(rect.OffsetMin(), left));
}

inline void SetRight(Engine::Rect& rect, float right)
{
    rect.SetOffsetMax(WithNewX(rect.OffsetMax(), -right));
}

inline void SetTop(Engine::Rect& rect, float top)
{
    rect.SetOffsetMax(WithNewY(rect.OffsetMax(), -top));
}

inline void SetBottom(Engine::Rect& rect, float bottom)
{
    rect.SetOffsetMin(WithNewY(rect.OffsetMin(), bottom));
}

} // namespace Vorsk::Shared
