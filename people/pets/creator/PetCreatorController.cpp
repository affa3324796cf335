/*
 * Runs the pet editor in two ways, making a new pet or changing one. Both load the view, connect
 * handlers that edit _playerPet, show the view and wait for _finished, which a handler completes.
 * For a new pet there is also a selector with a dog and a cat, and OnPedestal keeps the coat of
 * each, so going from one to the other loses nothing. _handlers holds the connections of one run
 * at a time.
 */
#include "people/pets/creator/PetCreatorController.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Shared.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "levels/ILevelProgressionManager.h"
#include "people/TextInputValidator.h"
#include "people/pets/PetFactory.h"
#include "people/pets/creator/PetCreatorView.h"
#include "people/pets/creator/PetSelectorView.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"

#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

using namespace std::chrono_literals;
using Online::PetType;

constexpr int firstLevelWithPet = 3;
constexpr Engine::Vec3f selectorPosition{0, -5.5f, 0};

// Also when the editor is left in another way than by its buttons.
DeferredAction CloseInTheEnd(PetCreatorView& view)
{
    // The view can be gone by the time this runs, so it is held by a Ref and tested first.
    return DeferredAction(
        [view = Engine::Ref(view)]
        {
            if (view)
                view->Close();
        });
}

} // namespace

// The camera's place is read once, here. Going back and saving return to it, so the controller has
// to be made while the camera is in its resting place.
PetCreatorController::PetCreatorController(const Parties& parties)
    : _with(parties)
    , _cameraStartPosition(parties.MainCamera.Owner().WorldPosition())
{
}

// Early players get the selector ready ahead of time. CreateAsync prepares it again, which then
// finds the pets there and keeps them.
void PetCreatorController::Start()
{
    if (_with.ProgressionManager.CurrentLevel() < firstLevelWithPet)
        _tasks.Start(PrepareSelectorAsync());
}

Engine::Task<Engine::Ref<PetSelectorView>> PetCreatorController::PrepareSelectorAsync()
{
    const Engine::Ref<PetSelectorView> selector = co_await _with.Popups.LoadAsync<PetSelectorView>();
    // Pets are made only once for a selector. New ones on a second call would replace the coats
    // that the player has already seen or chosen.
    if (selector && !selector->HasPets()) // only a workshop has a place for them
    {
        _dog = _with.PetFactory.CreateRandomPet(PetType::Dog);
        _cat = _with.PetFactory.CreateRandomPet(PetType::Cat);
        selector->CreateView(_dog, _cat);
    }
    co_return selector;
}

Engine::Task<PetCreatorResult> PetCreatorController::CreateAsync()
{
    PetSelectorView& selector = *co_await PrepareSelectorAsync();
    PetCreatorView& view = *co_await _with.Popups.LoadAsync<PetCreatorView>();
    // Kept in the coroutine's frame, so the view is closed however the coroutine ends.
    const DeferredAction close = CloseInTheEnd(view);
    // A fresh one for this run, in place before the handlers that complete it are connected.
    _finished = {};
    ListenTo(view);
    ListenToCreation(view, selector);
    _with.FunnelTracking.CustomFunnel("PetEditor", 0, "Start", {}, 0);
    co_await _with.MainCamera.Clock().DelayAsync(400ms);
    _with.InputToggler.ToggleInput(StateLock::PetLock, true);
    _with.InputToggler.ToggleInput(StateLock::WorldEntry, true);
    view.ShowPage(0);
    view.Show();
    // Started and not awaited, so the selector comes up while this already waits for the player.
    _tasks.Start(selector.ShowAsync());
    co_return co_await _finished;
}

Engine::Task<PetCreatorResult> PetCreatorController::UpdateAsync(Online::PlayerPet pet)
{
    PetCreatorView& view = *co_await _with.Popups.LoadAsync<PetCreatorView>();
    const DeferredAction close = CloseInTheEnd(view);
    _finished = {};
    // The handlers edit this copy. The caller sees the changes only in the result of a save.
    _playerPet = std::move(pet);
    view.SetPetName(_playerPet.name.value_or(""));
    ListenTo(view);
    ListenToChanges(view);
    view.SetUIStateFromPet(_playerPet);
    view.Show(&_playerPet);
    co_return co_await _finished;
}

// Has to be called before ListenToCreation or ListenToChanges: clearing the list afterwards would
// drop their connections too.
void PetCreatorController::ListenTo(PetCreatorView& view)
{
    _handlers.clear();
    _handlers.push_back(view.NameChanged.Connect([this](const std::string& name)
                                                 { _playerPet.name = TextInputValidator::Trimmed(name); }));
}

// The handlers refer to the view and the selector themselves, so both must live as long as these
// connections. Closing has no handler here; a new pet is finished by saving.
void PetCreatorController::ListenToCreation(PetCreatorView& view, PetSelectorView& selector)
{
    _handlers.push_back(
        view.PetButtonClicked.Connect([&, this](PetType type) { ChoosePet(view, selector, type); }));
    _handlers.push_back(view.BackButtonClicked.Connect(
        [&, this]
        {
            Click();
            // Going back from page 1 gives up the chosen pet, so the camera and the selector
            // return as well. From page 2 only the page changes.
            if (view.PageIndex() == 1)
            {
                MoveCamera(_cameraStartPosition);
                selector.ResetView();
            }
            view.ShowPage(view.PageIndex() - 1);
        }));
    _handlers.push_back(view.NextButtonClicked.Connect(
        [&, this]
        {
            Click();
            _with.FunnelTracking.CustomFunnel("PetEditor", 2, "Step2", {}, 0);
            // A name is suggested only where there is none. Keeping it in _suggestedName lets
            // ChoosePet discard it and SaveNewPet tell whether the player changed it.
            if (_playerPet.name.value_or("").empty())
                _playerPet.name = _suggestedName = view.SetupRandomisedPetName(_playerPet.type);
            view.ShowPage(2);
            view.SelectNameInput();
        }));
    // The pointer to member lets one handler serve both the pattern and the colour.
    const auto choose = [&, this](std::int64_t Online::PlayerPet::*id)
    {
        return [&, this, id](int chosen)
        {
            Click();
            // Written to both records: the one on the pedestal brings the coat back when the
            // player looks at the other pet and returns.
            OnPedestal(_playerPet.type).*id = _playerPet.*id = chosen;
            selector.SetColorAndPatternToSelectedPet(_playerPet.colorId, _playerPet.patternId);
        };
    };
    _handlers.push_back(view.PatternButtonClicked.Connect(choose(&Online::PlayerPet::patternId)));
    _handlers.push_back(view.ColorButtonClicked.Connect(choose(&Online::PlayerPet::colorId)));
    _handlers.push_back(view.SaveButtonClicked.Connect([&, this] { SaveNewPet(selector); }));
}

