#pragma once

#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Game
{

// What the scene of a level holds for its tutorials: content/game/tutorial/.
class TutorialSettings : public Engine::Component
{
public:
    std::vector<Engine::Ref<Shared::TutorialPanelView>> Views; // the places where a step can say something
    Engine::Asset<Engine::Template> GameHandTile;              // with a GameHandTutorialAnimator
    Engine::Asset<Engine::Template> DimmerTile;                // with a GameDimmerTile
    Engine::Ref<Engine::Camera> UiForwardCamera;               // sees the board, but not what lies behind it
};
BOOST_DESCRIBE_STRUCT(TutorialSettings, (), (Views, GameHandTile, DimmerTile, UiForwardCamera))

} // namespace Vorsk::Game
