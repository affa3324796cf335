#pragma once

#include "engine/stage/Color.h"
#include "engine/stage/Component.h"
#include "engine/stage/RenderQueue.h"

#include <string>
#include <string_view>

namespace Engine
{

// The place of a name in Stage::SortingLayers; unknown names count as the first one.
int SortingLayerIndex(const Stage& stage, std::string_view name);

// Of texts and figures, which are as large in the world as a picture with as many pixels.
inline constexpr float UnitsPerPixel = 0.01f;

// A component that shows something: a picture, a text, a skeleton, particles. The same class serves the
// world, where the sorting layer and order decide what lies above, and a canvas, where the tree does.
class Drawable : public Component
{
public:
    // One of Stage::SortingLayers.
    std::string SortingLayer = "Default";
    int SortingOrder = 0;
    Engine::Masking Masking = Masking::None;
    Color Tint;
    // Brightens above 1, for this one alone.
    float Multiplier = 1;
    // Whether touches end here, on a canvas, or pass through to what lies below.
    bool TakesTouches = false;

    // What it covers, in the world.
    virtual Box Bounds() const = 0;

protected:
    DrawOrder OrderAt(const DrawPlace& place) const;
    Color LightAt(const DrawPlace& place) const;
};
BOOST_DESCRIBE_STRUCT(Drawable, (), (SortingLayer, SortingOrder, Masking, Tint, Multiplier, TakesTouches))

} // namespace Engine
