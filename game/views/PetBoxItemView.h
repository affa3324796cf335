#pragma once

#include "game/views/BlockGridItemView.h"

namespace Vorsk::Game
{

// An animal behind bars, which power-ups break one by one.
class PetBoxItemView : public BlockGridItemView
{
public:
    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void OnHit(int health);
};
BOOST_DESCRIBE_STRUCT(PetBoxItemView, (BlockGridItemView), ())

} // namespace Vorsk::Game
