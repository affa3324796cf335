#pragma once

#include "economy/shop/OvrinProductView.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Localization.h"
#include "online/PlayerRecords.h"
#include "people/social/SocialScreenSlotView.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// Where the player gives a gift to the friend whom he touches: friends/SendGift. The friends look out of the
// same windows as on the page behind.
class SocialContactGiftView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<Engine::Text> socialCoinLabel;
    Engine::Ref<Engine::Rect> socialCoinContainer;
    Engine::Asset<Engine::Template> friendSlot;
    Engine::Ref<Engine::Rect> friendList; // scrolls
    Engine::Ref<Engine::Object> friendListContainer;
    Engine::Ref<Engine::Rect> scrollViewport;
    Engine::Ref<Engine::Rect> giftRect; // from where gifts fly
    Engine::Ref<Engine::LocalizedText> hint;
    Engine::Ref<OvrinProductView> ovrinProductView; // friendship coins, for who has none
    Engine::Ref<Engine::Object> productDarken;

    Engine::Event<const Online::UserProfile&> OnFriendClicked;

    void Arrange(const std::vector<Online::UserProfile>& friends);
    SocialScreenSlotView& SetFriend(int place, const Engine::Rect& window, Online::PetType playerTeam,
                                    const Online::UserProfile& profile);
    // From this place on.
    void ClearFriends(int place);
    // None when he isn't shown any more.
    SocialScreenSlotView* Find(std::int64_t userId) const;

    // Makes room for the offer.
    void ToggleOffer(bool isShown);
    void BounceSocialCoinLabel();

private:
    void AddSlot();

    std::vector<Engine::Ref<SocialScreenSlotView>> _slots;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(SocialContactGiftView, (),
                      (closeButton, socialCoinLabel, socialCoinContainer, friendSlot, friendList,
                       friendListContainer, scrollViewport, giftRect, hint, ovrinProductView, productDarken))

} // namespace Vorsk::Shared
