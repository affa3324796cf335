#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/interface/Localization.h"
#include "online/PlayerRecords.h"
#include "people/social/SocialContactGiftView.h"
#include "people/social/SocialLivesPanelView.h"
#include "people/social/SocialScreenSlotView.h"
#include "ui/controls/ButtonView.h"
#include "ui/controls/NotificationBubbleView.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

class CanvasEffectPlayer;

enum class SocialContactViewMode
{
    Normal = 0,
    SendGift = 1
};

// The players on the friends' page: friends and those who were asked, whom the player wants to prank, who has
// lured his pet and whose pets he has saved. It shows what it is told, and says whom the player touches.
class SocialContactView : public Engine::Component
{
public:
    std::vector<Engine::Ref<SocialScreenSlotView>> friendSlotByIndex;
    std::vector<Engine::Ref<SocialScreenSlotView>> burnContactByIndex;
    std::vector<Engine::Ref<SocialSlotWithButtonView>> revengeHistoryContactByIndex;
    std::vector<Engine::Ref<Engine::Rect>> revengeHistoryContactLayoutRects; // where those belong
    std::vector<Engine::Ref<SocialSlotWithButtonView>> saveHistoryContactByIndex;
    Engine::Asset<Engine::Template> friendSlot;
    Engine::Ref<Engine::Rect> friendList; // as high as its slots
    Engine::Ref<Engine::Object> friendListContainer;
    Engine::Ref<NotificationBubbleView> notificationBubbleView;
    Engine::Ref<ButtonView> giftButton;
    Engine::Ref<Engine::Object> giftButtonArrow;
    Engine::Ref<SocialContactGiftView> sendGiftOverlay;
    Engine::Ref<Engine::Object> darkMask; // behind it
    Engine::Ref<Engine::Object> lastCatchers;
    Engine::Ref<Engine::Object> noCatchers; // in their place
    Engine::Ref<Engine::LocalizedText> noCatchersText;
    Engine::Ref<SocialLivesPanelView> livesPanel;
    Engine::Ref<TutorialPanelView> tutorial1;
    Engine::Ref<TutorialPanelView> tutorial3;
    Engine::Ref<TutorialPanelView> tutorial4;
    Engine::Ref<TutorialPanelView> tutorialBooster1;

    using Player = const Online::UserProfile&;
    Engine::Event<Player> OnContactClicked;
    Engine::Event<Player> OnExtraLifeClicked;
    Engine::Event<Player> OnGiftClicked;
    Engine::Event<Player> OnRemovePendingClicked;
    Engine::Event<int, Player> OnRevengeHistoryClicked; // with the place in the list
    Engine::Event<Player> OnSaveHistoryClicked;
    Engine::Event<> OnAvailableSlotClicked;
    Engine::Event<> OnSendGiftClicked;

    // What a touch on a friend does.
    SocialContactViewMode Mode = SocialContactViewMode::Normal;
    // Touches on players count for nothing while a lesson explains them.
    bool IsExplaining = false;

    int FriendSlotCount() const { return static_cast<int>(friendSlotByIndex.size()); }
    SocialScreenSlotView& FriendSlot(int index) const { return *friendSlotByIndex.at(std::size_t(index)); }
    // Slots are never taken away.
    void EnsureCapacity(int wantedCapacity);

    void SetSlotData(int index, Online::PetType playerTeam, Player profile, std::int64_t lastSeenLevel);
    void SetPendingSlotData(int index, Player profile) { FriendSlot(index).TogglePending(profile); }
    // The first free one invites.
    void ToggleSlotAvailable(int index, bool invites);
    void SetSocialCoins(std::int32_t amount);
    void UpdateNotificationCount(int amount) { notificationBubbleView->SetAmount(amount); }

    // Moves in, and waves.
    Engine::Task<> ShowContactAnimate(int index) { return Run(MoveInAsync(FriendSlot(index))); }
    void TriggerSocialShowAnimation(int index);
    void TriggerNewLeaderAnimation() { FriendSlot(0).Express(AvatarViewAnimation::StarEyes, false); }
    Engine::Task<> AnimateBackToSocialProgress(int index, std::int64_t level);
    void TriggerLivesFullAnimation(int index);

    // Who is there already stays as he is.
    void SetRevengeTarget(int index, Online::PetType playerTeam, Player target, bool animate);
    void SetEmptyRevengeTarget(int index);
    void SetRevengeHistory(int index, Online::PetType playerTeam, Player target, bool animateMove);
    void SetEmptyRevengeHistory(int index);
    // Flies into a free place among the targets.
    Engine::Task<> AnimateToRevengeTarget(int index, int emptyIndex);

    void SetSaveHistory(int index, Online::PetType playerTeam, Player target);
    void SetEmptySaveHistory(int index);

    void Construct(CanvasEffectPlayer& effects, Core::RandomSource& random)
    {
        _effects = &effects;
        _random = &random;
    }
    void OnCreate() override;

private:
    void Listen(SocialScreenSlotView& slot);
    void ListenTo(ButtonView& button, SocialScreenSlotView& slot, Engine::Event<Player>& event);
    Engine::Task<> MoveInAsync(SocialScreenSlotView& slot);
    Engine::Task<> ShowFullLivesAsync(Engine::ClipPlayer& animation);
    void Burst(const Engine::Object& place);

    CanvasEffectPlayer* _effects = nullptr;
    Core::RandomSource* _random = nullptr;
    std::vector<Engine::Connection> _clicks;
};
BOOST_DESCRIBE_STRUCT(SocialContactView, (),
                      (friendSlotByIndex, burnContactByIndex, revengeHistoryContactByIndex,
                       revengeHistoryContactLayoutRects, saveHistoryContactByIndex, friendSlot, friendList,
                       friendListContainer, notificationBubbleView, giftButton, giftButtonArrow,
                       sendGiftOverlay, darkMask, lastCatchers, noCatchers, noCatchersText, livesPanel,
                       tutorial1, tutorial3, tutorial4, tutorialBooster1))

} // namespace Vorsk::Shared
