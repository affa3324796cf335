/*
 * Moves objects through the world along x and y and leaves their z alone. Both flights hand the
 * stage's tweens a function of the progress, which finds the point with PointOnSegment and puts
 * the object there. It reads the start on its first call, not when the flight is made, so the
 * object may still be placed in between.
 */
#include "engine/stage/motion/Flight.h"

#include "engine/base/Errors.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <utility>

namespace Engine
{

namespace
{

Vec2f PlaceOf(const Object& object)
{
    const Vec3f place = object.WorldPosition();
    return {place.x, place.y};
}

void PlaceAt(Object& object, Vec2f place)
{
    object.SetWorldPosition({place.x, place.y, object.WorldPosition().z});
}

float Along(const Curve& curve, float progress)
{
    return curve.Keys.empty() ? progress : curve.At(progress);
}

} // namespace

Vec2f PointOnSegment(Vec2f start, Vec2f end, const FlightSegment& segment, float progress)
{
    const Vec2f way = end - start;
    return start + Vec2f{way.x * Along(segment.X, progress), way.y * Along(segment.Y, progress)};
}

Tween FlyThrough(Object& object, std::vector<Vec2f> points, std::vector<FlightSegment> segments)
{
    if (points.empty() || points.size() != segments.size())
        throw InvalidOperationError("A flight needs one segment for each of its points.");
    float seconds = 0;
    for (const FlightSegment& segment : segments)
        seconds += segment.Seconds;

    auto move = [&object, points = std::move(points), segments = std::move(segments), seconds,
                 start = std::optional<Vec2f>()](float progress) mutable
    {
        if (!start)
            start = PlaceOf(object);
        // At the end the time is infinite, so that rounding in the sum can't leave the object
        // short of its last point.
        float time = progress < 1 ? progress * seconds : std::numeric_limits<float>::infinity();
        std::size_t index = 0;
        // Takes off the segments already flown. With segments of 1 and 3 seconds, progress 0.5 is
        // 2 seconds: 1 is left for the second segment, a third of its time.
        for (; index + 1 < segments.size() && time >= segments[index].Seconds; ++index)
            time -= segments[index].Seconds;
        const float length = segments[index].Seconds;
        PlaceAt(object, PointOnSegment(index == 0 ? *start : points[index - 1], points[index],
                                       segments[index], length > 0 ? std::min(time / length, 1.0f) : 1));
    };
    return object.Stage().Tweens.Add(object, seconds, std::move(move)).Ease(Ease::Linear);
}

Tween FlyTo(Object& object, Object& target, FlightSegment segment)
{
    const float seconds = segment.Seconds;
    auto move = [&object, target = Ref<Object>(target), end = PlaceOf(target), segment = std::move(segment),
                 start = std::optional<Vec2f>()](float progress) mutable
    {
        if (!start)
            start = PlaceOf(object);
        // A dead target leaves the end where it was last read, at the latest when the flight was
        // made.
        if (target)
            end = PlaceOf(*target);
        PlaceAt(object, PointOnSegment(*start, end, segment, progress));
    };
    return object.Stage().Tweens.Add(object, seconds, std::move(move)).Ease(Ease::Linear);
}

} // namespace Engine
