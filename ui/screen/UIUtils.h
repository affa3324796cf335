#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"

#include <vector>

namespace Engine
{
class Object;
class Stage;
} // namespace Engine

namespace Vorsk::Shared
{

// A value that was designed for a screen of 9 to 16, for a screen of this size.
float GetCorrectResolutionValue(Engine::Vec2f screen, float value);

// A short bounce by a part of its size. One that still runs ends first.
void BounceRect(Engine::Object& rect, float scale);

// Where rewards appear before they fly: rows of three in the upper part of an interface of this size, the
// middle one first.
std::vector<Engine::Vec3f> GetRewardSpawnPoints(Engine::Vec2f screen, int numberOfItems);

// The upper left corner for a thing that is to stay in a box, with a margin, measured from the box's own
// upper left corner. What is too large for the box reaches over its left and upper edge.
Engine::Vec2f TopLeftConstrained(Engine::Vec2f place, Engine::Vec2f size, Engine::Vec2f box, float margin);

// Before a list changes by itself, or the finger would press somebody else there, or nobody.
Engine::Task<> UntilNobodyTouches(Engine::Stage& stage);

} // namespace Vorsk::Shared
