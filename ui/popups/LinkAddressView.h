#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/interface/Localization.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Shared
{

// A computer without a browser does nothing with a link, and doesn't say so. Who still looks at the game a
// moment later is told the address or what else to do, by the StatusPopupView beside this.
class LinkAddressView : public Engine::Component
{
public:
    void Construct(Engine::IApplication& application) { _application = &application; }
    void OnCreate() override;

private:
    void Await(const std::string& link);
    Engine::Task<> ShowSoonAsync(Engine::LocalizedString hint);
    void OnFocusChanged(bool hasFocus);

    Engine::IApplication* _application = nullptr;
    Engine::Connection _opened;
    Engine::Connection _focusChanged;
    Engine::TaskScope _waiting;
};
BOOST_DESCRIBE_STRUCT(LinkAddressView, (), ())

} // namespace Vorsk::Shared
