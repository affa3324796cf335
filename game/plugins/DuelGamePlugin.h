#pragma once

#include "engine/base/Event.h"
#include "engine/base/FrameClock.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "events/DuelEventManager.h"
#include "game/plugins/DuelGameSwipeView.h"
#include "game/plugins/DuelViews.h"
#include "game/session/IGamePlugin.h"
#include "game/session/LevelTracking.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Dorvik::Events
{
class WorldEvent;
}

namespace Vorsk::Shared
{
class ILevelProgressionManager;
struct WorldToGameContext;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class GamePluginManager;
class GameScreenView;
class InGamePlayerAnimation;
class LevelResult;
class LoadedLevelContainer;
class SwitcherGameController;
struct SessionState;

// A level that is also a duel: who wins it with as many moves left as the opponent had wins that too. Who has
// won is booked with the level; this shows it. A lost duel ends in the middle of the level, which goes on.
class DuelGamePlugin : public Engine::Component, public IGamePlugin
{
public:
    struct Parties
    {
        GamePluginManager& Plugins;
        const SessionState& Session;
        const LevelResult& Result;
        SwitcherGameController& Board;
        GameScreenView& Hud;
        InGamePlayerAnimation& Avatar;
        const LoadedLevelContainer& LoadedLevel;
        const Shared::WorldToGameContext& Context;
        const Shared::ILevelProgressionManager& Progression;
        Shared::DuelEventManager& Duels;
        Dorvik::Events::WorldEvent& Tracking;
        Audio::IAudioService& Audio;
    };

    Engine::Ref<DuelMovesContainerView> duelMovesContainerView;
    Engine::Ref<DuelAvatarBgView> duelAvatarBgView;
    Engine::Ref<DuelGameSwipeView> duelGameSwipeView;

    Engine::Task<> Configure(Shared::Online::PluginConfig pluginConfig) override;
    Engine::Task<> OnGamePostStart() override;
    Engine::Task<> OnGamePreWon() override;
    Engine::Task<> OnGameQuitToWorld(bool fromButton) override;

    void Construct(const Parties& parties) { _with = &parties; }

private:
    enum class Outcome
    {
        Won = 0,
        Lost = 1
    };

    // Who has read the banner ends it with a touch.
    Engine::Task<> LingerAsync(Engine::FrameClock::Duration time);
    Engine::Task<> IntroduceAsync(Shared::DuelEventData duel);
    void HangUpCounter();
    void OnMoveCountChanged(int moves);
    void OnGridIdle();
    Engine::Task<> LoseAsync();
    Engine::Task<> ShowLossAsync(Shared::Online::UserProfile opponent);
    Engine::Task<> TakeDownCounterAsync();
    void TrackJoined() const;
    void Close(LevelEndReason reason, Outcome outcome);

    const Parties* _with = nullptr;
    std::optional<Shared::DuelEventData> _duel; // until it is decided
    std::int32_t _levelNumber = 0;
    Engine::Connection _moved;
    Engine::Connection _settled;
};
BOOST_DESCRIBE_STRUCT(DuelGamePlugin, (), (duelMovesContainerView, duelAvatarBgView, duelGameSwipeView))

} // namespace Vorsk::Game
