/*
 * Small float vectors for two and three dimensions, with the arithmetic they share. Each struct
 * defines the compound operators and its lengths, and the templates below build the binary
 * operators, LimitLength and IsNear on those. The Vector concept keeps these templates from
 * matching unrelated types.
 */
#pragma once

#include <boost/describe/class.hpp>

#include <cmath>

namespace Engine
{

// A position, direction or velocity on a plane.
struct Vec2f
{
    float x = 0;
    float y = 0;

    // Compares exactly; IsNear allows for rounding.
    bool operator==(const Vec2f&) const = default;

    constexpr Vec2f operator-() const { return {-x, -y}; }
    constexpr Vec2f& operator+=(Vec2f other) { return *this = {x + other.x, y + other.y}; }
    constexpr Vec2f& operator-=(Vec2f other) { return *this = {x - other.x, y - other.y}; }
    constexpr Vec2f& operator*=(float factor) { return *this = {x * factor, y * factor}; }

    constexpr float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
};
// Lists the members for Boost's compile-time reflection, so a new member must be added here too.
BOOST_DESCRIBE_STRUCT(Vec2f, (), (x, y))

struct Vec3f
{
    float x = 0;
    float y = 0;
    float z = 0;

    bool operator==(const Vec3f&) const = default;

    constexpr Vec3f operator-() const { return {-x, -y, -z}; }
    constexpr Vec3f& operator+=(Vec3f other) { return *this = {x + other.x, y + other.y, z + other.z}; }
    constexpr Vec3f& operator-=(Vec3f other) { return *this = {x - other.x, y - other.y, z - other.z}; }
    constexpr Vec3f& operator*=(float factor) { return *this = {x * factor, y * factor, z * factor}; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
};
BOOST_DESCRIBE_STRUCT(Vec3f, (), (x, y, z))

template <class T>
concept Vector = requires(const T& vector)
{
    vector.SquaredLength();
};

template <Vector T>
constexpr T operator+(T a, T b)
{
    // The parameter is a copy, so the caller's vector stays as it is.
    return a += b;
}

template <Vector T>
constexpr T operator-(T a, T b)
{
    return a -= b;
}

template <Vector T>
constexpr T operator*(T vector, float factor)
{
    return vector *= factor;
}

template <Vector T>
constexpr T operator*(float factor, T vector)
{
    return vector *= factor;
}

// The same direction, no longer than the maximum.
template <Vector T>
T LimitLength(T vector, float maximum)
{
    const float length = vector.Length();
    // With a maximum of 2, (3, 4) has length 5 and is scaled by 0.4 to (1.2, 1.6). A zero vector
    // is not divided by its length as long as the maximum is not negative.
    return length > maximum ? vector * (maximum / length) : vector;
}

// Whether two positions are the same but for rounding errors.
template <Vector T>
constexpr bool IsNear(T a, T b)
{
    // The bound is a squared distance, so positions count as near below about 0.00001.
    return (a - b).SquaredLength() < 9.9999994e-11f;
}

} // namespace Engine
