/*
 * Measures signed distances to the edge of a shape. MeasureFrom runs twice, for the shape and for
 * its inverse, and the difference of the two is the result. Each run spreads squared distances
 * down the columns and then along the rows with one Line, whose buffers are used again for every
 * pass.
 */
#include "engine/stage/DistanceField.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

namespace Engine
{

namespace
{

// Stands for "no covered pixel yet". It is finite because Meet subtracts heights, and infinity
// minus infinity would be no number. A picture without any coverage ends at -100000 everywhere,
// the root of this.
constexpr float far = 1e10f;

// Turns squared distances along one way into those along two: each place takes the lowest of the parabolas
// that stand on the others. Reads and writes every `step`th value.
class Line
{
public:
    explicit Line(int longest)
        : _heights(std::size_t(longest))
        , _lowest(std::size_t(longest))
        , _starts(std::size_t(longest) + 1)
    {
    }

    void Spread(float* values, int step, int count)
    {
        // The values are overwritten below while their old heights are still needed.
        for (int i = 0; i < count; ++i)
            _heights[std::size_t(i)] = values[i * step];

        int last = 0;
        _lowest[0] = 0;
        _starts[0] = -std::numeric_limits<float>::infinity();
        _starts[1] = std::numeric_limits<float>::infinity();
        for (int i = 1; i < count; ++i)
        {
            float start = Meet(_lowest[std::size_t(last)], i);
            // Drops parabolas that the new one hides completely. The first start is minus
            // infinity, so this never goes below index 0.
            while (start <= _starts[std::size_t(last)])
                start = Meet(_lowest[std::size_t(--last)], i);
            ++last;
            _lowest[std::size_t(last)] = i;
            _starts[std::size_t(last)] = start;
            _starts[std::size_t(last) + 1] = std::numeric_limits<float>::infinity();
        }

        int current = 0;
        for (int i = 0; i < count; ++i)
        {
            while (_starts[std::size_t(current) + 1] < float(i))
                ++current;
            const int from = _lowest[std::size_t(current)];
            // Heights {far, 0, far} become {1, 0, 1}: the middle parabola is the lowest at all
            // three places.
            values[i * step] = _heights[std::size_t(from)] + float((i - from) * (i - from));
        }
    }

private:
    // Where the parabola on a later place becomes the lower one.
    float Meet(int before, int after) const
    {
        return (_heights[std::size_t(after)] - _heights[std::size_t(before)] +
                float(after * after - before * before)) /
               float(2 * (after - before));
    }

    std::vector<float> _heights;
    std::vector<int> _lowest;
    std::vector<float> _starts;
};

// From the nearest pixel that is covered.
std::vector<float> MeasureFrom(std::span<const std::uint8_t> coverage, int width, int height, bool isInverse)
{
    std::vector<float> distances(coverage.size());
    std::ranges::transform(coverage, distances.begin(),
                           [isInverse](std::uint8_t value)
                           {
                               // The edge counts as running through a pixel that is half covered.
                               // A coverage of 51 is 0.2, so it lies 0.3 outside and starts at
                               // 0.09; from one half on it starts at 0.
                               const float covered = float(isInverse ? 255 - value : value) / 255;
                               const float toEdge = std::max(0.5f - covered, 0.0f);
                               return covered > 0 ? toEdge * toEdge : far;
                           });
    Line line(std::max(width, height));
    for (int column = 0; column < width; ++column)
        line.Spread(&distances[std::size_t(column)], width, height);
    for (int row = 0; row < height; ++row)
        line.Spread(&distances[std::size_t(row * width)], 1, width);
    // Only now, since squares along columns and rows add up while plain distances don't.
    for (float& distance : distances)
        distance = std::sqrt(distance);
    return distances;
}

} // namespace

std::vector<float> MeasureDistances(std::span<const std::uint8_t> coverage, int width, int height)
{
    std::vector<float> distances = MeasureFrom(coverage, width, height, true);
    const std::vector<float> outside = MeasureFrom(coverage, width, height, false);
    std::ranges::transform(distances, outside, distances.begin(), std::minus());
    return distances;
}

} // namespace Engine
