#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Shared
{

// Puts half transparent pictures one over the other. Two that take turns can't be drawn together, so each
// one costs a call.
class DrawCallTest : public Engine::Component
{
public:
    std::vector<Engine::Asset<Engine::Sprite>> Pictures;
    int numberOfObjects = 1000;

    void Construct(Core::RandomSource& random) { _random = &random; }
    void OnStart() override;

private:
    Core::RandomSource* _random = nullptr;
};
BOOST_DESCRIBE_STRUCT(DrawCallTest, (), (Pictures, numberOfObjects))

// Lets the camera beside it draw a whole screen that nobody sees.
class TierTest : public Engine::Component
{
public:
    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(TierTest, (), ())

} // namespace Vorsk::Shared
