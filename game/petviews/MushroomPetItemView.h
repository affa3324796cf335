#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// A mushroom that pops up under the pet and holds it in the air.
class MushroomPetItemView : public PetItemView
{
public:
    std::string ShowAnimation;
    std::string ShowIdleAnimation;
    std::string WarningAnimation;
    std::string HideAnimation;
    std::string HideIdleAnimation;

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
    void Unstack() override { Release(true); }

protected:
    template <class T>
    void FollowMushroom(T& mushroom);

private:
    void Lift(const Switcher::ZandorItem& caught);
    void GoDown();
    void Release(bool falls);
};
BOOST_DESCRIBE_STRUCT(MushroomPetItemView, (PetItemView),
                      (ShowAnimation, ShowIdleAnimation, WarningAnimation, HideAnimation, HideIdleAnimation))

// One that stands on four cells.
class BigMushroomPetItemView final : public MushroomPetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
};
BOOST_DESCRIBE_STRUCT(BigMushroomPetItemView, (MushroomPetItemView), ())

} // namespace Vorsk::Game
