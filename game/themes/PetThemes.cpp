/*
 * Gives the pet scenes their own ways to let the trouble grow. UpdateThreat takes the moves that
 * are left, does nothing until StartDangerMove moves are made, and returns true when something new
 * has happened. The crypt and the burning house turn the moves into a step with StepOf, while the
 * ice world counts its objects itself. The yard only picks the bait before the shared set-up runs.
 */
#include "game/themes/PetThemes.h"

#include "core/audio/AudioService.h"
#include "engine/stage/Camera.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Particles.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/views/SwitcherGridView.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Game::Themes
{

namespace
{

constexpr float moveSeconds = 0.5f;

// The part of the moves after which trouble has begun that is left.
float PartLeft(int movesLeft, int maxMoves)
{
    const int span = maxMoves - PetGameTheme::StartDangerMove;
    return span > 0 ? static_cast<float>(movesLeft) / static_cast<float>(span) : 0;
}

// In which of so many steps the trouble is; the last one is the worst.
int StepOf(int steps, int movesLeft, int maxMoves)
{
    // With 5 steps and 23 moves the span is 20: 20 left gives 5 - int(0.99 / 0.2) = 1, 16 left
    // gives 2 and none left gives 5. The tolerance puts an exact boundary such as 16 reliably into
    // the next step.
    constexpr float tolerance = 0.01f;
    const float stepLength = 1 / static_cast<float>(steps);
    return steps - static_cast<int>((PartLeft(movesLeft, maxMoves) - tolerance) / stepLength);
}

} // namespace

// --- Crypt

void CryptTheme::Construct(PetBoardView& petBoard, Audio::IAudioService& audio, GameScreenView& screen)
{
    PetGameTheme::Construct(petBoard, audio);
    _screen = &screen;
}

// The ceiling hangs below the bar with the moves.
void CryptTheme::PostStartSetup()
{
    const Engine::Vec3f bottom = _screen->bottomOfTopBar->Owner().WorldPosition();
    // The bar is placed on the canvas and the ceiling in the world of the board's camera, so the
    // height goes by way of screen pixels.
    const Engine::Vec2f pixel = Engine::Canvas::ToScreen(Stage().Screen, {bottom.x, bottom.y});
    _rootYPos = Board().Camera->ToWorld(pixel).y;
    MoveThreatTo(_rootYPos);
}

void CryptTheme::MoveThreatTo(float y)
{
    const Engine::Vec3f place = _threatTransform->WorldPosition();
    Engine::MoveWorldTo(*_threatTransform, {place.x, y, place.z}, moveSeconds)
        .OnComplete([this] { spikeLandEffect->Play(); });
}

bool CryptTheme::UpdateThreat(int movesLeft)
{
    constexpr int movesToTremble = 5;
    constexpr float trembleSeconds = 60;
    const int made = MaxMoves() - movesLeft;
    if (made < StartDangerMove)
        return false;
    const int step = StepOf(ThreatSteps, movesLeft, MaxMoves());
    if (made != StartDangerMove && step <= _currentThreat)
        return false;
    const float part = static_cast<float>(movesLeft) / static_cast<float>(MaxMoves());
    // The curve is read from its end towards its start: with 20 moves and 5 left, at a quarter of
    // its time.
    MoveThreatTo(_rootYPos - _threatMoveCurve.At(_threatMoveCurve.LastTime() * part));
    // The first dangerous move counts as step 1 even on a level of 3 moves, where StepOf gives the
    // last step at once.
    _currentThreat = made == StartDangerMove ? 1 : step;
    if (movesLeft <= movesToTremble)
    {
        for (const Engine::Ref<Engine::Object>& spike : _spikeTransforms)
            Engine::ShakeRotation(*spike, {0, 0, 0.35f}, trembleSeconds, 2, 90, false);
        spikeLandEffect->Play();
    }
    return true;
}

void CryptTheme::SetupOutroTransforms()
{
    constexpr float upAndAway = 3;
    PetGameTheme::SetupOutroTransforms();
    MoveThreatTo(_rootYPos + upAndAway);
}

// --- Burning house

void BurningHouseTheme::Initialise(SwitcherGridView& board, const ThemedLevel& level)
{
    _lessThreat = level.LessThreat;
    if (_lessThreat)
        permanentLights->SetActive(false);
    PetGameTheme::Initialise(board, level);
}

bool BurningHouseTheme::UpdateThreat(int movesLeft)
{
    const int made = MaxMoves() - movesLeft;
    if (_lessThreat || made < StartDangerMove || _threatTransforms.empty())
        return false;
    const int fires = static_cast<int>(_threatTransforms.size());
    const int steps = made == StartDangerMove ? 1 : StepOf(fires, movesLeft, MaxMoves());
    if (steps <= 0)
        return false;
    // Has to be read before the loop lights the fires. The loop starts from the first, so a step
    // that was jumped over still gets its fire.
    const bool isNew = !_threatTransforms[static_cast<std::size_t>(steps - 1)]->IsActiveSelf();
    for (int fire = 0; fire < steps; ++fire)
        _threatTransforms[static_cast<std::size_t>(fire)]->SetActive(true);
    return isNew;
}

// --- Ice world

bool IceWoldTheme::UpdateThreat(int movesLeft)
{
    const int span = MaxMoves() - StartDangerMove;
    if (MaxMoves() - movesLeft < StartDangerMove || _currentThreat >= threatObjects.size())
        return false;
    // The size can't be 0 here, since the check above has returned then. With a span of 20 and 4
    // objects they appear at 20, 15, 10 and 5 moves left, at most one in each call.
    const int movesToNext = span / static_cast<int>(threatObjects.size());
    if (span - static_cast<int>(_currentThreat) * movesToNext < movesLeft)
        return false;
    threatObjects[_currentThreat++]->SetActive(true);
    return true;
}

// --- A yard

void NeighbourLureTheme::Construct(PetBoardView& petBoard, Audio::IAudioService& audio,
                                   const Shared::UISpriteLookup& spriteLookup)
{
    PetGameTheme::Construct(petBoard, audio);
    _spriteLookup = &spriteLookup;
}

void NeighbourLureTheme::Initialise(SwitcherGridView& board, const ThemedLevel& level)
{
    // Without a target the scene keeps the picture it came with.
    if (level.Target && level.Target->pet)
        baitIcon->Picture = _spriteLookup->RequestPetBaitIcon(level.Target->pet->type);
    PetGameTheme::Initialise(board, level);
}

} // namespace Vorsk::Game::Themes
