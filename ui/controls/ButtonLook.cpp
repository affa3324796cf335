/*
 * Keeps the look of a button in step with its state. SetWaiting swaps words and dots when it is
 * called, while pictures and tint are worked out afresh in each late update.
 */
#include "ui/controls/ButtonLook.h"

#include "engine/stage/interface/Controls.h"

namespace Vorsk::Shared
{

void ButtonLook::WearColorsOf(const ButtonLook& other)
{
    Rest = other.Rest;
    Off = other.Off;
    OffLabel = other.OffLabel;
    const Engine::TextStyle& style = other.Label->Style;
    // Taken field by field, so that whatever else the style holds stays this button's own.
    Label->Style.Outline = style.Outline;
    Label->Style.OutlineColor = style.OutlineColor;
    Label->Style.Top = style.Top;
    Label->Style.Bottom = style.Bottom;
}

void ButtonLook::SetWaiting(bool isWaiting)
{
    IsWaiting = isWaiting;
    Owner().Get<Engine::Button>().SetEnabled(!isWaiting);
    Label->Owner().SetActive(!isWaiting);
    Dots->SetActive(isWaiting);
}

void ButtonLook::OnLateUpdate()
{
    // Asked every frame, so whoever changes IsInteractable need not tell the look.
    const bool isOff = !Owner().Get<Engine::Button>().IsInteractable;
    Owner().Get<Engine::Image>().Picture = isOff ? Off : Rest;
    Label->Tint = isOff ? OffLabel : Engine::Color{};
}

} // namespace Vorsk::Shared
