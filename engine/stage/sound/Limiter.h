#pragma once

#include <array>
#include <cstddef>
#include <span>

namespace Engine
{

// Keeps many loud sounds at once under a ceiling. It hears each peak a little before it lets it out, and has
// turned down by then; so nothing is torn, and what lies below stays as it is.
class Limiter
{
public:
    static constexpr float Ceiling = 0.84f; // one and a half decibels: waves rise between their samples, too

    void Limit(std::span<float> samples);

private:
    static constexpr std::size_t Ahead = 64; // 1.5 ms

    // Rings with the last samples, what each of them allows, and how far it was turned down since.
    std::array<float, Ahead> _samples{};
    std::array<float, Ahead> _allowed = Full();
    std::array<float, Ahead> _gains = Full();
    std::size_t _next = 0;
    double _sum = Ahead; // of the gains

    static constexpr std::array<float, Ahead> Full()
    {
        std::array<float, Ahead> full;
        full.fill(1);
        return full;
    }
};

} // namespace Engine
