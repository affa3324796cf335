#include "engine/stage/interface/Dropdown.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Layout.h"

#include <algorithm>

namespace Engine
{

void Dropdown::OnCreate()
{
    Row->SetActive(false);
    List->SetActive(false);
    Choose(Chosen);
}

void Dropdown::SetChoices(std::vector<std::string> choices)
{
    Close();
    Choices = std::move(choices);
    Choose(0);
}

void Dropdown::Choose(int choice)
{
    Chosen = std::clamp(choice, 0, std::max(0, int(Choices.size()) - 1));
    if (Label)
        Label->Content = Choices.empty() ? "" : Choices[std::size_t(Chosen)];
}

void Dropdown::OnClick(const PointerEvent&)
{
    List->IsActiveSelf() ? Close() : Open();
}

void Dropdown::Open()
{
    for (int choice = 0; choice < int(Choices.size()); ++choice)
    {
        Object& row = Stage().Instantiate(*Row, *Row->Parent());
        row.GetInTree<Text>().Content = Choices[std::size_t(choice)];
        row.SetActive(true);
        _clicks.push_back(row.Get<Button>().Clicked.Connect(
            [this, choice]
            {
                const bool isNew = choice != Chosen;
                Choose(choice);
                Close();
                if (isNew)
                    Changed.Raise(choice);
            }));
    }
    List->SetActive(true);
    LiftList();
    _resized = Stage().Screen.Resized.Connect([this] { Close(); });
}

// Nothing else of the canvas covers the list, and no scroll view cuts it. Where the screen ends too soon
// below the field, it opens upwards.
void Dropdown::LiftList()
{
    LayOutNow(*List);
    const Rect& area = List->Get<Rect>();
    _place = List->LocalPosition;
    _size = area.SizeDelta;
    Object* canvas = &Owner();
    while (canvas->Parent() && !canvas->Find<Canvas>())
        canvas = canvas->Parent();
    List->SetParent(*canvas, Keep::World);

    const Affine world = List->World();
    const float gap = -_place.y;
    if (world.Point({0, area.LowerLeft().y, 0}).y < 0)
        List->SetWorldPosition(world.Point({0, area.Height() + Owner().Get<Rect>().Height() + 2 * gap, 0}));
}

void Dropdown::Close()
{
    if (!List || !List->IsActiveSelf())
        return;
    _clicks.clear();
    _resized.Disconnect();
    if (Owner().IsDestroyed())
        return List->Destroy();
    List->SetActive(false);
    List->SetParent(Owner(), Keep::Local);
    List->LocalPosition = _place;
    List->Get<Rect>().SizeDelta = _size;
    const auto rows = Row->Parent()->Children();
    for (std::size_t index = rows.size(); index > 0; --index)
        if (rows[index - 1].get() != Row.Get())
            rows[index - 1]->Destroy();
}

// A touch elsewhere closes the list.
void Dropdown::OnInput()
{
    if (!List->IsActive())
        return;
    for (const Touch& touch : Stage().Input.Touches())
    {
        const Vec2f place = Canvas::FromScreen(Stage().Screen, touch.Position);
        if (touch.Phase == TouchPhase::Began && !Owner().Get<Rect>().Contains(place) &&
            !List->Get<Rect>().Contains(place))
            return Close();
    }
}

} // namespace Engine
