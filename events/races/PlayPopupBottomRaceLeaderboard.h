#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "events/races/LeaderboardItemView.h"
#include "levels/start/IPlayPopupBottomAttachment.h"
#include "online/EventId.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

class IOnlineEventManager;
class IUserProfileManager;

// The first four of the grand show, one of them the player, below the play popup: events/ShowStrip.
class PlayPopupBottomRaceLeaderboard : public Engine::Component, public IPlayPopupBottomAttachment
{
public:
    Online::EventId eventId = Online::EventId::None;
    std::vector<Engine::Ref<LeaderboardItemView>> items;

    void Show() override;
    void Hide() override { SetActiveGameObject(false); }
    void SetActiveGameObject(bool state) override
    {
        if (!state)
            _showing.End(); // or it would come back with its players, below another level's popup
        Owner().SetActive(state);
    }
    void SetupAsSad() override {}
    void SetAllAsHappy() override {}
    Engine::Object& GetTransform() override { return Owner(); }
    Engine::Rect* GetSelfTransform() override { return nullptr; }

    void Construct(IOnlineEventManager& events, IUserProfileManager& profiles)
    {
        _events = &events;
        _profiles = &profiles;
    }

private:
    Engine::Task<> ShowAsync();
    Engine::Task<> FillAsync();

    IOnlineEventManager* _events = nullptr;
    IUserProfileManager* _profiles = nullptr;
    Engine::TaskScope _showing;
};
BOOST_DESCRIBE_STRUCT(PlayPopupBottomRaceLeaderboard, (), (eventId, items))

} // namespace Vorsk::Shared