void PetCreatorController::ListenToChanges(PetCreatorView& view)
{
    _handlers.push_back(view.BackButtonClicked.Connect(
        [&, this]
        {
            Click();
            view.ShowPage(view.PageIndex() - 1);
        }));
    // The type of an existing pet stays, so page 1 is the first one here and has no way back to
    // the choice on page 0. Page 2 can go back to page 1.
    _handlers.push_back(view.PageChanged.Connect(
        [&](int page)
        {
            if (page > 0)
                view.EnableBackButton(page == 2);
        }));
    _handlers.push_back(view.NextButtonClicked.Connect(
        [&, this]
        {
            Click();
            view.ShowPage(2);
            view.SelectNameInput();
        }));
    // There is no selector in this run, so the choice goes to _playerPet alone.
    const auto choose = [this](std::int64_t Online::PlayerPet::*id)
    {
        return [this, id](int chosen)
        {
            Click();
            _playerPet.*id = chosen;
        };
    };
    _handlers.push_back(view.PatternButtonClicked.Connect(choose(&Online::PlayerPet::patternId)));
    _handlers.push_back(view.ColorButtonClicked.Connect(choose(&Online::PlayerPet::colorId)));
    _handlers.push_back(view.SaveButtonClicked.Connect(
        [&, this]
        {
            Click();
            _finished.Complete(PetCreatorResult{true, _playerPet});
        }));
    // Leaving without saving completes with a default result, and the edits in _playerPet are not
    // passed on.
    _handlers.push_back(view.CloseButtonClicked.Connect(
        [this]
        {
            _with.AudioService.PlayEvent(Audio::AudioEvents::GenericClick);
            _finished.Complete(PetCreatorResult{});
        }));
}

void PetCreatorController::ChoosePet(PetCreatorView& view, PetSelectorView& selector, PetType type)
{
    _with.Haptics.LightHaptic();
    _with.AudioService.PlayEvent(Audio::AudioEvents::ChoosePet);
    MoveCamera(selectorPosition);
    // The selection comes before the coat, which the selector applies to the pet that is selected.
    selector.SelectPet(type);
    // Compared while _playerPet still has the old type. A name suggested for the cat is dropped
    // when the dog is chosen, and the next button then suggests another; a name the player typed
    // stays.
    if (type != _playerPet.type && _playerPet.name == _suggestedName)
        _playerPet.name.reset(); // it was meant for the other one
    const Online::PlayerPet& chosen = OnPedestal(type);
    _playerPet.type = type;
    _playerPet.patternId = chosen.patternId;
    _playerPet.colorId = chosen.colorId;
    selector.SetColorAndPatternToSelectedPet(_playerPet.colorId, _playerPet.patternId);
    view.SetUIStateFromPet(_playerPet);
    selector.HighlightSelectedPet();
    view.ShowPage(1);
    _with.TutorialFunnel.TutorialFunnel(TutorialFunnelSteps::PetCreatorSelectPet,
                                        type == PetType::Cat ? "Cat" : "Dog");
    _with.FunnelTracking.CustomFunnel("PetEditor", 1, "Step1", {}, 0);
}

void PetCreatorController::SaveNewPet(PetSelectorView& selector)
{
    Click();
    MoveCamera(_cameraStartPosition);
    selector.Hide();
    const Online::PlayerPet& pet = _playerPet;
    // The ids are joined without a separator: pattern 3, colour 7 and body 0 give "370".
    _with.TutorialFunnel.TutorialFunnel(TutorialFunnelSteps::PetCreatorSavePressed,
                                        std::to_string(pet.patternId) + std::to_string(pet.colorId) +
                                            std::to_string(pet.bodyId));
    _with.FunnelTracking.CustomFunnel("PetEditor", 3, "End", {}, 0);
    _with.MetaTracking.PlayerPet(pet.name.value_or(""), static_cast<std::int64_t>(pet.type), pet.bodyId,
                                 pet.patternId, pet.colorId);
    // A name typed before any suggestion was made counts as changed too.
    if (pet.name != _suggestedName)
        _with.MetaTracking.UiInteraction("PetNameChanged", "Accepted");
    // Comes last, as it lets CreateAsync go on and close the view; the camera and the selector
    // have been sent back by then.
    _finished.Complete(PetCreatorResult{true, _playerPet});
}

void PetCreatorController::Click()
{
    _with.Haptics.LightHaptic();
    _with.AudioService.PlayEvent(Audio::AudioEvents::GenericClick);
}

void PetCreatorController::MoveCamera(Engine::Vec3f position)
{
    Engine::MoveWorldTo(_with.MainCamera.Owner(), position, 0.5f);
}

} // namespace Vorsk::Shared
