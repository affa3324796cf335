#include "engine/stage/sound/Limiter.h"

#include <algorithm>
#include <cmath>

namespace Engine
{

void Limiter::Limit(std::span<float> samples)
{
    constexpr float recovery = 0.0003f; // with each sample: most of it in a tenth of a second
    for (float& sample : samples)
    {
        const float before = _gains[(_next + Ahead - 1) % Ahead];
        _samples[_next] = sample;
        _allowed[_next] = Ceiling / std::max(Ceiling, std::abs(sample));
        const float gain = std::min(*std::ranges::min_element(_allowed), before + recovery * (1 - before));
        _sum += gain - _gains[_next];
        _gains[_next] = gain;
        _next = (_next + 1) % Ahead;
        sample = _samples[_next] * static_cast<float>(_sum / Ahead);
    }
}

} // namespace Engine
