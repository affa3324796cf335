#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

// What an item is, as level files and goals name it.
namespace Vorsk::Switcher
{

enum class GridColor : std::uint8_t
{
    Red = 0,
    Blue = 1,
    Green = 2,
    Yellow = 3,
    Pink = 4,
    None = 5,
    AllColors = 6
};
BOOST_DESCRIBE_ENUM(GridColor, Red, Blue, Green, Yellow, Pink, None, AllColors)

// How level tools draw a colour of pieces: red, green, blue and opacity. Any other value is an error.
std::array<float, 4> ToRgbaColor(GridColor color);

// The low 16 bits number the kind, the bits above are attributes. `Piece` is the attribute and the kind.
enum class GridItemType : std::int32_t
{
    None = 0,

    Piece = 0x10000,
    Static = 0x20000,
    PowerUp = 0x40000,
    Blocker = 0x80000,
    NoSpawn = 0x100000,
    Base = 0x200000,
    Overlay = 0x400000,
    MultiItem = 0x800000,
    Cover = 0x1000000,
    Follow = 0x2000000,

    Colorbomb = 0x40001,
    Bomb = 0x40002,
    Missile = 0x40003,
    LineblastHorizontal = 0x40004,
    LineblastVertical = 0x40005,
    Box = 0xA0006,
    Stone = 0xA0007,
    Apple = 0x80008,
    Soda = 0x8A0009,
    Sand = 0x22000A,
    Chain = 0x42000B,
    Pet = 0x40000C,
    Cloud = 0x142000D,
    Cuckoo = 0x8000E,
    Walnut = 0x8000F,
    Butterfly = 0x3420010,
    Curtain = 0x420011,
    Coin = 0x80012,
    Mole = 0x80013,
    Ice = 0x420014,
    Firework = 0x8A0015,
    MusicBox = 0xA0016,
    PetBox = 0x8A0017,
    SafeSpace = 0xA0018,
    LadyBug = 0x3420019,
    BottleSpawner = 0xA001A,
    GrassSpawner = 0x8A001B,
    Snake = 0xA001C,
    LockObstacleKey = 0x8001D
};
BOOST_DESCRIBE_ENUM(GridItemType, None, Piece, Static, PowerUp, Blocker, NoSpawn, Base, Overlay, MultiItem,
                    Cover, Follow, Colorbomb, Bomb, Missile, LineblastHorizontal, LineblastVertical, Box,
                    Stone, Apple, Soda, Sand, Chain, Pet, Cloud, Cuckoo, Walnut, Butterfly, Curtain, Coin,
                    Mole, Ice, Firework, MusicBox, PetBox, SafeSpace, LadyBug, BottleSpawner, GrassSpawner,
                    Snake, LockObstacleKey)

// The variant of an item; each kind knows which ones it takes.
enum class GridItemConfig : std::int32_t
{
    Default = 0,
    Health1 = 1,
    Health2 = 2,
    Health3 = 3,
    Health8 = 4,
    Value1 = 5,
    Value5 = 6,
    Value10 = 7,
    EndUp = 8,
    EndDown = 9,
    EndLeft = 10,
    EndRight = 11,
    LeftUp = 12,
    LeftDown = 13,
    RightUp = 14,
    RightDown = 15,
    LeftRight = 16,
    UpDown = 17
};
BOOST_DESCRIBE_ENUM(GridItemConfig, Default, Health1, Health2, Health3, Health8, Value1, Value5, Value10,
                    EndUp, EndDown, EndLeft, EndRight, LeftUp, LeftDown, RightUp, RightDown, LeftRight,
                    UpDown)

constexpr bool HasItemAttribute(GridItemType type, GridItemType attribute)
{
    return (static_cast<std::int32_t>(attribute) & ~static_cast<std::int32_t>(type)) == 0;
}

// The place of a power-up in tables by power-up: colour bomb, bomb, missile, horizontal and vertical line
// blast.
constexpr int GetIndexOfPowerUp(GridItemType type)
{
    return (static_cast<std::int32_t>(type) & 0xFFFF) - 1;
}

constexpr bool IsTargetable(GridItemType type)
{
    return type != GridItemType::Curtain;
}

// Counted for the goals when its flight to the goal display ends, not when it leaves the board.
constexpr bool IndirectCollection(GridItemType type)
{
    return type == GridItemType::Cuckoo || type == GridItemType::MusicBox ||
           type == GridItemType::Butterfly || type == GridItemType::LadyBug;
}

constexpr bool IsTypeFixed(GridItemType type)
{
    return type == GridItemType::MusicBox || type == GridItemType::BottleSpawner;
}

// The key of goals, collections and looks.
struct GridItemTypeColor
{
    GridItemType Type = GridItemType::None;
    GridColor Color = GridColor::Red;

    constexpr bool operator==(const GridItemTypeColor&) const = default;
    std::string ToString() const;
};
BOOST_DESCRIBE_STRUCT(GridItemTypeColor, (), (Type, Color))

// Two power-ups swapped onto each other.
enum class PowerUpComboType : std::int32_t
{
    None = 0,
    MissileMissile = 1,
    LineblastLineblast = 2,
    ColorbombColorbomb = 3,
    BombBomb = 4,
    ColorbombBomb = 5,
    ColorbombMissile = 6,
    ColorbombLineblast = 7,
    LineblastBomb = 8,
    BombMissile = 9,
    LineblastMissile = 10,
    AnyCombo = 11
};
BOOST_DESCRIBE_ENUM(PowerUpComboType, None, MissileMissile, LineblastLineblast, ColorbombColorbomb, BombBomb,
                    ColorbombBomb, ColorbombMissile, ColorbombLineblast, LineblastBomb, BombMissile,
                    LineblastMissile, AnyCombo)

// The order of the two does not matter. None unless both are power-ups.
PowerUpComboType GetPowerUpCombo(GridItemType first, GridItemType second);

} // namespace Vorsk::Switcher

template <>
struct std::hash<Vorsk::Switcher::GridItemTypeColor>
{
    std::size_t operator()(const Vorsk::Switcher::GridItemTypeColor& key) const noexcept
    {
        return static_cast<std::size_t>(key.Type) * 8 + static_cast<std::size_t>(key.Color);
    }
};
