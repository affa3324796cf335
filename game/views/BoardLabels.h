#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Text.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Game
{

// For developers: writes on each cell what the simulation thinks of it. Off unless the scene switches it on.
class BoardLabels : public Engine::Component
{
public:
    bool ShowCellViewDebug = false;
    bool ShowItemViewDebug = false;

    void OnLateUpdate() override;

private:
    Engine::Text& Label(std::size_t index);

    std::vector<Engine::Ref<Engine::Text>> _labels; // one a cell
};
BOOST_DESCRIBE_STRUCT(BoardLabels, (), (ShowCellViewDebug, ShowItemViewDebug))

} // namespace Vorsk::Game
