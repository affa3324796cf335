#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "levels/start/LifeBarView.h"
#include "people/cards/AvatarContainerView.h"
#include "ui/views/CoinCounterView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// What stands above all of home's pages.
class MetaTopAreaView : public Engine::Component
{
public:
    Engine::Ref<AvatarContainerView> Avatar;
    Engine::Ref<LifeBarView> Lives;
    Engine::Ref<CoinCounterView> Coins;
};
BOOST_DESCRIBE_STRUCT(MetaTopAreaView, (), (Avatar, Lives, Coins))

} // namespace Vorsk::Shared
