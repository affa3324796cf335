/*
 * Handles what power-ups have in common: their entrance, their highlight and their end. A new one
 * greets the player by growing on its cell, a booster drops or flies in, and one from the pet
 * board is thrown over. The entrances that travel lift the view above the board and put it back on
 * landing, and those that leave the cell also set DisableUpdate meanwhile. The creation and
 * highlight effects are held as members, so that StopEffects and Kill can return them.
 */
#include "game/views/PowerUpGridItemView.h"

#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/PetBoardFlight.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/PowerUpGridItem.h"

#include <chrono>
#include <iterator>
#include <utility>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

constexpr float entranceSeconds = 0.75f;
constexpr float growthSeconds = 0.35f;
constexpr float highlightLight = 1.35f;

Audio::AudioEvents GetPreGameBoosterAudioEvent(int index)
{
    constexpr Audio::AudioEvents events[] = {Audio::AudioEvents::BoosterPregameSpawn1,
                                             Audio::AudioEvents::BoosterPregameSpawn2,
                                             Audio::AudioEvents::BoosterPregameSpawn3};
    // Indexes 0 to 2 have sounds of their own; any other, such as 3 or -1, gets the common one.
    return index >= 0 && index < std::ssize(events) ? events[index] : Audio::AudioEvents::PreGameSpawn;
}

} // namespace

void PowerUpGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                     bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    // Remembered for OnSpawn, which does not greet what came from the simulation.
    _fromSim = fromSim;
    auto& powerUp = dynamic_cast<Switcher::PowerUpGridItem&>(item);
    Listen(powerUp.KillItem, [this] { Kill(); });
    Listen(powerUp.Highlight, [this] { Highlight(); });
    Listen(powerUp.PreGameBoosterSpawn, [this](int index) { DropIn(index); });
    Listen(powerUp.PreGameBoosterStreakSpawn,
           [this](int index, std::function<void()> done) { FlyIn(index, std::move(done)); });
}

void PowerUpGridItemView::OnSpawn(bool hasOverlay)
{
    if (_fromSim || Item().IsStateSet(Switcher::GridItemState::TargetedByColorBomb))
        return;
    // A power-up without a cell stays hidden until FlyFromPetBoard switches it on.
    if (!IsOnBoard())
        ViewTransform->SetActive(false);
    else if (!hasOverlay)
        Greet();
}

void PowerUpGridItemView::Greet()
{
    PlaySound(Audio::AudioEvents::PowerupCreated);
    _creation = Attach(OwnEffects().Create);
    Engine::Object& picture = Foreground->Owner();
    // The full size is read before the picture is made smaller, as the growth has to end there: a
    // size of 1 starts at 0.6.
    const Engine::Vec3f size = picture.LocalScale;
    picture.LocalScale = size * 0.6f; // as large as what it is made of
    Engine::ScaleTo(picture, size, growthSeconds).Ease(Engine::Ease::OutBack);
}

void PowerUpGridItemView::Kill()
{
    // Both effects go back before the view that holds them is removed.
    Return(_creation);
    Return(_highlight);
    GridView().Views.RemoveKeptAliveView(*this);
}

void PowerUpGridItemView::ShowPicture(bool isVisible) const
{
    Foreground->Owner().SetActive(isVisible);
    Shadow->Owner().SetActive(isVisible);
}

void PowerUpGridItemView::StopEffects()
{
    Return(_creation);
    // The growth is finished, not cut off, so the picture is left at full size and not somewhere
    // on the way.
    Engine::FinishTweens(Foreground->Owner());
    Foreground->Multiplier = 1;
    Return(_highlight);
}

Engine::Task<> PowerUpGridItemView::CallLaterAsync(int milliseconds, std::function<void()> call)
{
    co_await Clock().DelayAsync(std::chrono::milliseconds(milliseconds));
    call();
}

void PowerUpGridItemView::Highlight()
{
    Foreground->Multiplier = highlightLight;
    _highlight = Attach(OwnEffects().Highlight);
}

// --- Boosters that the player has brought

void PowerUpGridItemView::DropIn(int index)
{
    Lift();
    PlaySound(GetPreGameBoosterAudioEvent(index));
    // Read before the scale is overwritten. Only x is taken, so the scale must be the same along
    // each axis.
    const float size = Owner().LocalScale.x;
    Owner().LocalScale = {2, 2, 2};
    Engine::ScaleTo(Owner(), size, entranceSeconds)
        .Ease(Engine::Ease::InCubic)
        .OnComplete(
            [this]
            {
                ShowEffect(ParticleView::PreGameBoosterSpawnEffect, Owner().WorldPosition());
                Container().Haptics.LightHaptic();
                PutBack();
            });
}

void PowerUpGridItemView::FlyIn(int index, std::function<void()> done)
{
    Lift();
    // Keeps the host from placing the view on its cell while the tween moves it.
    DisableUpdate = true;
    PlaySound(GetPreGameBoosterAudioEvent(index));
    // Place and size are kept now, since the start of the flight overwrites both.
    const Engine::Vec3f place = Owner().LocalPosition;
    const float size = Owner().LocalScale.x;
    // The rotation to end with is taken here, before the one of the start replaces it.
    Engine::RotateTo(Owner(), Owner().LocalRotation, entranceSeconds);
    // Without a start the view stays on its cell, and the move below leads to where it already is.
    // It still takes its full time, so done is called either way.
    if (const Engine::Object* start = StreakStart())
    {
        Owner().SetWorldPosition(start->WorldPosition());
        Owner().SetWorldRotation(start->WorldRotation());
    }
    Owner().LocalScale = {1, 1, 1};
    Engine::ScaleTo(Owner(), size, entranceSeconds).Ease(Engine::Ease::InCubic);
    Engine::MoveTo(Owner(), place, entranceSeconds)
        .Ease(Engine::Ease::InCubic)
        .OnComplete(
            [this, done = std::move(done)]
            {
                ShowEffect(ParticleView::PreGameBoosterSpawnEffect, Owner().WorldPosition());
                // The level hears of the landing while the view is still lifted and its updates
                // are off.
                done();
                DisableUpdate = false;
                PutBack();
            });
}

void PowerUpGridItemView::FlyFromPetBoard(GridCoordinate from, GridCoordinate to)
{
    DisableUpdate = true;
    ViewTransform->SetActive(true);
    // This sets the whole position, so the small shift must come after it.
    PlaceOnPetBoard(*this, from);
    Owner().LocalPosition.y -= 0.25f;
    Greet();
    // Runs when the swing is over, so the view is lifted and heard only as it leaves the thrower.
    const auto leave = [this]
    {
        Lift();
        PlaySound(GetPreGameBoosterAudioEvent(0));
    };
    ThrowToCell(*this, to, leave)
        .OnComplete(
            [this]
            {
                // From here on the view follows its item again.
                DisableUpdate = false;
                Container().Audio.PlayEvent(Audio::AudioEvents::ObstacleStoneThrow);
                Container().Haptics.LightHaptic();
                Return(_creation); // to its pool, unchanged
                PutBack();
            });
}

} // namespace Vorsk::Game
