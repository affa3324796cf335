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

std::vector<Engine::Connection>
SelectButton::AddEventListeners(std::span<const Engine::Ref<SelectButton>> buttons,
                                const std::function<void(int)>& callback)
{
    std::vector<Engine::Connection> clicks;
    for (const auto& button : buttons)
        clicks.push_back(button->InactiveButton().Clicked.Connect(
            [callback, place = static_cast<int>(clicks.size())] { callback(place); }));
    return clicks;
}

} // namespace Vorsk::Shared
