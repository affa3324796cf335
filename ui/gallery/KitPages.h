#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "ui/controls/SelectButton.h"
#include "ui/controls/SettingsContainerView.h"
#include "ui/controls/TabbedView.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/ArrowPointerSystem.h"
#include "ui/tutorial/GameHandTutorialAnimator.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "ui/views/CoinCounterView.h"
#include "ui/views/CountdownText.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <vector>

// What the kit's pages in the gallery do beyond their templates.
namespace Vorsk::Shared
{

void AddKitPages(Engine::ComponentRegistry& components);

// Lets tabs, switches and rows answer the finger.
class ControlsPage : public Engine::Component
{
public:
    Engine::Ref<TabbedView> Tabs;
    std::vector<Engine::Ref<SettingsContainerView>> Switches; // the first one is on
    SelectButtons Row;
    std::vector<Engine::Ref<CountdownText>> Countdowns; // each has more time than the one before

    void OnCreate() override;

private:
    std::vector<Engine::Connection> _touches;
};
BOOST_DESCRIBE_STRUCT(ControlsPage, (), (Tabs, Switches, Row, Countdowns))

// Shows rewards, and sends coins from a chest to their counter.
class RewardsPage : public Engine::Component
{
public:
    std::vector<Engine::Ref<RewardItemView>> Rewards;
    Engine::Ref<CoinCounterView> Counter;
    Engine::Ref<CanvasEffectPlayer> Effects;
    Engine::Ref<Engine::Object> Chest;
    Engine::Ref<ButtonView> Collect;

    void Construct(const UISpriteLookup& sprites) { _sprites = &sprites; }
    void OnCreate() override;

private:
    Engine::Task<> SendCoinsAsync();

    const UISpriteLookup* _sprites = nullptr;
    Engine::Connection _collected;
};
BOOST_DESCRIBE_STRUCT(RewardsPage, (), (Rewards, Counter, Effects, Chest, Collect))

// A button for each popup, and one for the dimmer, which lifts it.
class PopupsPage : public Engine::Component
{
public:
    Engine::Ref<ButtonView> Error;
    Engine::Ref<ButtonView> Status;
    Engine::Ref<ButtonView> Update;
    Engine::Ref<ButtonView> Offer;
    Engine::Ref<ButtonView> Dim;
    Engine::Asset<Engine::Template> ErrorPopup;
    Engine::Asset<Engine::Template> StatusPopup;
    Engine::Asset<Engine::Template> UpdatePopup;
    Engine::Asset<Engine::Template> OfferPopup;
    Engine::Ref<AboveDimmer> Dimmer;

    void OnCreate() override;

private:
    Engine::Task<> DimAsync();

    std::vector<Engine::Connection> _touches;
};
BOOST_DESCRIBE_STRUCT(PopupsPage, (),
                      (Error, Status, Update, Offer, Dim, ErrorPopup, StatusPopup, UpdatePopup, OfferPopup,
                       Dimmer))

class TutorialPage : public Engine::Component
{
public:
    std::vector<Engine::Ref<GameHandTutorialAnimator>> Hands; // one for each movement
    Engine::Ref<TutorialArrowView> Arrow;
    Engine::Ref<TutorialPanelView> Panel;

    void OnCreate() override;
};
BOOST_DESCRIBE_STRUCT(TutorialPage, (), (Hands, Arrow, Panel))

} // namespace Vorsk::Shared
