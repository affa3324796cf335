#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Skeleton.h"
#include "events/races/AgilityLeaderboardItemView.h"
#include "levels/start/IPlayPopupBottomAttachment.h"
#include "online/EventId.h"
#include "online/EventRecords.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

class IOnlineEventManager;
class IUserProfileManager;
struct AgilityRaceManager;
struct EnduranceRaceManager;

// The first two of a race, one of them the player, below the play popup: events/HurdleStrip and
// events/RunStrip. In a level it tells that the player is back in the race.
class PlayPopupBottomRace : public Engine::Component, public IPlayPopupBottomAttachment
{
public:
    Online::EventId eventId = Online::EventId::None;
    std::vector<Engine::Ref<AgilityLeaderboardItemView>> items;
    std::string petIdle;
    std::string petSad;

    void Show() override;
    void Hide() override { SetActiveGameObject(false); }
    void SetActiveGameObject(bool state) override { Owner().SetActive(state); }
    // When it is shown the next time.
    void SetupAsSad() override { _setupAsSad = true; }
    void SetAllAsHappy() override;
    Engine::Object& GetTransform() override { return Owner(); }
    Engine::Rect* GetSelfTransform() override { return _self.Get(); }

    void Construct(IOnlineEventManager& events, IUserProfileManager& profiles,
                   const AgilityRaceManager& agilityRace, const EnduranceRaceManager& enduranceRace)
    {
        _events = &events;
        _profiles = &profiles;
        _agilityRace = &agilityRace;
        _enduranceRace = &enduranceRace;
    }

private:
    std::vector<Online::LeaderboardEntry> FindRacers() const;
    Engine::Task<> ShowAsync();
    Engine::Task<> FillAsync(std::vector<Online::LeaderboardEntry> entries);

    IOnlineEventManager* _events = nullptr;
    IUserProfileManager* _profiles = nullptr;
    const AgilityRaceManager* _agilityRace = nullptr;
    const EnduranceRaceManager* _enduranceRace = nullptr;
    std::vector<Engine::Ref<Engine::Skeleton>> _spawnedPets;
    std::string _petLook; // what they do, and those who are still to come
    bool _setupAsSad = false;
    Engine::Ref<Engine::Rect> _self;
    Engine::TaskScope _showing;
};
BOOST_DESCRIBE_STRUCT(PlayPopupBottomRace, (), (eventId, items, petIdle, petSad))

} // namespace Vorsk::Shared
