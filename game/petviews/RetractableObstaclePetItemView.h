#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Switcher
{
class RetractableObstaclePetItem;
}

namespace Vorsk::Game
{

// A queue of bricks that starts at the back and pushes on into the pet's way, one row with each brick. The
// view stands where the last one does; the figure stands at the front.
class RetractableObstaclePetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;
    void Stack(PetItemView& view, std::size_t index) override;

private:
    void OnExpand();
    void OnShrink(const Switcher::ZandorItem& removed);
    // Where a queue of so many more bricks begins.
    Engine::Vec3f FrontOf(int bricks) const;
    void StepTo(int bricks);

    const Switcher::RetractableObstaclePetItem* _wall = nullptr;
    Engine::Vec3f _back;
};
BOOST_DESCRIBE_STRUCT(RetractableObstaclePetItemView, (PetItemView), ())

} // namespace Vorsk::Game
