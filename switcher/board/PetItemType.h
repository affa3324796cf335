#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Switcher
{

// What an item of the pet board is, as level files name it. The low 16 bits number the kind within its group,
// the bits above are attributes.
enum class PetItemType : std::int32_t
{
    None = 0,

    Pet = 0x10000,
    Obstacle = 0x20000,
    Hazard = 0x40000,
    Actor = 0x80000,
    Below = 0x100000,
    Above = 0x200000,
    Projectile = 0x400000,
    Powerup = 0x800000,
    BlocksMovement = 0x1000000,
    MultiCell = 0x2000000,
    InputListener = 0x4000000,
    PieceCollect = 0x8000000,
    BlocksPowerups = 0x10000000,

    WoodenBox = 0x1020001,
    SnakeBasket = 0x1020002,
    BigWoodenBox = 0x3020003,
    Mushroom = 0x5020004,
    BigMushroom = 0x7020005,
    Totem = 0x5020006,
    RetractableObstacle = 0x7020007,
    LockObstacle = 0x5020008,
    StickyTrap = 0x140001,
    MoleHole = 0x140002,
    Larva = 0x7080001,
    Mole = 0x5080002,
    SmokeBarrel = 0x4080003,
    Snowball = 0x4080004,
    ClawObstacle = 0x4280005,
    ClawPet = 0x4280006,
    Lamp = 0x4280007,
    ParkActor = 0x4280008,
    BarrelSpawner = 0x4200001,
    BasicShield = 0x18200002,
    SnowballSpawner = 0x4200003,
    ClawSpawner = 0x4200004
};
BOOST_DESCRIBE_ENUM(PetItemType, None, Pet, Obstacle, Hazard, Actor, Below, Above, Projectile, Powerup,
                    BlocksMovement, MultiCell, InputListener, PieceCollect, BlocksPowerups, WoodenBox,
                    SnakeBasket, BigWoodenBox, Mushroom, BigMushroom, Totem, RetractableObstacle,
                    LockObstacle, StickyTrap, MoleHole, Larva, Mole, SmokeBarrel, Snowball, ClawObstacle,
                    ClawPet, Lamp, ParkActor, BarrelSpawner, BasicShield, SnowballSpawner, ClawSpawner)

// The variant of a kind, as level files name it; each kind gives the values a meaning of its own.
enum class PetItemConfig : std::int32_t
{
    Default = 0,
    DownState = 1,
    ItemHidden = 2,
    StoneMole = 3,
    SwitcherMole = 4,
    Value0 = 5,
    Value1 = 6,
    Value2 = 7,
    Value3 = 8,
    Value4 = 9
};
BOOST_DESCRIBE_ENUM(PetItemConfig, Default, DownState, ItemHidden, StoneMole, SwitcherMole, Value0, Value1,
                    Value2, Value3, Value4)

constexpr bool HasItemAttribute(PetItemType type, PetItemType attribute)
{
    return (static_cast<std::int32_t>(attribute) & ~static_cast<std::int32_t>(type)) == 0;
}

} // namespace Vorsk::Switcher
