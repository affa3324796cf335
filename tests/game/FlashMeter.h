#pragma once

#include "engine/stage/Texture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <deque>
#include <vector>

namespace Vorsk::Game::Testing
{

// Flashes can harm people with photosensitive epilepsy: many places of the screen that brighten at once, and
// places that do it again and again. This measures both over pictures taken thirty times a second.
class FlashMeter
{
public:
    void Add(const Engine::Texture& picture)
    {
        const std::vector<float> light = Measure(picture);
        _places.resize(light.size());
        std::size_t brightening = 0;
        for (std::size_t index = 0; index < light.size(); ++index)
            brightening += _places[index].Add(light[index], _frame) ? 1 : 0;
        LargestFlash =
            std::max(LargestFlash, static_cast<float>(brightening) / static_cast<float>(light.size()));
        for (const Place& place : _places)
            MostFlashes = std::max(MostFlashes, static_cast<int>(place.Flashes.size()));
        ++_frame;
    }

    float LargestFlash = 0; // the part of the screen that brightens within a tenth of a second
    int MostFlashes = 0;    // in one place within a second

private:
    static constexpr int PlaceSize = 90;        // in pixels: what is smaller does no harm
    static constexpr float Step = 0.1f;         // of full light: less is no flash
    static constexpr float BrightGround = 0.8f; // on which nothing flashes
    static constexpr std::size_t AtOnce = 3;    // pictures
    static constexpr int FramesPerSecond = 30;

    struct Place
    {
        // Whether it is much brighter than a moment ago.
        bool Add(float light, int frame)
        {
            Recent.push_back(light);
            if (Recent.size() > AtOnce + 1)
                Recent.pop_front();
            const float darkest = *std::ranges::min_element(Recent);

            // A flash is a rise and a fall.
            Low = std::min(Low, light);
            High = std::max(High, light);
            if (!IsRising && light > Low + Step && Low < BrightGround)
            {
                IsRising = true;
                High = light;
            }
            else if (IsRising && light < High - Step)
            {
                IsRising = false;
                Low = light;
                Flashes.push_back(frame);
            }
            while (!Flashes.empty() && Flashes.front() <= frame - FramesPerSecond)
                Flashes.pop_front();
            return light > darkest + Step && darkest < BrightGround;
        }

        std::deque<float> Recent;
        float Low = 1;
        float High = 0;
        bool IsRising = false;
        std::deque<int> Flashes; // the frames of their ends
    };

    // The relative luminance of each place.
    static std::vector<float> Measure(const Engine::Texture& picture)
    {
        static const std::array linear = []
        {
            std::array<float, 256> values{};
            for (std::size_t value = 0; value < values.size(); ++value)
                values[value] = std::pow(static_cast<float>(value) / 255, 2.2f);
            return values;
        }();
        const int columns = picture.Width() / PlaceSize;
        const int rows = picture.Height() / PlaceSize;
        std::vector<float> light(static_cast<std::size_t>(columns * rows));
        for (int y = 0; y < rows * PlaceSize; ++y)
            for (int x = 0; x < columns * PlaceSize; ++x)
            {
                const Engine::Pixel& pixel =
                    picture.Pixels()[static_cast<std::size_t>(y * picture.Width() + x)];
                light[static_cast<std::size_t>(y / PlaceSize * columns + x / PlaceSize)] +=
                    (0.2126f * linear[pixel.r] + 0.7152f * linear[pixel.g] + 0.0722f * linear[pixel.b]) /
                    (PlaceSize * PlaceSize);
            }
        return light;
    }

    std::vector<Place> _places;
    int _frame = 0;
};

} // namespace Vorsk::Game::Testing
