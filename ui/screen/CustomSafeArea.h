#pragma once

#include <string_view>

namespace Engine
{
struct Screen;
}

namespace Vorsk::Shared
{

// Screen pixels to add to the lower and upper edge of the safe area.
struct SafeAreaOffset
{
    int yMin = 0; // a negative one moves the lower edge down
    int yMax = 0; // a positive one moves the upper edge up

    constexpr bool operator==(const SafeAreaOffset&) const = default;
};

// Some phones keep more of their screen free than the game needs.
struct CustomSafeArea
{
    // Nothing for a model that needs no correction.
    static SafeAreaOffset GetDeviceSafeAreaOffset(std::string_view deviceModel);

    // How far bars at the upper and the lower edge of a canvas move up, so that nothing covers them.
    static float MoveOfUpperBar(const Engine::Screen& screen, std::string_view deviceModel);
    static float MoveOfLowerBar(const Engine::Screen& screen, std::string_view deviceModel);
};

} // namespace Vorsk::Shared
