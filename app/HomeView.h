#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Localization.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::Shared
{

// The yard in front of the house: what the player owns, and the way into the next level.
class HomeView : public Engine::Component
{
public:
    Engine::Ref<Engine::LocalizedText> Level;
    Engine::Ref<Engine::Text> Lives;
    Engine::Ref<Engine::Text> LivesTime;
    Engine::Ref<Engine::Text> Coins;
    Engine::Ref<Engine::Button> Play;

    void ShowLevel(std::int32_t level);
    void ShowLives(std::string count, std::string time);
    // The number runs to a new one.
    void ShowCoins(std::int32_t coins);
    // There is none left.
    void PointAtLives();

    void OnUpdate() override;

private:
    std::int32_t _coins = -1;
    float _shownCoins = 0;
};
BOOST_DESCRIBE_STRUCT(HomeView, (), (Level, Lives, LivesTime, Coins, Play))

} // namespace Vorsk::Shared
