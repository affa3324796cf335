/*
 * Holds the references to the avatar, life bar, coin counter and settings button above the pages,
 * which MetaTopAreaController shows, hides and updates together.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "levels/start/LifeBarView.h"
#include "people/cards/AvatarContainerView.h"
#include "ui/views/CoinCounterView.h"
#include "world/screens/HomeSettingsButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// What stands above all of home's pages.
class MetaTopAreaView : public Engine::Component
{
public:
    Engine::Ref<Shared::AvatarContainerView> Avatar;
    Engine::Ref<Shared::LifeBarView> Lives;
    Engine::Ref<Shared::CoinCounterView> Coins;
    Engine::Ref<HomeSettingsButtonView> Settings;
};
// A reference left out of this list can't be found through Boost.Describe.
BOOST_DESCRIBE_STRUCT(MetaTopAreaView, (), (Avatar, Lives, Coins, Settings))

} // namespace Vorsk::World
