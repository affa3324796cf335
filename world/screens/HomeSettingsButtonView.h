#pragma once

#include "engine/stage/Ref.h"
#include "ui/controls/AnimatedView.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/NotificationBubbleView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

// home/SettingsButton. Its badge tells of an answer from the support.
class HomeSettingsButtonView : public AnimatedView
{
public:
    Engine::Ref<ButtonView> buttonView;
    std::vector<Engine::Ref<VorskImage>> swapImages;
    Engine::Ref<NotificationBubbleView> _notification;

    void ShowNotification(bool show) { _notification->Owner().SetActive(show); }
    void SetupNormalSkin() { SetSkin(false); }
    void SetupEndOfContentSkin() { SetSkin(true); }

    void Construct(const UISwapLookup& swapLookup) { _swapLookup = &swapLookup; }

private:
    void SetSkin(bool isPurple)
    {
        for (const auto& image : swapImages)
            _swapLookup->SetupImage(*image, Switcher::LevelDifficulty::Normal, isPurple);
    }

    const UISwapLookup* _swapLookup = nullptr;
};
BOOST_DESCRIBE_STRUCT(HomeSettingsButtonView, (AnimatedView), (buttonView, swapImages, _notification))

} // namespace Vorsk::Shared
