#pragma once

#include "game/petviews/PetItemView.h"

namespace Engine
{
class Text;
}

namespace Vorsk::Switcher
{
class BasicShieldPetItem;
}

namespace Vorsk::Game
{

// A shield that wants pieces of its colour. Everything else bounces off.
class BasicShieldPetItemView : public PetItemView
{
public:
    Engine::Ref<Engine::Object> CollectObject; // the piece that flies into it
    Engine::Ref<Engine::Object> CollectTarget; // whose size it has there
    Engine::Ref<Engine::Text> Health;

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

private:
    void Collect(Switcher::GridCoordinate from);
    void OnLand(Engine::Object& piece);
    Engine::Task<> OnAbsorbAsync();
    void ShowHealth() const;

    const Switcher::BasicShieldPetItem* _shield = nullptr;
    bool _isPlayingBlock = false;
};
BOOST_DESCRIBE_STRUCT(BasicShieldPetItemView, (PetItemView), (CollectObject, CollectTarget, Health))

} // namespace Vorsk::Game
