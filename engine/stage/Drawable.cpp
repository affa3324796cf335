/*
 * Works out where a drawable sorts and how brightly it shows, from its own settings and the place
 * it is drawn at.
 */
#include "engine/stage/Drawable.h"

#include "engine/stage/Stage.h"

#include <algorithm>

namespace Engine
{

int SortingLayerIndex(const Stage& stage, std::string_view name)
{
    const auto& layers = stage.SortingLayers;
    const auto found = std::ranges::find(layers, name);
    return found == layers.end() ? 0 : static_cast<int>(found - layers.begin());
}

DrawOrder Drawable::OrderAt(const DrawPlace& place) const
{
    // On a canvas its order alone counts; sorting layer, sorting order and depth are left out.
    if (place.CanvasOrder)
        return {true, 0, *place.CanvasOrder, 0};
    return {false, SortingLayerIndex(Stage(), SortingLayer), SortingOrder, place.World.Origin.z};
}

Color Drawable::LightAt(const DrawPlace& place) const
{
    const float light = Multiplier * place.Light;
    return {Tint.r * light, Tint.g * light, Tint.b * light, Tint.a * place.Alpha};
}

} // namespace Engine
