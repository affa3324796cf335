#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// The power-ups of a winning streak gather below the board before they jump onto it.
class BoosterStreakAnim : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> bomb;
    Engine::Ref<Engine::Object> colorbomb;
    float SpawnSeconds = 0.8f; // when they jump; the clip ends then

    void Show(int count)
    {
        bomb->SetActive(count > 1);
        colorbomb->SetActive(count > 2);
        Owner().SetActive(true);
    }
};
BOOST_DESCRIBE_STRUCT(BoosterStreakAnim, (), (bomb, colorbomb, SpawnSeconds))

} // namespace Vorsk::Game
