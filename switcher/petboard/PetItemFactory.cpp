#include "switcher/petboard/PetItemFactory.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/BigBoxPetItem.h"
#include "switcher/petboard/BoxPetItem.h"
#include "switcher/petboard/LockObstaclePetItem.h"

#include <string>

namespace Vorsk::Switcher
{

namespace
{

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

constexpr Kind kinds[] = {{PetItemType::WoodenBox, Make<BoxPetItem>},
                          {PetItemType::BigWoodenBox, Make<BigBoxPetItem>},
                          {PetItemType::LockObstacle, Make<LockObstaclePetItem>},
                          {PetItemType::BasicShield, Make<BasicShieldPetItem>}};

} // namespace

ZandorItem& PetItemFactory::Create(PetItemType type, GridColor color, PetItemConfig config)
{
    for (const Kind& kind : kinds)
        if (kind.Type == type)
            return kind.MakeItem(*this, config, color);
    throw Engine::NotImplementedError("Cannot create pet item with type '" +
                                      std::string(Engine::EnumName(type)) + "' and color '" +
                                      std::string(Engine::EnumName(color)) + "'.");
}

} // namespace Vorsk::Switcher
