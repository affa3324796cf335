/*
 * Shows the words of a tutorial step in one of the panels from the settings. StartTutorialTextPop
 * closes all panels, picks one by the text's key and the kind of board, fills it and shows it. The
 * words are looked up by the enumerator's name, so renaming a TutorialTextKey also changes the key
 * that the texts need.
 */
#include "game/tutorial/GameTextTutorialPop.h"

#include "engine/base/EnumNames.h"
#include "game/tutorial/TutorialSettings.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "ui/lookups/LocalizationUtil.h"

#include <algorithm>

namespace Vorsk::Game
{

using Switcher::TutorialTextKey;

void GameTextTutorialPop::StartTutorialTextPop(TutorialTextKey key)
{
    // Comes before the check for None, so starting with None just closes what is open.
    CloseTutorialTextPop();
    if (key == TutorialTextKey::None)
        return;
    // The highest panel would cover the pet board.
    const int highest = _board.Simulation().PetBoard() ? 1 : 0;
    // A greater index is a lower panel. Beside a pet board, a text with index 0 moves to panel 1,
    // while one with index 2 stays. Views needs a panel for each index in use, as at() throws
    // otherwise.
    Shared::TutorialPanelView& panel =
        *_settings.Views.at(static_cast<std::size_t>(std::max(GetTopIndex(key), highest)));
    panel.text->Content = GetTextKey(key);
    panel.Tap->SetActive(_board.Simulation().Tutorial().ShouldEatInput());
    panel.Show();
}

void GameTextTutorialPop::CloseTutorialTextPop()
{
    for (const auto& panel : _settings.Views)
        panel->Close();
}

int GameTextTutorialPop::GetTopIndex(TutorialTextKey key)
{
    switch (key)
    {
    case TutorialTextKey::FirstInBoosterSelection:
    case TutorialTextKey::SecondInBoosterSelection:
    case TutorialTextKey::ThirdInBoosterSelection:
    case TutorialTextKey::ThirdInBoosterUse: // whose hand is low on the board
    case TutorialTextKey::FourthInBoosterSelection:
    case TutorialTextKey::DroppingClawUnlock:
    case TutorialTextKey::MovingClawUnlock:
    case TutorialTextKey::MonkeyUnlock:
        return 1;
    case TutorialTextKey::FirstMatch:
    case TutorialTextKey::FirstPowerupCombo:
    case TutorialTextKey::FirstInBoosterUse:
    case TutorialTextKey::SecondInBoosterUse:
    case TutorialTextKey::FourthInBoosterUse:
    case TutorialTextKey::TeddyBearUnlock: // whose birds sit high up
        return 2;
    default:
        return 0;
    }
}

std::string GameTextTutorialPop::GetTextKey(TutorialTextKey key) const
{
    if (key == TutorialTextKey::None)
        return "????";
    // FirstMatch, for example, is looked up as GameTutorialText_FirstMatch.
    const std::string_view name =
        Engine::EnumNames<TutorialTextKey::MonkeyUnlock2>.at(static_cast<std::size_t>(key));
    return _texts.GetCoreString("GameTutorialText_" + std::string(name));
}

} // namespace Vorsk::Game
