#pragma once

#include "engine/base/Curve.h"
#include "engine/stage/Tween.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{

// One stretch of a flight: coins to their counter, a booster to the pet. Each axis has a curve of its own,
// from 0 at the start to 1 at the end, which bends the way; without keys it goes straight.
struct FlightSegment
{
    float Seconds = 1.4f;
    Curve X;
    Curve Y;
};
BOOST_DESCRIBE_STRUCT(FlightSegment, (), (Seconds, X, Y))

// Where a flight stands: the start, then the end of each segment.
Vec2f PointOnSegment(Vec2f start, Vec2f end, const FlightSegment& segment, float progress);

// Flies an object through points of the world, one segment to each, at the pace of the curves.
Tween FlyThrough(Object& object, std::vector<Vec2f> points, std::vector<FlightSegment> segments);
// To a target that may move meanwhile. When the target dies, the flight goes on to where it was last.
Tween FlyTo(Object& object, Object& target, FlightSegment segment);

} // namespace Engine
