/*
 * Declares the view of gum, which replaces two steps of its base: the setting up and the kill.
 */
#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// Gum on the ground.
class StickyTrapPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnKill() override;
};
BOOST_DESCRIBE_STRUCT(StickyTrapPetItemView, (PetItemView), ())

} // namespace Vorsk::Game
