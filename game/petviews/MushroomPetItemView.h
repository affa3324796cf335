#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// A mushroom, small or large, that pops up under the pet and holds it in the air.
class MushroomPetItemView : public PetItemView
{
public:
    std::string ShowAnimation;
    std::string ShowIdleAnimation;
    std::string WarningAnimation;
    std::string HideAnimation;
    std::string HideIdleAnimation;
    bool IsHeard = true; // when it pops up

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
    void Unstack() override { Release(true); }

private:
    template <class T>
    bool TryFollow(Switcher::ZandorItem& item);
    void Lift(const Switcher::ZandorItem& caught);
    void GoDown();
    void Release(bool falls);
};
BOOST_DESCRIBE_STRUCT(MushroomPetItemView, (PetItemView),
                      (ShowAnimation, ShowIdleAnimation, WarningAnimation, HideAnimation, HideIdleAnimation,
                       IsHeard))

} // namespace Vorsk::Game
