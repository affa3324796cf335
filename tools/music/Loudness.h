#pragma once

#include <span>

namespace Engine
{

// A filter with two poles and two zeros.
class Biquad
{
public:
    static Biquad HighPass(double frequency, double width, int samplesPerSecond);
    // Raises or lowers what lies above a frequency.
    static Biquad HighShelf(double frequency, double decibels, double width, int samplesPerSecond);

    double Filter(double sample);

private:
    double _b0 = 1;
    double _b1 = 0;
    double _b2 = 0;
    double _a1 = 0;
    double _a2 = 0;
    double _first = 0;
    double _second = 0;
};

// How loud people find a sound: in LUFS, as broadcasters measure it (ITU-R BS.1770), pauses left out. One
// channel, full scale at 1.
double MeasureLoudness(std::span<const float> samples, int samplesPerSecond);

} // namespace Engine
