#pragma once

#include "engine/stage/ComponentType.h"

namespace Engine
{

void AddInterface(ComponentRegistry& components); // Rect, Canvas, Image, controls, layouts, LocalizedText

} // namespace Engine
