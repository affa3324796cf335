/*
 * Binds the menu's buttons to items by their position in the tree: the first piece button gets the
 * first entry of the pieces table, and so on. StartSetup makes the connections, and a click then
 * passes its item and color to the cheat handler.
 */
#include "developer/cheats/SwitcherCheatUIMenu.h"

#include "engine/stage/interface/Image.h"
#include "game/ISwitcherCheatHandle.h"
#include "ui/lookups/GridItemRegistry.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <string>

namespace Vorsk::Developer
{

using Switcher::GridColor;
using Switcher::GridItemType;

namespace
{

// The order is that of the buttons under _pieceParent; a change here changes what each button
// places.
constexpr std::array pieces{GridColor::Red, GridColor::Blue, GridColor::Green, GridColor::Yellow};
constexpr std::array powerUps{GridItemType::Colorbomb, GridItemType::Bomb, GridItemType::Missile,
                              GridItemType::LineblastHorizontal, GridItemType::LineblastVertical};

} // namespace

void SwitcherCheatUIMenu::StartSetup(Game::ISwitcherCheatHandle& handler)
{
    _switcherCheatHandler = &handler;
    // Drops earlier connections, so that a second StartSetup doesn't make one click count twice.
    _clicks.clear();
    SetupPieces(_pieceParent->AllInTree<Engine::Button>());
    SetupPowerUps(_powerUpParent->AllInTree<Engine::Button>());
}

void SwitcherCheatUIMenu::SetupPieces(const Buttons& buttons)
{
    // The shorter list decides: with six buttons and four colors, the last two buttons stay
    // unconnected.
    for (std::size_t i = 0; i < std::min(buttons.size(), pieces.size()); ++i)
        Setup(*buttons[i], GridItemType::Piece, pieces[i]);
}

void SwitcherCheatUIMenu::SetupPowerUps(const Buttons& buttons)
{
    for (std::size_t i = 0; i < std::min(buttons.size(), powerUps.size()); ++i)
        Setup(*buttons[i], powerUps[i], GridColor::None);
}

void SwitcherCheatUIMenu::Setup(Engine::Button& button, GridItemType item, GridColor color)
{
    // Without a definition the button keeps its picture, but is connected all the same.
    if (const auto* definition = _itemRegistry->GetDefinition(item, color))
        button.Owner().FindPath("Icon")->Get<Engine::Image>().Picture = definition->Configs.front().Icon;
    _clicks.push_back(
        button.Clicked.Connect([this, item, color] { _switcherCheatHandler->SpawnItemOnTap(item, color); }));
}

void SwitcherCheatUIMenu::SetLevelNumber(int levelNumber)
{
    _levelNumberText->Content = std::to_string(levelNumber);
}

void SwitcherCheatUIMenu::Toggle()
{
    Owner().SetActive(!Owner().IsActiveSelf());
}

void SwitcherCheatUIMenu::Show()
{
    Owner().SetActive(true);
}

} // namespace Vorsk::Developer
