/*
 * Declares a menu whose buttons each choose an item to place by tap. Construct has to supply the
 * registry before StartSetup, which reads it for the icons and connects the buttons.
 */
#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Game
{
struct ISwitcherCheatHandle;
}

namespace Vorsk::Shared
{
class GridItemRegistry;
}

namespace Vorsk::Developer
{

// The pieces and power-ups that a developer can put on the board.
class SwitcherCheatUIMenu : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> _pieceParent; // around their buttons
    Engine::Ref<Engine::Object> _powerUpParent;
    Engine::Ref<Engine::Text> _levelNumberText;

    void StartSetup(Game::ISwitcherCheatHandle& handler);
    void SetLevelNumber(int levelNumber);
    void Toggle();
    void Show();

    void Construct(const Shared::GridItemRegistry& registry) { _itemRegistry = &registry; }

private:
    using Buttons = std::vector<Engine::Button*>;

    // Buttons are matched by index with a fixed table, so their order in the tree matters.
    void SetupPieces(const Buttons& buttons);
    void SetupPowerUps(const Buttons& buttons);
    void Setup(Engine::Button& button, Switcher::GridItemType item, Switcher::GridColor color);

    const Shared::GridItemRegistry* _itemRegistry = nullptr;
    // Not owned. The click handlers read it at the moment of the click, so it has to live as long
    // as they are connected.
    Game::ISwitcherCheatHandle* _switcherCheatHandler = nullptr;
    // Holds the connections whose handlers capture this menu; StartSetup clears and refills them.
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(SwitcherCheatUIMenu, (), (_pieceParent, _powerUpParent, _levelNumberText))

} // namespace Vorsk::Developer
