/*
 * Switches the parts of select buttons and treats a list of them as a row with one choice.
 */
#include "ui/controls/SelectButton.h"

namespace Vorsk::Shared
{

void SelectButton::SetActive(bool active)
{
    _active->SetActive(active);
    _inactive->SetActive(!active);
    if (_checkmark)
        _checkmark->SetActive(active);
}

void SelectButton::ChoosePlace(const SelectButtons& buttons, int place)
{
    for (const auto& button : buttons)
        button->SetActive(place-- == 0);
}

void SelectButton::ChooseIndex(const SelectButtons& buttons, std::int64_t index)
{
    for (const auto& button : buttons)
        button->SetActive(button->Index() == index);
}

std::vector<Engine::Connection> SelectButton::AddEventListeners(const SelectButtons& buttons,
                                                                const std::function<void(int)>& callback)
{
    std::vector<Engine::Connection> clicks;
    // Listens to the inactive halves, so touching the chosen button's active half calls nothing
    // back. The size before the push is the place: 0, 1, 2.
    for (const auto& button : buttons)
        clicks.push_back(button->InactiveButton().Clicked.Connect(
            [callback, place = static_cast<int>(clicks.size())] { callback(place); }));
    return clicks;
}

} // namespace Vorsk::Shared
