#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// A stone face that turns away every other move. Nothing hurts it then.
class TotemPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
};
BOOST_DESCRIBE_STRUCT(TotemPetItemView, (PetItemView), ())

} // namespace Vorsk::Game
