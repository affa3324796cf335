/*
 * Works out how far bars at the top and bottom of a canvas shift to stay uncovered on a given
 * device. Both Move methods first ask whether the screen has insets, then correct the safe edge by
 * the model's table entry, and last turn pixels into canvas units. A positive result moves a bar
 * up, a negative one down.
 */
#include "ui/screen/CustomSafeArea.h"

#include "engine/stage/Screen.h"

#include <algorithm>
#include <iterator>

namespace Vorsk::Shared
{

namespace
{

struct Correction
{
    std::string_view Model;
    SafeAreaOffset Offset;
};

// Lower edge first, then upper. Models match by their whole name; one that isn't listed keeps the
// plain safe area.
constexpr Correction corrections[] = {
    {"iPhone10,3", {-90, 45}}, {"iPhone10,6", {-90, 45}}, {"iPhone11,2", {-90, 45}},
    {"iPhone11,4", {-90, 50}}, {"iPhone11,6", {-90, 50}}, {"iPhone11,8", {-50, 10}},
    {"iPhone12,1", {-55, 10}}, {"iPhone12,3", {-90, 45}}, {"iPhone12,5", {-90, 55}},
    {"iPhone13,2", {-90, 55}}, {"iPhone13,3", {-90, 55}}, {"iPhone13,4", {-90, 60}},
    {"iPhone14,2", {-90, 55}}, {"iPhone14,3", {-90, 60}}, {"iPhone14,5", {-90, 55}},
    {"iPhone14,6", {-30, 0}},  {"iPhone14,7", {-90, 50}}, {"iPhone14,8", {-90, 60}},
    {"iPhone15,2", {-90, 50}}, {"iPhone15,3", {-95, 60}}, {"iPhone15,4", {-90, 45}},
    {"iPhone15,5", {-95, 60}}, {"iPhone16,1", {-90, 50}}, {"iPhone16,2", {-95, 60}},
    {"iPhone17,1", {-90, 50}}, {"iPhone17,2", {-95, 60}}, {"Google Pixel 6 Pro", {0, 60}},
};

bool IsCovered(const Engine::Screen& screen)
{
    // Insets of up to one pixel count as none, and the bars then stay put even for a listed model.
    return screen.Size.y - screen.SafeMax.y > 1 || screen.SafeMin.y > 1;
}

} // namespace

SafeAreaOffset CustomSafeArea::GetDeviceSafeAreaOffset(std::string_view deviceModel)
{
    const auto found = std::ranges::find(corrections, deviceModel, &Correction::Model);
    return found == std::end(corrections) ? SafeAreaOffset() : found->Offset;
}

float CustomSafeArea::MoveOfUpperBar(const Engine::Screen& screen, std::string_view deviceModel)
{
    if (!IsCovered(screen))
        return 0;
    const auto offset = static_cast<float>(GetDeviceSafeAreaOffset(deviceModel).yMax);
    // For iPhone10,3 with a height of 2436 and SafeMax.y at 2304: 2304 + 45 - 2436 = -87, so the
    // bar goes down 87 pixels.
    return (screen.SafeMax.y + offset - screen.Size.y) * screen.UnitsPerPixel();
}

float CustomSafeArea::MoveOfLowerBar(const Engine::Screen& screen, std::string_view deviceModel)
{
    if (!IsCovered(screen))
        return 0;
    const auto offset = static_cast<float>(GetDeviceSafeAreaOffset(deviceModel).yMin);
    // With SafeMin.y at 102 the same model gives 102 - 90 = 12 pixels up.
    return (screen.SafeMin.y + offset) * screen.UnitsPerPixel();
}

} // namespace Vorsk::Shared
