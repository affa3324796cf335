#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Controls.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <functional>
#include <vector>

namespace Vorsk::Shared
{

class SelectButton;
using SelectButtons = std::vector<Engine::Ref<SelectButton>>;

// One of a row of buttons, of which one is chosen.
class SelectButton : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> _active;
    Engine::Ref<Engine::Object> _inactive;
    Engine::Ref<Engine::Object> _checkmark; // may be missing
    Engine::Ref<Engine::Button> _activeButton;
    Engine::Ref<Engine::Button> _inactiveButton;
    int _index = 0;

    Engine::Button& InactiveButton() const { return *_inactiveButton; }
    int Index() const { return _index; }

    void SetActive(bool active);

    // Of a row, the one at a place or the one with an index. Any other number chooses none.
    static void ChoosePlace(const SelectButtons& buttons, int place);
    static void ChooseIndex(const SelectButtons& buttons, std::int64_t index);

    // Calls back with the place in the row of the one that is touched, until the connections are gone.
    static std::vector<Engine::Connection> AddEventListeners(const SelectButtons& buttons,
                                                             const std::function<void(int)>& callback);
};
BOOST_DESCRIBE_STRUCT(SelectButton, (),
                      (_active, _inactive, _checkmark, _activeButton, _inactiveButton, _index))

} // namespace Vorsk::Shared
