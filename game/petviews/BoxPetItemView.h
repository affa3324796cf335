#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// A wooden box.
class BoxPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnKill() override;
};
BOOST_DESCRIBE_STRUCT(BoxPetItemView, (PetItemView), ())

// One that stands on four cells.
class BigBoxPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
};
BOOST_DESCRIBE_STRUCT(BigBoxPetItemView, (PetItemView), ())

} // namespace Vorsk::Game
