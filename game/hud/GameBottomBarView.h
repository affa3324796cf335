#pragma once

#include "economy/Consumables.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// The boosters that can be used in a level, and the way out of it.
class GameBottomBarView : public Engine::Component
{
public:
    static constexpr int Locked = -1;
    static constexpr int FirstIsFree = -128; // it opens with this level

    Engine::Event<Shared::Consumable> OnBoosterClicked;
    Engine::Event<> QuitButtonClicked;

    // How many the player owns, or one of the numbers above.
    void SetBoosterAmount(Shared::Consumable, int) {}
    // For the player, who has just bought it.
    void ClickBooster(Shared::Consumable booster) { OnBoosterClicked.Raise(booster); }
    // The button, to be lifted above a dimmer.
    Engine::Object& FetchBooster(Shared::Consumable) { return Owner(); }
};
BOOST_DESCRIBE_STRUCT(GameBottomBarView, (), ())

} // namespace Vorsk::Game
