#include "engine/stage/interface/Controls.h"

#include "engine/stage/RenderQueue.h"

#include <algorithm>

namespace Engine
{

void Button::OnClick(const PointerEvent&)
{
    if (IsInteractable)
        Clicked.Raise();
}

void Button::OnDrawTree(DrawPlace& place)
{
    if (_isHeld)
        place.Light *= 0.85f;
}

void Toggle::Set(bool isOn)
{
    if (isOn == IsOn)
        return;
    IsOn = isOn;
    if (Mark)
        Mark->SetActive(isOn);
    Changed.Raise(isOn);
}

void Toggle::OnCreate()
{
    if (Mark)
        Mark->SetActive(IsOn);
}

void Toggle::OnClick(const PointerEvent&)
{
    Set(!IsOn);
}

void Slider::OnPointerDown(const PointerEvent& event)
{
    SetFrom(event);
}

void Slider::OnDrag(const PointerEvent& event)
{
    SetFrom(event);
}

void Slider::SetFrom(const PointerEvent& event)
{
    const Rect& area = Owner().Get<Rect>();
    const auto point = Owner().World().SeenAt(event.Position);
    if (!IsInteractable || !point)
        return;
    const float value = std::clamp((point->x - area.LowerLeft().x) / area.Width(), 0.0f, 1.0f);
    if (value == Value)
        return;
    Value = value;
    Changed.Raise(value);
}

void Slider::OnLayout()
{
    const float value = std::clamp(Value, 0.0f, 1.0f);
    if (FillArea)
        FillArea->AnchorMax.x = value;
    if (Handle)
        Handle->AnchorMin.x = Handle->AnchorMax.x = value;
}

} // namespace Engine
