/*
 * Finds the parts of the screen that have to be drawn anew. Next compares the marks of a new frame
 * with those of the last, keeps the differences of the latest four frames, and joins as many of
 * them as the age of the buffer asks for. Places holds such differences as a short list of boxes,
 * which may cover too much but not too little.
 */
#include "engine/stage/ChangedPlaces.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace Engine
{

namespace
{

constexpr std::size_t mostBoxes = 40;
constexpr float mostOfScreen = 0.9f;

float SizeOf(const Box& box)
{
    return (box.Max.x - box.Min.x) * (box.Max.y - box.Min.y);
}

Box Around(const Box& a, const Box& b)
{
    return {{std::min(a.Min.x, b.Min.x), std::min(a.Min.y, b.Min.y)},
            {std::max(a.Max.x, b.Max.x), std::max(a.Max.y, b.Max.y)}};
}

bool DoTouch(const Box& a, const Box& b)
{
    // Boxes that merely share an edge don't touch.
    return a.Min.x < b.Max.x && b.Min.x < a.Max.x && a.Min.y < b.Max.y && b.Min.y < a.Max.y;
}

} // namespace

Places::Places()
{
    _boxes.reserve(mostBoxes);
}

void Places::Add(Box pixels, Vec2f screen)
{
    // A pixel whose middle is just touched may be drawn.
    pixels = {
        {std::max(std::floor(pixels.Min.x) - 1, 0.0f), std::max(std::floor(pixels.Min.y) - 1, 0.0f)},
        {std::min(std::ceil(pixels.Max.x) + 1, screen.x), std::min(std::ceil(pixels.Max.y) + 1, screen.y)}};
    // A picture wholly off the screen has nothing left after the clipping and is dropped.
    if (pixels.Min.x < pixels.Max.x && pixels.Min.y < pixels.Max.y)
        Join(pixels);
}

void Places::Clear()
{
    _boxes.clear();
    _isAll = false;
}

void Places::Add(const Places& others)
{
    _isAll |= others._isAll;
    for (const Box& box : others._boxes)
        Join(box);
}

// Goes into the box that grows least by it, if that costs nothing or there is no room for another.
void Places::Join(const Box& box)
{
    Box* nearest = nullptr;
    float leastGrowth = std::numeric_limits<float>::max();
    // Growth is the area that neither box covers. Two boxes of 10 by 10 side by side cost 0 and
    // are joined; with a gap of 10 between them they cost 100 and stay apart while there is room.
    for (Box& each : _boxes)
        if (const float growth = SizeOf(Around(each, box)) - SizeOf(each) - SizeOf(box); growth < leastGrowth)
        {
            leastGrowth = growth;
            nearest = &each;
        }
    if (nearest && (leastGrowth <= 0 || _boxes.size() == mostBoxes))
        *nearest = Around(*nearest, box);
    else
        _boxes.push_back(box);
}

bool Places::AreAll(Vec2f screen) const
{
    // Overlaps count twice, so this may answer true early, which only costs some drawing.
    float size = 0;
    for (const Box& box : _boxes)
        size += SizeOf(box);
    return _isAll || size > mostOfScreen * screen.x * screen.y;
}

bool Places::Touch(const Box& pixels) const
{
    return std::ranges::any_of(_boxes, [&](const Box& box) { return DoTouch(box, pixels); });
}

const Places* ChangedPlaces::Next(std::vector<Mark>& marks, Vec2f screen, int age)
{
    if (screen != std::exchange(_screen, screen))
        Forget();
    // The oldest entry comes to the front to be used again for this frame.
    std::ranges::rotate(_latest, _latest.end() - 1);
    _latest[0].Clear();
    if (std::exchange(_isKnown, true))
        Compare(marks, _latest[0]);
    else
        _latest[0].AddAll();
    // Only after Compare, which still reads the old frame. The caller gets the last frame's marks
    // back and has to clear them before filling in new ones.
    _shown.swap(marks);
    marks.reserve(_shown.capacity());

    // Comes after the bookkeeping, so that later frames can still be compared.
    if (age <= 0 || std::size_t(age) > _latest.size())
        return nullptr;
    _changed.Clear();
    // A buffer drawn 2 frames ago lacks the changes of both the last frame and this one.
    for (int number = 0; number < age; ++number)
        _changed.Add(_latest[std::size_t(number)]);
    return _changed.AreAll(screen) ? nullptr : &_changed;
}

void ChangedPlaces::Forget()
{
    _isKnown = false;
}

// Walks through both frames at once. Where they differ, pictures have come, gone or changed: the shortest
// such stretch is skipped.
void ChangedPlaces::Compare(const std::vector<Mark>& marks, Places& changed) const
{
    constexpr std::size_t farthest = 64;
    std::size_t old = 0;
    std::size_t next = 0;
    // Both the old and the new area change: one has to be uncovered, the other drawn.
    const auto skip = [&](std::size_t gone, std::size_t come)
    {
        for (; gone > 0 && old < _shown.size(); --gone)
            changed.Add(_shown[old++].Area, _screen);
        for (; come > 0 && next < marks.size(); --come)
            changed.Add(marks[next++].Area, _screen);
    };
    const auto findSkip = [&]
    {
        // Tries the fewest skipped marks first. From A B C to A X B C, it finds B again after
        // skipping X alone, so only X is drawn.
        for (std::size_t length = 1; length <= farthest; ++length)
            for (std::size_t gone = 0; gone <= length; ++gone)
                if (old + gone < _shown.size() && next + length - gone < marks.size() &&
                    _shown[old + gone] == marks[next + length - gone])
                    return std::pair(gone, length - gone);
        // With no match in reach, 32 marks of each frame count as changed and the search starts
        // again behind them, which bounds the work for each step.
        return std::pair(farthest / 2, farthest / 2);
    };
    while (old < _shown.size() && next < marks.size())
        if (_shown[old] == marks[next])
        {
            ++old;
            ++next;
        }
        else
        {
            const auto [gone, come] = findSkip();
            skip(gone, come);
        }
    // One frame has run out, so the rest of the other has gone or come. The counts are upper
    // limits, and skip stops at the ends.
    skip(_shown.size(), marks.size());
}

} // namespace Engine
