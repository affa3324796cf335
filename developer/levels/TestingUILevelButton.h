/*
 * Holds what one button of the level list needs to start its level, and listens for the click from
 * OnCreate on.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Controls.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <optional>

namespace Vorsk::Developer
{

class TestingUILevelsList;

class TestingUILevelButton : public Engine::Component
{
public:
    Engine::Ref<Engine::Button> button;

    // AddLevel fills these four in for each copy of the prefab; only the button itself is
    // described to Boost.
    int levelNr = 0;
    bool published = false;
    std::optional<Switcher::LevelData> levelData;
    Engine::Ref<TestingUILevelsList> testingUILevelsList;

    void OnLevelButtonPressed();
    void OnCreate() override;

private:
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(TestingUILevelButton, (), (button))

} // namespace Vorsk::Developer
