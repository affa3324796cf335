#pragma once

#include "game/petviews/PetItemView.h"

namespace Vorsk::Switcher
{
class SnakeBasketPetItem;
}

namespace Vorsk::Game
{

// A basket whose snake wakes up when the pet comes, and hypnotises it.
class SnakeBasketPetItemView : public PetItemView
{
public:
    std::string ActiveKillEffect;            // once the snake is awake
    Engine::Ref<Engine::Object> AwakeAnchor; // then its health shows over its head

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

protected:
    void OnKill() override;

private:
    const Switcher::SnakeBasketPetItem* _basket = nullptr;
};
BOOST_DESCRIBE_STRUCT(SnakeBasketPetItemView, (PetItemView), (ActiveKillEffect, AwakeAnchor))

} // namespace Vorsk::Game
