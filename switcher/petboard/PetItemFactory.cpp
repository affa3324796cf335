/*
 * Turns an item type, as named in level data, into a new object through a table of maker
 * functions. A match calls the template Make of the factory, which stores the object and hands
 * back a reference. That reference stays good while the factory lives, since a growing list moves
 * the owning pointers and not the items.
 */
#include "switcher/petboard/PetItemFactory.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/BigBoxPetItem.h"
#include "switcher/petboard/BigMushroomPetItem.h"
#include "switcher/petboard/BoxPetItem.h"
#include "switcher/petboard/ClawObstaclePetItem.h"
#include "switcher/petboard/ClawPetPetItem.h"
#include "switcher/petboard/LampPetItem.h"
#include "switcher/petboard/LarvaActorPetItem.h"
#include "switcher/petboard/LockObstaclePetItem.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/MolePetItem.h"
#include "switcher/petboard/MushroomPetItem.h"
#include "switcher/petboard/ParkActorPetItem.h"
#include "switcher/petboard/RetractableObstaclePetItem.h"
#include "switcher/petboard/RollingItemSpawner.h"
#include "switcher/petboard/RollingPetItem.h"
#include "switcher/petboard/SnakeBasketPetItem.h"
#include "switcher/petboard/StickyTrapPetItem.h"
#include "switcher/petboard/TotemPetItem.h"

#include <string>

namespace Vorsk::Switcher
{

namespace
{

// Gives the makers of different classes one signature, so that plain function pointers to them fit
// into one table. A class listed there needs a constructor that takes the config first and then
// the colour, the reverse of the order in Create.
template <class T>
ZandorItem& Make(PetItemFactory& factory, PetItemConfig config, GridColor color)
{
    return factory.Make<T>(config, color);
}

struct Kind
{
    PetItemType Type;
    ZandorItem& (*MakeItem)(PetItemFactory&, PetItemConfig, GridColor);
};

// A new kind of item needs a row here before a level can name it; until then BuildPetGrid fails on
// it with the error from Create. The order of the rows has no effect, as each type is listed once.
// For a large item in a level, one call makes one part, and LinkMultiCellItems joins the parts
// afterwards.
constexpr Kind kinds[] = {{PetItemType::WoodenBox, Make<BoxPetItem>},
                          {PetItemType::BigWoodenBox, Make<BigBoxPetItem>},
                          {PetItemType::LockObstacle, Make<LockObstaclePetItem>},
                          {PetItemType::SnakeBasket, Make<SnakeBasketPetItem>},
                          {PetItemType::Totem, Make<TotemPetItem>},
                          {PetItemType::Mushroom, Make<MushroomPetItem>},
                          {PetItemType::BigMushroom, Make<BigMushroomPetItem>},
                          {PetItemType::RetractableObstacle, Make<RetractableObstaclePetItem>},
                          {PetItemType::StickyTrap, Make<StickyTrapPetItem>},
                          {PetItemType::MoleHole, Make<MoleHolePetItem>},
                          {PetItemType::Mole, Make<MolePetItem>},
                          {PetItemType::Larva, Make<LarvaActorPetItem>},
                          {PetItemType::SmokeBarrel, Make<SmokeBarrelPetItem>},
                          {PetItemType::Snowball, Make<SnowballPetItem>},
                          {PetItemType::BarrelSpawner, Make<BarrelSpawner>},
                          {PetItemType::SnowballSpawner, Make<SnowballSpawner>},
                          {PetItemType::ClawObstacle, Make<ClawObstaclePetItem>},
                          {PetItemType::ClawPet, Make<ClawPetPetItem>},
                          {PetItemType::Lamp, Make<LampPetItem>},
                          {PetItemType::ParkActor, Make<ParkActorPetItem>},
                          {PetItemType::BasicShield, Make<BasicShieldPetItem>}};

} // namespace

ZandorItem& PetItemFactory::Create(PetItemType type, GridColor color, PetItemConfig config)
{
    for (const Kind& kind : kinds)
        if (kind.Type == type)
            return kind.MakeItem(*this, config, color);
    // Thrown before anything is made, so the factory's list is unchanged. The type None ends here
    // too, which is why BuildPetGrid skips it beforehand.
    throw Engine::NotImplementedError("Cannot create pet item with type '" +
                                      std::string(Engine::EnumName(type)) + "' and color '" +
                                      std::string(Engine::EnumName(color)) + "'.");
}

} // namespace Vorsk::Switcher
