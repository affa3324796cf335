#pragma once

#include "engine/stage/RenderQueue.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Engine
{

// Boxes of the screen, in whole pixels. They may overlap.
class Places
{
public:
    Places();

    void Add(Box pixels, Vec2f screen);
    void Add(const Places& others);
    void AddAll() { _isAll = true; }
    void Clear();

    // So much that boxes save nothing.
    bool AreAll(Vec2f screen) const;
    const std::vector<Box>& Boxes() const { return _boxes; }
    bool Touch(const Box& pixels) const;

private:
    void Join(const Box& box);

    std::vector<Box> _boxes;
    bool _isAll = false;
};

// Compares each frame with the one before, so that only what differs is drawn anew.
class ChangedPlaces
{
public:
    // A picture on the screen. What looks alike, in the same order, needs no drawing.
    struct Mark
    {
        std::uint64_t Look = 0;
        Box Area; // pixels

        bool operator==(const Mark&) const = default;
    };

    // Takes the marks of a new frame, in the order in which they are drawn. Answers where it differs from the
    // frame that was drawn so many frames ago; nothing means everywhere, as it does for an unknown age, 0.
    const Places* Next(std::vector<Mark>& marks, Vec2f screen, int age);
    // What the screen shows is lost.
    void Forget();

private:
    void Compare(const std::vector<Mark>& marks, Places& changed) const;

    std::vector<Mark> _shown;
    bool _isKnown = false;
    Vec2f _screen;
    std::array<Places, 4> _latest; // the newest first; no window system has more buffers
    Places _changed;
};

} // namespace Engine
