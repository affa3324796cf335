#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/EventSystem.h"

#include <string>
#include <vector>

namespace Engine
{

// Shows one of several choices, and all of them in a list while the player chooses.
class Dropdown : public Component, public IPointerTarget
{
public:
    Ref<Text> Label;  // of what is chosen
    Ref<Object> List; // open while the player chooses
    // An inactive button with a text, the model for the others, which stand beside it.
    Ref<Object> Row;
    std::vector<std::string> Choices;
    int Chosen = 0;

    // When the player has chosen something else.
    Event<int> Changed;

    void SetChoices(std::vector<std::string> choices);
    void Choose(int choice);

    void OnCreate() override;
    void OnDeactivate() override { Close(); }
    void OnClick(const PointerEvent&) override;
    void OnInput() override;

private:
    void Open();
    void Close();
    void LiftList();

    // While the list is open.
    std::vector<Connection> _clicks; // of the rows
    Connection _resized;
    Vec3f _place; // to which it returns
    Vec2f _size;
};
BOOST_DESCRIBE_STRUCT(Dropdown, (), (Label, List, Row, Choices, Chosen))

} // namespace Engine
