#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// A wooden box, small or large.
class BoxPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnKill() override;
};
BOOST_DESCRIBE_STRUCT(BoxPetItemView, (PetItemView), ())

} // namespace Vorsk::Game
