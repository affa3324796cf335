#pragma once

#include "engine/stage/Canvas.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/EventSystem.h"
#include "engine/stage/interface/Image.h"

#include <gtest/gtest.h>

#include <chrono>
#include <string>

namespace Engine
{

// A phone with one canvas, and fingers that touch it. One unit of the canvas is half a pixel.
class InterfaceTest : public testing::Test
{
protected:
    static constexpr std::chrono::milliseconds Frame{16};

    InterfaceTest()
    {
        stage.Screen.Size = {540, 1170};
        events = &stage.Root().AddChild("Events").Add<EventSystem>();
        canvas = &AddCanvas(0);
    }

    Object& AddCanvas(int order)
    {
        Object& object = stage.Root().AddChild("Canvas");
        object.Add<Rect>();
        object.Add<Canvas>().Order = order;
        return object;
    }

    // A plate that takes touches, with its centre at a place on the canvas.
    static Object& AddPlate(Object& parent, const std::string& name, Vec2f centre, Vec2f size)
    {
        Object& plate = parent.AddChild(name);
        plate.Add<Rect>().SizeDelta = size;
        plate.Add<Image>().TakesTouches = true;
        plate.SetWorldPosition({centre.x, centre.y, 0});
        return plate;
    }

    void Press(Vec2f place, int finger = 0)
    {
        stage.Input.Press(finger, place * 0.5f);
        stage.Step(Frame);
    }

    void Move(Vec2f place, int finger = 0)
    {
        stage.Input.Move(finger, place * 0.5f);
        stage.Step(Frame);
    }

    void Lift(Vec2f place, int finger = 0)
    {
        stage.Input.Lift(finger, place * 0.5f);
        stage.Step(Frame);
    }

    void Tap(Vec2f place)
    {
        Press(place);
        Lift(place);
    }

    Stage stage;
    EventSystem* events;
    Object* canvas;
};

} // namespace Engine
