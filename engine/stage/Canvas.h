#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Engine
{

struct Screen;

// The interface in front of the world. The rectangle beside it is the screen, measured in the pixels of a
// reference screen: as wide as that one, and as high as the real screen's proportions make it. What lies
// below it in the tree is drawn in the order of the tree, the last on top, and takes touches in the opposite
// order.
class Canvas : public Component
{
public:
    int Order = 0; // canvases with a higher one lie above

    // All canvases have the same units, which are those of the world below them.
    static Vec2f FromScreen(const Screen& screen, Vec2f pixels);
    static Vec2f ToScreen(const Screen& screen, Vec2f units);

    void OnCreate() override;
    void OnDrawTree(DrawPlace& place) override;

private:
    void FillScreen();

    Connection _resized;
};
BOOST_DESCRIBE_STRUCT(Canvas, (), (Order))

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
