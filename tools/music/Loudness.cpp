/*
 * Measures loudness from the power of a filtered sound. The samples run through a shelf and a high
 * pass, and their squares are averaged over steps of 100 ms, four of which make a block. A first
 * mean over the blocks above -70 sets a limit 10 below itself; the mean of the blocks above both
 * limits is the result.
 */
#include "tools/music/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace Engine
{

Biquad Biquad::HighPass(double frequency, double width, int samplesPerSecond)
{
    const double turn = 2 * std::numbers::pi * frequency / samplesPerSecond;
    const double alpha = std::sin(turn) / (2 * width);
    const double cosine = std::cos(turn);
    const double a0 = 1 + alpha;
    Biquad filter;
    // The three b values add up to zero, so a constant offset in the sound is filtered out.
    filter._b0 = filter._b2 = (1 + cosine) / 2 / a0;
    filter._b1 = -(1 + cosine) / a0;
    filter._a1 = -2 * cosine / a0;
    filter._a2 = (1 - alpha) / a0;
    return filter;
}

Biquad Biquad::HighShelf(double frequency, double decibels, double width, int samplesPerSecond)
{
    // Divided by 40 and not 20 because the shelf applies this gain twice: 4 dB give 1.259, and its
    // square 1.585 is 4 dB.
    const double gain = std::pow(10, decibels / 40);
    const double turn = 2 * std::numbers::pi * frequency / samplesPerSecond;
    const double cosine = std::cos(turn);
    const double slope = 2 * std::sqrt(gain) * std::sin(turn) / (2 * width);
    const double a0 = gain + 1 - (gain - 1) * cosine + slope;
    Biquad filter;
    filter._b0 = gain * (gain + 1 + (gain - 1) * cosine + slope) / a0;
    filter._b1 = -2 * gain * (gain - 1 + (gain + 1) * cosine) / a0;
    filter._b2 = gain * (gain + 1 + (gain - 1) * cosine - slope) / a0;
    filter._a1 = 2 * (gain - 1 - (gain + 1) * cosine) / a0;
    filter._a2 = (gain + 1 - (gain - 1) * cosine - slope) / a0;
    return filter;
}

double Biquad::Filter(double sample)
{
    // The state carries over, so samples must come in order, with a filter for each sound. _first
    // needs the old _second and is therefore updated before it.
    const double filtered = _b0 * sample + _first;
    _first = _b1 * sample - _a1 * filtered + _second;
    _second = _b2 * sample - _a2 * filtered;
    return filtered;
}

double MeasureLoudness(std::span<const float> samples, int samplesPerSecond)
{
    constexpr double silence = -70;
    constexpr double pause = -10; // below the rest
    // The tiny addend keeps the logarithm finite: a power of 0 gives about -200.7.
    const auto loudnessOf = [](double power) { return -0.691 + 10 * std::log10(power + 1e-20); };

    // Blocks of 400 ms, of which each shares three quarters with the next.
    Biquad head = Biquad::HighShelf(1500, 4, 0.7072, samplesPerSecond);
    Biquad low = Biquad::HighPass(38.135, 0.5003, samplesPerSecond);
    // 4800 samples at 48000 per second. A rate below 10 would make this 0, and it is a divisor
    // below.
    const auto step = static_cast<std::size_t>(samplesPerSecond / 10);
    std::vector<double> steps(samples.size() / step);
    for (std::size_t index = 0; index < steps.size() * step; ++index)
    {
        const double heard = low.Filter(head.Filter(samples[index]));
        steps[index / step] += heard * heard / static_cast<double>(step);
    }
    std::vector<double> blocks;
    // A sound shorter than four steps has no blocks and ends at about -200.7.
    for (std::size_t index = 0; index + 4 <= steps.size(); ++index)
        blocks.push_back((steps[index] + steps[index + 1] + steps[index + 2] + steps[index + 3]) / 4);

    const auto meanAbove = [&](double limit)
    {
        double sum = 0;
        int count = 0;
        for (const double block : blocks)
            if (loudnessOf(block) > limit)
            {
                sum += block;
                ++count;
            }
        return count == 0 ? 0 : sum / count;
    };
    // If the first mean is -20, blocks must be louder than -30 to count.
    return loudnessOf(meanAbove(std::max(silence, loudnessOf(meanAbove(silence)) + pause)));
}

} // namespace Engine
