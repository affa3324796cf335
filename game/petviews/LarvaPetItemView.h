#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Game
{

// It crawls to and fro, and is a butterfly at last.
class LarvaPetItemView : public PetItemView
{
public:
    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnKill() override;

private:
    void OnMove(Switcher::GridCoordinate cell);
    void OnRotate();
    Engine::Task<> HideInCloudAsync();
};
BOOST_DESCRIBE_STRUCT(LarvaPetItemView, (PetItemView), ())

} // namespace Vorsk::Game
