#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Engine
{

// The interface in front of the world. Its rectangle is the screen, measured in the pixels of a reference
// screen: as wide as that one, and as high as the real screen's proportions make it. What lies below it in
// the tree is drawn in the order of the tree, the last on top, and takes touches in the opposite order.
class Canvas : public Component
{
public:
    float ReferenceWidth = 1080;
    int Order = 0; // canvases with a higher one lie above

    Vec2f FromScreen(Vec2f screen) const;
    Vec2f ToScreen(Vec2f canvas) const;

    // Positions of layout groups are right from the next layout on; this makes them right now.
    static void LayOutNow(Object& object);

    void OnCreate() override;
    void OnLayout() override;
    void OnDrawTree(DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(Canvas, (), (ReferenceWidth, Order))

// Fades an object with everything below it, and says whether touches reach it.
class CanvasGroup : public Component
{
public:
    float Alpha = 1;
    bool TakesTouches = true;

    void OnDrawTree(DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(CanvasGroup, (), (Alpha, TakesTouches))

} // namespace Engine
