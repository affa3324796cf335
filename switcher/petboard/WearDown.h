#pragma once

#include "switcher/petboard/PetOperation.h"

#include <variant>

namespace Vorsk::Switcher
{

// Takes a hit from the item's health, and answers whether it was the last. Views hear of that one only that
// it destroys the item.
template <class Item>
bool WearDown(Item& item, const PetOperation& hit)
{
    const int damage = std::get<int>(hit.Data);
    item.Health -= damage;
    if (item.Health > 0)
    {
        item.OnHit.Raise(damage);
        return false;
    }
    item.OnKill.Raise();
    return true;
}

} // namespace Vorsk::Switcher
