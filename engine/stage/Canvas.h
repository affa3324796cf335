#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <memory>

namespace Engine
{

struct Screen;
class Texture;

// The interface in front of the world. The rectangle beside it is the screen, measured in the pixels of a
// reference screen, all of which fits: a longer or wider one has more of them. What lies below it in the tree
// is drawn in the order of the tree, the last on top, and takes touches in the opposite order.
class Canvas : public Component
{
public:
    int Order = 0; // canvases with a higher one lie above
    // Of a texture that takes the place of the screen, one unit a pixel: other objects show it, and no
    // touches reach it. Nothing is the screen.
    Vec2f DrawsInto;

    // All canvases have the same units, which are those of the world below them.
    static Vec2f FromScreen(const Screen& screen, Vec2f pixels);
    static Vec2f ToScreen(const Screen& screen, Vec2f units);

    // None for the screen.
    const std::shared_ptr<Texture>& Picture() const { return _picture; }

    void OnCreate() override;
    void OnDrawTree(DrawPlace& place) override;
    void OnDraw(RenderQueue& queue, const DrawPlace& place) override;

private:
    void FillScreen();

    std::shared_ptr<Texture> _picture;
    Connection _resized;
};
BOOST_DESCRIBE_STRUCT(Canvas, (), (Order, DrawsInto))

// Fades an object with everything below it, and says whether touches reach it.
class CanvasGroup : public Component
{
public:
    float Alpha = 1;
    bool TakesTouches = true;

    void OnDrawTree(DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(CanvasGroup, (), (Alpha, TakesTouches))

// Hides what lies outside the rectangle beside it.
class CanvasWindow : public Component
{
public:
    void OnDrawTree(DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(CanvasWindow, (), ())

} // namespace Engine
