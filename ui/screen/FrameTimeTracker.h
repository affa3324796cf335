#pragma once

#include "engine/base/EntryPoints.h"

#include <array>
#include <cstdint>
#include <string>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Shared
{

// In microseconds.
struct FrameTimeMetrics
{
    std::int64_t P50 = 0;
    std::int64_t P90 = 0;
    std::int64_t P95 = 0;
    std::int64_t P99 = 0;
    std::int64_t P999 = 0;
    std::int64_t P9999 = 0;
    std::int64_t Max = 0;
    int FrameCount = 0;
};

// How long the frames of a level take. Times count with three digits, so that a frame costs one addition in
// a table of fixed size.
class FrameTimeTracker final : public Engine::ITickable
{
public:
    explicit FrameTimeTracker(const Engine::FrameClock& clock)
        : _clock(clock)
    {
    }

    void Start() { _isStarted = true; }
    void Stop() { _isStarted = false; }
    void Reset();

    void Tick() override;
    // A time of a second or more counts as one second.
    void RecordFrameTime(float deltaTime);

    FrameTimeMetrics GetMetrics() const;
    std::string ToString() const;

private:
    static constexpr int UsPerSecond = 1'000'000;

    // 10 microseconds each up to 10 ms, then 100 up to 100 ms, then 1000.
    static constexpr int StepCount = 1000 + 900 + 901;
    static int StepOf(int microseconds);
    static int StartOf(int step);

    std::int64_t AtPart(double part) const;

    const Engine::FrameClock& _clock;
    std::array<std::uint32_t, StepCount> _histogram{};
    int _frameCount = 0;
    int _longest = 0;
    bool _isStarted = false;
};

} // namespace Vorsk::Shared
