/*
 * Switches the settings button of home between two skins and its badge on and off. Both setup
 * methods go through SetSkin, which uses the lookup from Construct, so that has to be called
 * before them.
 */
#pragma once

#include "engine/stage/Ref.h"
#include "ui/controls/AnimatedView.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/NotificationBubbleView.h"
#include "ui/views/StyledImages.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::World
{

// home/SettingsButton. Its badge tells of an answer from the support.
class HomeSettingsButtonView : public Shared::AnimatedView
{
public:
    Engine::Ref<Shared::ButtonView> buttonView;
    std::vector<Engine::Ref<Shared::VorskImage>> swapImages;
    Engine::Ref<Shared::NotificationBubbleView> _notification;

    void ShowNotification(bool show) { _notification->Owner().SetActive(show); }
    void SetupNormalSkin() { SetSkin(false); }
    void SetupEndOfContentSkin() { SetSkin(true); }

    void Construct(const Shared::UISwapLookup& swapLookup) { _swapLookup = &swapLookup; }

private:
    // The difficulty passed is the same for both skins, so isPurple alone tells them apart. Only
    // the images listed in swapImages change.
    void SetSkin(bool isPurple)
    {
        for (const auto& image : swapImages)
            _swapLookup->SetupImage(*image, Switcher::LevelDifficulty::Normal, isPurple);
    }

    const Shared::UISwapLookup* _swapLookup = nullptr;
};
BOOST_DESCRIBE_STRUCT(HomeSettingsButtonView, (Shared::AnimatedView), (buttonView, swapImages, _notification))

} // namespace Vorsk::World
