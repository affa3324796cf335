#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"
#include "ui/screen/Navigation.h"

#include <boost/describe/class.hpp>

#include <string>

namespace Vorsk::Shared
{

// "1 234 567"
std::string WithThousandsApart(int number);

// The player's coins: kit/CoinCounter. A touch leads to the shop.
class CoinCounterView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> iconRect;
    Engine::Ref<Engine::Text> amount;
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> inClip;
    Engine::Asset<Engine::Clip> outClip;
    Engine::Ref<Engine::Rect> content;
    Engine::Ref<ButtonView> button;

    void UpdateCoinLabel(int label);
    int GetLastSetAmount() const { return _lastSetAmount; }
    // Where coins fly to.
    Engine::Rect& GetRectIcon() const { return *iconRect; }

    Engine::Task<> Show(bool animate);
    Engine::Task<> Hide(bool animate);

    void Construct(IShopController& shopController, INavigation& navigation)
    {
        _shopController = &shopController;
        _navigation = &navigation;
    }
    void OnStart() override;

private:
    IShopController* _shopController = nullptr;
    INavigation* _navigation = nullptr;
    int _lastSetAmount = 0;
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(CoinCounterView, (), (iconRect, amount, animator, inClip, outClip, content, button))

} // namespace Vorsk::Shared
