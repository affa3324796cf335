#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Switcher
{
class ParkActorPetItem;
}

namespace Vorsk::Game
{

class ParkActorAnimator;
enum class ParkActorStates;

// It walks to and fro and throws nuts, at the pet or onto the match-3 board.
class ParkActorItemView : public PetItemView
{
public:
    Engine::Ref<ParkActorAnimator> Animator;

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnKill() override;

private:
    bool IsLeft() const;
    void Queue(ParkActorStates state);
    void Throw();
    void OnMove(Switcher::GridCoordinate cell);
    Engine::Task<> ThrowAtPetAsync();
    Engine::Task<> DisappearAsync();

    const Switcher::ParkActorPetItem* _actor = nullptr;
};
BOOST_DESCRIBE_STRUCT(ParkActorItemView, (PetItemView), (Animator))

} // namespace Vorsk::Game
