#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Tween.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <vector>

namespace Engine
{
class Image;
}

namespace Vorsk::Game
{

// Shows for a moment how much is left of an item, whenever that changes.
class PetViewHealthBar : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> Background;
    std::vector<Engine::Ref<Engine::Image>> States; // for much, half and little health
    float FlashDuration = 0.25f;
    float OpaqueDuration = 0.5f;

    void Initialize();
    void UpdateProgressionBar(int currentHealth, int maxHealth);

    std::size_t ActiveState() const { return _activeState; }

private:
    Engine::Tween FlashHealthBar(Engine::Image& image);

    std::size_t _activeState = 0;
    std::vector<Engine::Tween> _flashes;
};
BOOST_DESCRIBE_STRUCT(PetViewHealthBar, (), (Background, States, FlashDuration, OpaqueDuration))

} // namespace Vorsk::Game
