/*
 * Stands in for a real pet board item, so that a test can choose how it reacts to hits and read
 * which calls it got, in order, from a shared string.
 */
#pragma once

#include "switcher/petboard/ZandorItem.h"

#include <string>
#include <utility>

namespace Vorsk::Switcher::Testing
{

// An item that does what the test wants and notes what it hears.
struct Dummy final : ZandorItem
{
    Dummy(PetItemType type, std::string& notes, std::string name)
        : ZandorItem(type, PetItemConfig::Default, GridColor::None)
        , Notes(notes)
        , Name(std::move(name))
    {
    }

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext&) override
    {
        if (operation.Op != PetItemOp::Damage)
            co_return false;
        // The hit is noted before it is answered, so a refused one is heard too. Damage has to
        // come with an int, or std::get throws.
        Notes += Name + std::to_string(std::get<int>(operation.Data)) + " ";
        co_return TakesHits;
    }
    bool CanBeHit() const override { return IsHittable; }
    void OnShuffleDown(IPetItemContext&) override { Notes += Name + " down "; }
    void ItemsAboveWasRemoved(IPetItemContext&) override { Notes += Name + " open "; }
    void PrePlayerInputInvocation() override { Notes += Name + " ready "; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext&) override
    {
        Notes += Name + " acts ";
        co_return;
    }

    // Belongs to the test and has to outlive the item.
    std::string& Notes;
    std::string Name;
    bool IsHittable = true;
    bool TakesHits = true;
};

} // namespace Vorsk::Switcher::Testing
