#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::World
{

// Stands for a page that isn't open yet. Its door rattles when it is touched.
class MetaScreenLockedView : public Engine::Component
{
public:
    Engine::Ref<Engine::LocalizedText> unlocksAtText;
    Engine::Ref<Engine::Object> sign; // around that text
    Engine::Ref<Shared::ButtonView> door;
    Engine::Ref<Engine::ClipPlayer> doorAnimator;

    // In so many levels; without a number there is no sign.
    void UpdateUnlocksAtText(int levels)
    {
        sign->SetActive(true);
        unlocksAtText->String.Arguments = {std::to_string(levels)};
    }

    void OnCreate() override
    {
        _touched = door->AddListener([this] { doorAnimator->Play("refuses"); });
    }

private:
    Engine::Connection _touched;
};
BOOST_DESCRIBE_STRUCT(MetaScreenLockedView, (), (unlocksAtText, sign, door, doorAnimator))

} // namespace Vorsk::World
