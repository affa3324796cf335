#include "economy/shop/EndlessOffersView.h"

#include "economy/shop/IRewardShow.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/store/EndlessOffersManager.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "ui/popups/Popup.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

namespace
{

constexpr float moveSeconds = 0.5f;

} // namespace

void EndlessOffersView::Construct(EndlessOffersManager& offers, const OvrinProductViewFactory& products,
                                  std::vector<IRewardShow*> rewards)
{
    _offers = &offers;
    _products = &products;
    _rewards = std::move(rewards);
}

void EndlessOffersView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _closed = closeButton->AddListener([this] { Start(Hide()); });
}

Engine::Task<> EndlessOffersView::Show()
{
    if (!std::exchange(_hasInit, true))
        chestContentTab->Initialise(_products->Icons());
    countdownText->SetExpireDateTime(_offers->GetEndTime());
    NextChain->SetExpireDateTime(_offers->NextChainTime());
    Engine::Task<> hidden = _popup->ShowUntilHiddenAsync();
    Refresh();
    return hidden;
}

bool EndlessOffersView::IsShown() const
{
    return _popup->IsShown();
}

Engine::Task<> EndlessOffersView::FillAsync()
{
    co_await Clock().NextFrame();
    if (!_popup->IsShown() || !_purchase.IsEmpty())
        co_return;
    for (const auto& panel : std::exchange(_offerPanels, {}))
        if (panel)
            panel->Owner().Destroy();
    for (std::size_t slot = 0; slot < offerPanelParents.size(); ++slot)
        AddPanel(slot);
    ShowWhetherAllIsTaken();
    if (_offerPanels.empty())
        co_return;
    _offerPanels.front()->SetBuy([this] { BuyPressed(); });
    _offerPanels.front()->DisableLock();
}

void EndlessOffersView::ShowWhetherAllIsTaken()
{
    const bool isTaken = _offerPanels.empty();
    AllTaken->SetActive(isTaken);
    spawnPanel->Owner().SetActive(!isTaken);
    countdownText->Owner().SetActive(!isTaken);
}

// The next one of the chain, if it goes on.
OfferPanelView* EndlessOffersView::AddPanel(std::size_t slot)
{
    const OvrinProduct* offer = _offers->FetchOffer(static_cast<int>(_offerPanels.size()));
    if (!offer)
        return nullptr;
    Engine::Object& object = Stage().Instantiate(offerPanelPrefab, spawnPanel->Owner());
    const Engine::Rect& place = *offerPanelParents[slot];
    object.LocalPosition = place.Owner().LocalPosition;
    auto& panel = object.Get<OfferPanelView>();
    panel.self->SetSize(place.Size());
    panel.SetupRewards(*offer, *_products, rewardItemViewPrefab,
                       [this, &panel, offer] { ShowChest(panel, *offer); });
    _offerPanels.emplace_back(panel);
    return &panel;
}

void EndlessOffersView::ShowChest(const OfferPanelView& panel, const OvrinProduct& offer)
{
    chestContentTab->OnHide();
    if (!IsChest(offer))
        return;
    const auto place = std::ranges::find(_offerPanels, &panel, &Engine::Ref<OfferPanelView>::Get);
    const auto index = place - _offerPanels.begin();
    chestContentTab->OnShow(ToChest(offer), panel.FirstReward().GetRect(), false,
                            index % 3 == 0 || index == 4);
}

void EndlessOffersView::BuyPressed()
{
    if (_purchase.IsEmpty())
        _purchase.Start(BuyAsync());
}

Engine::Task<> EndlessOffersView::BuyAsync()
{
    auto purchase = OnBuyPressed.Ask();
    if (!purchase || !co_await std::move(*purchase))
        co_return;
    co_await ClaimAsync();
    co_await MoveUpAsync();
}

Engine::Task<> EndlessOffersView::ClaimAsync()
{
    chestContentTab->OnHide();
    const Engine::Ref<OfferPanelView> bought = _offerPanels.front();
    bought->DetachAllSpawnedItems(Owner());
    bought->PlayPanelClaimAnimation();
    co_await Clock().DelayAsync(450ms);
    co_await bought->PlayClaimAnimation();
    _offerPanels.erase(_offerPanels.begin());
    const OvrinProduct* product = _offers->FetchOffer(-1);
    if (product && IsChest(*product) && !_rewards.empty())
        co_await _rewards.back()->StartGenericHandoutPanel({ToChest(*product)});
}

Engine::Task<> EndlessOffersView::MoveUpAsync()
{
    for (std::size_t slot = 0; slot < _offerPanels.size(); ++slot)
    {
        Engine::MoveTo(_offerPanels[slot]->Owner(), offerPanelParents[slot]->Owner().LocalPosition,
                       moveSeconds);
        co_await Clock().DelayAsync(150ms);
    }
    Start(DelayEnableButton());
    if (!_offerPanels.empty())
        _offerPanels.front()->PlayPanelUnlockAnimation();
    // From below.
    const std::size_t last = offerPanelParents.size() - 1;
    if (OfferPanelView* next = AddPanel(last))
    {
        const Engine::Vec3f place = next->Owner().LocalPosition;
        next->Owner().LocalPosition.y -= next->self->Height() + 100;
        Engine::MoveTo(next->Owner(), place, moveSeconds);
    }
    ShowWhetherAllIsTaken();
}

Engine::Task<> EndlessOffersView::DelayEnableButton()
{
    co_await Clock().DelayAsync(900ms);
    if (!_offerPanels.empty())
        _offerPanels.front()->SetBuy([this] { BuyPressed(); });
}

Engine::Task<> EndlessOffersView::CloseAsync()
{
    co_await Clock().WaitUntilAsync([this] { return _purchase.IsEmpty(); });
    if (_popup->IsShown())
        co_await Hide();
}

Engine::Task<> EndlessOffersView::Hide()
{
    chestContentTab->OnHide();
    _popup->Hide();
    if (auto closed = OnClosePressed.Ask())
        co_await std::move(*closed);
}

} // namespace Vorsk::Shared
