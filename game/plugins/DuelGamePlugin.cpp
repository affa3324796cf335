/*
 * Runs a duel alongside a level. Configure takes the duel data, OnGamePostStart introduces the
 * opponent and hangs up a second counter, and from then on the board's move events drive it. When
 * the moves left fall to the opponent's number, input is locked and the grid's idle event decides
 * whether the duel is lost; a win is shown in OnGamePreWon. The hooks share _duel, which is set
 * while the duel is undecided. Close books the outcome, empties _duel and drops both connections,
 * so that later hooks do nothing. Construct has to come before Configure.
 */
#include "game/plugins/DuelGamePlugin.h"

#include "analytics/events/WorldEvent.h"
#include "core/audio/AudioService.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/InGamePlayerAnimation.h"
#include "game/session/GamePluginManager.h"
#include "game/session/LevelResult.h"
#include "game/session/SessionState.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/ILevelProgressionManager.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::Game
{

using namespace std::chrono_literals;
using Audio::AudioEvents;
using Shared::AvatarViewAnimation;
using Shared::Online::UserProfile;

namespace
{

constexpr int fewMoves = 3;
constexpr auto bannerComes = 1100ms; // until it can be read, touches may still be for the board

} // namespace

Engine::Task<> DuelGamePlugin::Configure(Shared::Online::PluginConfig)
{
    // Registered whether or not there is a duel, which is why the hooks test _duel first.
    _with->Plugins.RegisterPlugin(Shared::Online::EventId::Duel, *this);
    if (_with->Progression.CurrentLevelAttempt() > 0)
        _with->Duels.ResetDuelData(); // only the first one counts
    const auto duel = _with->Duels.GetDuelData();
    if (duel && duel->ContainsDuel)
    {
        _duel = duel;
        _levelNumber = _with->Progression.CalculateCurrentLevel();
        _with->Duels.ResetForceFirstDuel();
    }
    // Done with or without a duel, and after the data has been copied into _duel.
    _with->Duels.RemoveCurrentLevelFromDuelServerCache();
    co_return;
}

// Ends after the given time or at the first touch, whichever comes first.
Engine::Task<> DuelGamePlugin::LingerAsync(Engine::FrameClock::Duration time)
{
    co_await Engine::WaitAtMost(Clock(), time, [this] { return Stage().Input.WentDown(); });
}

// --- It begins

Engine::Task<> DuelGamePlugin::OnGamePostStart()
{
    if (!_duel)
        co_return;
    co_await IntroduceAsync(*_duel);
    if (!_duel)
        co_return; // the player has left meanwhile
    HangUpCounter();
    TrackJoined();
}

// Takes the data by value: if the player quits while this waits, Close empties _duel, but the copy
// stays valid to the end.
Engine::Task<> DuelGamePlugin::IntroduceAsync(Shared::DuelEventData duel)
{
    DuelGameSwipeView& banner = *duelGameSwipeView;
    DuelAvatarBgView& rival = *duelAvatarBgView;
    const UserProfile& opponent = *duel.Opponent;
    _with->Audio.PlayEvent(AudioEvents::DuelStart);
    banner.Owner().SetParent(*_with->Hud.swipeAttachmentPoint, Engine::Keep::Local);
    // With 25 moves in the level and an opponent who had 5 left, the banner asks for a win within
    // 20.
    banner.SetupSwipeData(opponent, _with->Board.Simulation().Moves().Amount() - duel.Moves);
    co_await Clock().DelayAsync(200ms);
    banner.Owner().SetActive(true);
    banner.PlayIntro();
    co_await Clock().DelayAsync(bannerComes);
    // The part that a touch can cut short: 3250 - 1100 = 2150 ms at most.
    co_await LingerAsync(3250ms - bannerComes);

    _with->Hud.JustAttachAvatarContainer(rival.Owner());
    rival.avatarContainerView->SetupAvatarContainer(&opponent, false, nullptr);
    Engine::Task<> flight = banner.PlayHeadIntroAnimation(*rival.self);
    banner.PlayOutro();
    co_await Clock().DelayAsync(350ms);
    banner.Owner().SetActive(false);
    co_await std::move(flight);
    // The rival is registered and shown after the flight has ended, when the flying head has been
    // switched off, so the two don't appear together.
    _with->Hud.RegisterAvatarContainer(rival.Owner(), *rival.avatarContainerView);
    rival.Owner().SetActive(true);
    rival.selfAnimation->Play("AvatarReplaceSeattled");
    rival.avatarContainerView->SetAvatarAnimation(AvatarViewAnimation::Smirk, true, false);
    rival.avatarContainerView->SetAvatarAnimation(AvatarViewAnimation::Nope, false, true);
    co_await Clock().DelayAsync(340ms);
}

// Needs _duel. The first numbers are set by hand, because the connection made at the end only
// reports later changes.
void DuelGamePlugin::HangUpCounter()
{
    DuelMovesContainerView& counter = *duelMovesContainerView;
    Switcher::SwitcherSimulation& simulation = _with->Board.Simulation();
    _with->Hud.RegisterMovesContainer(counter.Owner());
    counter.Owner().SetActive(true);
    counter.SetMovesNumber(simulation.Moves().Amount(), _duel->Moves);
    _with->Audio.PlayEvent(AudioEvents::BannerShow);
    counter.PlayBannerIn();
    _moved = simulation.MoveCountChanged.Connect([this](int moves, bool) { OnMoveCountChanged(moves); });
}

// --- It is played

void DuelGamePlugin::OnMoveCountChanged(int moves)
{
    duelMovesContainerView->SetMovesNumber(moves, _duel->Moves);
    // If the opponent had 5 moves left, 8 moves give 3 here and the player's avatar looks worried;
    // 5 moves give 0 and the duel is over.
    const int left = moves - _duel->Moves;
    if (left == fewMoves)
        _with->Avatar.SetAvatarAnimation(GameAnimation::LowMovesLeft);
    if (left > 0)
        return;
    Switcher::SwitcherSimulation& simulation = _with->Board.Simulation();
    // Stays locked until ShowLossAsync opens it again. Meanwhile the new handler passes the same
    // number twice, so the duel's counter shows 0 while the normal one still counts.
    simulation.Input().InputLocked = true;
    // A swipe that was under way still counts for the level.
    _moved = simulation.MoveCountChanged.Connect([this](int now, bool)
                                                 { duelMovesContainerView->SetMovesNumber(now, now); });
    // Matches that are still falling may complete a goal, so the verdict waits until the grid is
    // at rest.
    _settled = simulation.IdleState().GridIdle().Connect([this] { OnGridIdle(); });
}

// The last move may still win the level, and the duel with it.
void DuelGamePlugin::OnGridIdle()
{
    const Switcher::IGoalsHandler& goals = _with->Board.GoalsHandler();
    // No loss is declared when the level is over, its goals are met or collection goals are still
    // active. The connection stays, so the next idle event asks again.
    if (!_with->Session.IsPlayed() || goals.IsLevelCompleted() || goals.GetActiveCollectionGoals() > 0)
        return;
    Start(LoseAsync());
}

// Not a coroutine itself: closing and resetting the duel happen within the call, and just the show
// is left to wait for. A show that is cut short therefore can't leave the duel open.
Engine::Task<> DuelGamePlugin::LoseAsync()
{
    // Copied before Close, which empties _duel.
    UserProfile opponent = *_duel->Opponent;
    Close(LevelEndReason::Cleared, Outcome::Lost);
    _with->Duels.ResetDuelData();
    return ShowLossAsync(std::move(opponent));
}

// Owns its copy of the opponent, since _duel is already empty when the show runs.
Engine::Task<> DuelGamePlugin::ShowLossAsync(UserProfile opponent)
{
    DuelGameSwipeView& banner = *duelGameSwipeView;
    _with->Audio.PlayEvent(AudioEvents::DuelLost);
    // Takes back what IntroduceAsync registered, so the window has the player's avatar again.
    _with->Hud.PopAvatarContainer();
    banner.SetupLoseSwipeData(opponent);
    banner.Owner().SetActive(true);
    banner.PlayLost();
    co_await Clock().DelayAsync(650ms);
    Engine::MoveWorldTo(duelAvatarBgView->Owner(), _with->Hud.avatarSafePoint->Owner().WorldPosition(), 0.2f);
    co_await Clock().DelayAsync(900ms);
    banner.PlayDuelLostTaunt();
    co_await LingerAsync(1500ms);
    banner.PlayDuelLostOutro();
    co_await Clock().DelayAsync(760ms);
    banner.Owner().SetActive(false);
    duelAvatarBgView->Owner().SetActive(false);
    // Started, not awaited: the board opens again without waiting for the 510 ms that the counter
    // needs to leave.
    Start(TakeDownCounterAsync());
    // The level may have ended during the show, and then the input is left as it is.
    if (_with->Session.IsPlayed())
        _with->Board.Simulation().Input().InputLocked = false;
}

Engine::Task<> DuelGamePlugin::TakeDownCounterAsync()
{
    duelMovesContainerView->PlayBannerOut();
    co_await Clock().DelayAsync(510ms);
    duelMovesContainerView->Owner().SetActive(false);
}

// --- The level ends

Engine::Task<> DuelGamePlugin::OnGamePreWon()
{
    if (!_duel)
        co_return;
    // _duel is still set here, so no loss has been shown yet. The level's win waits until that
    // show is over.
    if (!_with->Result.Won().WonDuel) // with a swipe that was under way when the duel was to end
        co_return co_await LoseAsync();
    // Books the win before the first wait. The views below don't need _duel any more.
    Close(LevelEndReason::Cleared, Outcome::Won);
    DuelGameSwipeView& banner = *duelGameSwipeView;
    GameAvatarContainerView& rival = _with->Hud.PopAvatarContainer();
    AvatarReaction anger = ReactionTo(GameAnimation::WonGame, {.Duel = true});
    rival.SetAvatarAnimation(anger.Loop, true, false);
    rival.SetAvatarAnimationWithChance(std::move(anger.Once), false, true, std::move(anger.Chances));
    _with->Audio.PlayEvent(AudioEvents::DuelWon);
    co_await Clock().DelayAsync(500ms);
    duelAvatarBgView->selfAnimation->Play("AvatarKicked");
    banner.SetupWinSwipeData();
    co_await Clock().DelayAsync(900ms);
    _with->Hud.SetAvatarAnimation(AvatarViewAnimation::Happy3, false, true);
    banner.Owner().SetActive(true);
    banner.PlayWon();
    co_await Clock().DelayAsync(bannerComes);
    // As in the introduction, a touch counts once the banner can be read: 3000 - 1100 = 1900 ms at
    // most.
    co_await LingerAsync(3000ms - bannerComes);
    banner.PlayOutro();
    co_await Clock().DelayAsync(350ms);
    banner.Owner().SetActive(false);
    duelAvatarBgView->Owner().SetActive(false);
    Start(TakeDownCounterAsync());
}

Engine::Task<> DuelGamePlugin::OnGameQuitToWorld(bool fromButton)
{
    // Leaving by the button gives up an undecided duel. Once it is decided, _duel is empty and
    // nothing is booked twice.
    if (fromButton && _duel)
        Close(LevelEndReason::Quit, Outcome::Lost);
    co_return;
}

// Needs _duel, which is read for the tracking before it is emptied. Dropping the connections in
// the same step matters, because OnMoveCountChanged reads _duel without a test.
void DuelGamePlugin::Close(LevelEndReason reason, Outcome outcome)
{
    const Switcher::LevelData& level = _with->LoadedLevel.LevelData();
    _with->Tracking.DuelFinished(_with->Context.GameRoundId, level.LevelGuid.value_or(""), level.Version,
                                 _duel->IsInEndOfContent, _levelNumber, static_cast<std::int64_t>(reason),
                                 std::to_string(_with->Board.Simulation().Moves().Amount()),
                                 static_cast<std::int64_t>(outcome));
    _duel.reset();
    _moved = {};
    _settled = {};
}

// Called after the introduction, so a player who leaves during it is not tracked as having joined.
void DuelGamePlugin::TrackJoined() const
{
    const Switcher::LevelData& level = _with->LoadedLevel.LevelData();
    _with->Tracking.DuelJoined(_with->Context.GameRoundId, level.LevelGuid.value_or(""), level.Version,
                               _duel->IsInEndOfContent, _levelNumber, _duel->Moves);
}

} // namespace Vorsk::Game
