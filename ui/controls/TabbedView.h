#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/SpriteSwapper.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

struct TabbedViewTabData
{
    Engine::Ref<ButtonView> tabButton;
    Engine::Ref<SpriteSwapper> tabBg; // its first picture is that of the chosen tab
    Engine::Ref<Engine::Object> tabOn;
    Engine::Ref<Engine::Object> tabOff;
    Engine::Ref<Engine::Object> tabContent;
    Engine::LocalizedString titleKey;
};
BOOST_DESCRIBE_STRUCT(TabbedViewTabData, (), (tabButton, tabBg, tabOn, tabOff, tabContent, titleKey))

// Pages under a row of tabs. A touched tab only says so: its owner decides whether the page turns.
class TabbedView : public Engine::Component
{
public:
    std::vector<TabbedViewTabData> tabData;
    Engine::Ref<Engine::LocalizedText> titleTextEvent;

    const Engine::Event<int>& OnTabClicked() const { return _onTabClicked; }
    void SetTab(int index);

    void OnCreate() override;

private:
    Engine::Event<int> _onTabClicked;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(TabbedView, (), (tabData, titleTextEvent))

} // namespace Vorsk::Shared
