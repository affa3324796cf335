#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// While it is dark, something sits below it that no pet passes.
class LampPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
};
BOOST_DESCRIBE_STRUCT(LampPetItemView, (PetItemView), ())

} // namespace Vorsk::Game
