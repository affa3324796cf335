/*
 * Registers the kit's four pages and brings their templates to life. Each page does its setup in
 * OnCreate: it puts its controls into a first state and connects listeners that capture the page.
 * The connections are stored in the page itself. Work that takes time, such as flying coins or
 * dimming, is a coroutine that a listener hands to Start, so the listener returns without waiting
 * for it.
 */
#include "ui/gallery/KitPages.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/Stage.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/popups/UpdateGamePopupView.h"
#include "ui/screen/UIUtils.h"

#include <chrono>
#include <memory>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

void AddKitPages(Engine::ComponentRegistry& components)
{
    components.Add<ControlsPage>();
    components.Add<RewardsPage>();
    components.Add<PopupsPage>();
    components.Add<TutorialPage>();
}

void ControlsPage::OnCreate()
{
    // This assigns the whole vector, so it has to come before the push_back calls below, whose
    // connections it would otherwise throw away.
    _touches =
        SelectButton::AddEventListeners(Row, [this](int place) { SelectButton::ChoosePlace(Row, place); });
    // Listeners only answer touches, so the first place, like the first tab below, is chosen by
    // hand.
    SelectButton::ChoosePlace(Row, 0);
    _touches.push_back(Tabs->OnTabClicked().Connect([this](int tab) { Tabs->SetTab(tab); }));
    Tabs->SetTab(0);
    bool isOn = true;
    for (const auto& each : Switches)
    {
        each->SetState(isOn);
        // Each listener owns a copy of isOn and flips it before animating. The first switch starts
        // with true, so its first tap animates to false and its second to true.
        _touches.push_back(each->button->AddListener([view = each.Get(), isOn]() mutable
                                                     { view->AnimateState(isOn = !isOn); }));
        isOn = false;
    }
    // 12 min 30 s are 750 s. The second countdown gets 15 times that, 11250 s or 3 h 7 min 30 s,
    // and the third 168750 s, almost two days. Each is also given half a second more.
    std::chrono::seconds left = 12min + 30s;
    for (const auto& each : Countdowns)
    {
        each->SetExpireTimeSpan(left + 500ms);
        left *= 15;
    }
}

void RewardsPage::OnCreate()
{
    const ConsumableAmount won[] = {{Consumable::Coin, 250},
                                    {Consumable::PreGameBooster2, 3},
                                    {Consumable::InfiniteLife, 90min},
                                    {Consumable::InGameBooster1, 1}};
    const RewardIconFactory icons(*_sprites);
    // Stops at the shorter of the two lists: surplus views stay as the template made them, and
    // surplus rewards are left out.
    for (std::size_t index = 0; index < std::min(std::size(won), Rewards.size()); ++index)
        icons.CreateIcon(*Rewards[index], won[index]);
    // One run of SendCoinsAsync adds 10 times 25, which takes this from 2450 to 2700.
    Counter->UpdateCoinLabel(2450);
    _collected = Collect->AddListener([this] { Start(SendCoinsAsync()); });
}

// Sends ten coins one after the other. The page doesn't block further taps, so runs may overlap.
Engine::Task<> RewardsPage::SendCoinsAsync()
{
    const CanvasMovingParticleData& coin = *Effects->GetParticleData(CanvasParticleType::Coin);
    for (int count = 0; count < 10; ++count)
    {
        // Started rather than awaited, so that the next coin can set off while this one is still
        // moving. Only the delay below spaces them.
        Start(Effects->SpawnAndMoveParticle(coin, Chest->WorldPosition(), Counter->GetRectIcon(), "",
                                            [this]
                                            {
                                                // Reads the amount when the callback runs, not when
                                                // the coin is spawned, so coins that are under way
                                                // together add up instead of overwriting each other.
                                                Counter->UpdateCoinLabel(Counter->GetLastSetAmount() + 25);
                                                BounceRect(Counter->GetRectIcon().Owner(), 0.2f);
                                            }));
        co_await Clock().DelayAsync(Engine::FrameClock::Seconds(coin.timeBetweenSpawns));
    }
}

void PopupsPage::OnCreate()
{
    // Each is made below this page when it is first wanted.
    const auto make = [this](const Engine::Asset<Engine::Template>& source) -> Engine::Object&
    { return Stage().Instantiate(source, Owner()); };
    // The reference lives in the listener itself, which is why the lambda is mutable. It is empty
    // at the first tap, which makes the popup; later taps show the same one again.
    _touches.push_back(Error->AddListener(
        [this, make, popup = Engine::Ref<ErrorPopupView>()]() mutable
        {
            if (!popup)
                popup = make(ErrorPopup).Get<ErrorPopupView>();
            popup->Show(ErrorPopupTypes::MissingSocketConnection);
        }));
    _touches.push_back(Status->AddListener(
        [this, make, popup = Engine::Ref<StatusPopupView>()]() mutable
        {
            if (!popup)
                popup = make(StatusPopup).Get<StatusPopupView>();
            Start(popup->Show());
        }));
    // Unlike its neighbours this one keeps no reference: each tap makes a new popup.
    _touches.push_back(Update->AddListener(
        [this, make] { Start(make(UpdatePopup).Get<UpdateGamePopupView>().ShowAsync()); }));
    _touches.push_back(Offer->AddListener(
        [this, make, popup = Engine::Ref<SoftUpdateGamePopupView>()]() mutable
        {
            if (!popup)
                popup = make(OfferPopup).Get<SoftUpdateGamePopupView>();
            Start(popup->ShowAsync());
        }));
    _touches.push_back(Dim->AddListener([this] { Start(DimAsync()); }));
}

Engine::Task<> PopupsPage::DimAsync()
{
    // A tap while the dimmer is active does nothing, so a second run can't move it or cut the
    // first one short.
    if (Dimmer->Owner().IsActive())
        co_return;
    // Comes before the dimmer is enabled, so that it already sits below the button when it
    // appears. It is then held for 1.2 seconds before it goes.
    Dimmer->AttachAsChild(Dim->Owner());
    co_await Dimmer->EnableDimmer(false);
    co_await Clock().DelayAsync(1200ms);
    co_await Dimmer->DisableDimmer(true);
}

void TutorialPage::OnCreate()
{
    int movement = 0;
    // The position in the list picks the movement: the first hand plays value 0 of the
    // enumeration, the third value 2. Reordering either changes what is shown, and there must be
    // no more hands than movements.
    for (const auto& hand : Hands)
        hand->PlayHandAnimation(static_cast<TutorialHandAnimation>(movement++));
    Arrow->Owner().SetActive(true);
    Panel->Show();
}

} // namespace Vorsk::Shared
