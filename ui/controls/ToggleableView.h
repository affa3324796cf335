#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "ui/screen/GlobalInputHandler.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Something that comes and goes as a whole.
class ToggleableView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> root;

    const Engine::Event<>& OnShow() const { return _onShow; }
    const Engine::Event<>& OnHide() const { return _onHide; }

    void Show();
    void Hide();

private:
    Engine::Event<> _onShow;
    Engine::Event<> _onHide;
};
BOOST_DESCRIBE_STRUCT(ToggleableView, (), (root))

// Hides the view beside it at the next touch anywhere, which reaches nothing else.
class ClickToHideBehaviour : public Engine::Component
{
public:
    void Inject(GlobalInputHandler& handler) { _inputHandler = &handler; }
    void OnCreate() override;

private:
    Engine::Task<> HideAtNextTouchAsync();

    GlobalInputHandler* _inputHandler = nullptr;
    Engine::Connection _shown;
};
BOOST_DESCRIBE_STRUCT(ClickToHideBehaviour, (), ())

} // namespace Vorsk::Shared
