#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "people/social/SocialGiftRewardOverlayView.h"
#include "ui/controls/TabbedView.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/screen/LazyPrefab.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// The friends' page: friends/Screen, and what covers it until it opens.
class SocialScreenView : public Engine::Component
{
public:
    Engine::Ref<LazyPrefab> metaScreenLocked;
    Engine::Ref<TabbedView> tabs;
    // What was in a gift fills the screen.
    Engine::Ref<SocialGiftRewardOverlayView> giftOverlay;
    Engine::Ref<SocialGiftRewardOverlayView> giftOverlayCollect;
};
BOOST_DESCRIBE_STRUCT(SocialScreenView, (), (metaScreenLocked, tabs, giftOverlay, giftOverlayCollect))

// Says that the page has opened: friends/UnlockPopup.
class SocialUnlockStatusPopupView : public StatusPopupView
{
};
BOOST_DESCRIBE_STRUCT(SocialUnlockStatusPopupView, (StatusPopupView), ())

} // namespace Vorsk::Shared
