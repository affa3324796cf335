/*
 * Moves two pedestals between their own places, a spot in the middle and one far to the side, and
 * remembers which pet is picked. OnCreate reads the places from the stage, and CreateView must
 * have made the pets before SelectPet can take one of them. ShowAsync then brings both in,
 * SelectPet marks one, HighlightSelectedPet leaves it alone in the middle, and a new coat goes to
 * the picked one. ResetView leads back to the start.
 */
#include "people/pets/creator/PetSelectorView.h"

#include "engine/stage/Tween.h"

#include <chrono>

namespace Vorsk::Shared
{

namespace
{

using namespace std::chrono_literals;
using Online::PetType;

// The entrance moves for petSelectMoveDuration, but AppearAsync waits for this one, so the two
// must be kept in step.
constexpr float showDuration = 0.5f;
constexpr auto pauseDuration = 200ms;
constexpr float petSelectMoveDuration = 0.5f;
constexpr Engine::Vec3f highlightPosition{0, -3.2f, 0};
constexpr float highlightScale = 0.85f;

// In place of whatever it does now.
Engine::Tween Move(Engine::Object& pedestal, Engine::Vec3f position)
{
    // Two moves at once would pull the pedestal to two spots. Kill is given the whole pedestal, so
    // callers start ScaleTo after Move, or the scaling could be stopped too.
    Engine::Tweens::Of(pedestal).Kill(pedestal);
    return Engine::MoveTo(pedestal, position, petSelectMoveDuration);
}

} // namespace

// Only x is replaced: a pedestal at (1.5, -2, 0) with offscreenX 10 gets (10, -2, 0).
PetSelectorView::Place PetSelectorView::PlaceOf(const Engine::Object& pedestal, float offscreenX)
{
    const Engine::Vec3f position = pedestal.LocalPosition;
    return {position, pedestal.LocalScale, {offscreenX, position.y, position.z}};
}

void PetSelectorView::OnCreate()
{
    // Both places are read before the pedestals are moved away, or the spot outside would be taken
    // for the original one.
    _catPlace = PlaceOf(*_catPedestal, 10);
    _dogPlace = PlaceOf(*_dogPedestal, -10);
    _catPedestal->LocalPosition = _catPlace.OffscreenPosition;
    _dogPedestal->LocalPosition = _dogPlace.OffscreenPosition;
}

// Construct must have run, and both pets must come out of the factory, since they are used at
// once.
void PetSelectorView::CreateView(const Online::PlayerPet& dog, const Online::PlayerPet& cat)
{
    _dog = _petFactory->GetWorldPet(dog, *_dogTransform);
    _cat = _petFactory->GetWorldPet(cat, *_catTransform);
    for (const auto& pet : {_dog, _cat})
        pet->GetAnimator().TriggerRandomMetaIdle();
}

Engine::Task<> PetSelectorView::AppearAsync()
{
    _view->SetActive(true);
    ResetView();
    // Waits 0.5 s for the move and 0.2 s more, so ShowAsync ends when the pedestals have come to
    // rest.
    co_await Clock().DelayAsync(Engine::FrameClock::Seconds(showDuration) + pauseDuration);
}

void PetSelectorView::Hide()
{
    Move(*_catPedestal, _dogPlace.OffscreenPosition);
    Move(*_dogPedestal, _dogPlace.OffscreenPosition).OnComplete([this] { _view->SetActive(false); });
}

void PetSelectorView::SelectPet(PetType type)
{
    // The same type again changes nothing. NotChosen is only noted: the check boxes and the picked
    // view stay until ResetView clears them.
    if (type != _selectedPet && type != PetType::NotChosen)
    {
        const bool isDog = type == PetType::Dog;
        _checkBoxDog->SetActive(isDog);
        _checkBoxCat->SetActive(!isDog);
        _selectedPetView = isDog ? _dog : _cat;
    }
    _selectedPet = type;
}

void PetSelectorView::HighlightSelectedPet()
{
    if (_selectedPet == PetType::NotChosen)
        return;
    // For a dog, its pedestal goes to (0, -3.2, 0) and shrinks to 0.85, while the cat leaves
    // towards x = 10.
    const bool isDog = _selectedPet == PetType::Dog;
    Engine::Object& pedestal = isDog ? *_dogPedestal : *_catPedestal;
    Move(pedestal, highlightPosition);
    Engine::ScaleTo(pedestal, highlightScale, petSelectMoveDuration);
    (isDog ? _checkBoxDog : _checkBoxCat)->SetActive(false);
    isDog ? HideCat() : HideDog();
}

void PetSelectorView::Leave(Engine::Object& pedestal, const Place& place)
{
    // Switched off only after the move, so that the player sees it go. The pedestal is captured by
    // reference and must outlive the move.
    Move(pedestal, place.OffscreenPosition).OnComplete([&pedestal] { pedestal.SetActive(false); });
}

void PetSelectorView::Return(Engine::Object& pedestal, const Place& place)
{
    // Leave may have switched it off, so it is switched on before it moves. The scaling undoes
    // what the highlight has done.
    pedestal.SetActive(true);
    Move(pedestal, place.OriginalPosition);
    Engine::ScaleTo(pedestal, place.OriginalScale, petSelectMoveDuration);
}

void PetSelectorView::HideCat()
{
    Leave(*_catPedestal, _catPlace);
}

void PetSelectorView::HideDog()
{
    Leave(*_dogPedestal, _dogPlace);
}

void PetSelectorView::ShowCat()
{
    Return(*_catPedestal, _catPlace);
}

void PetSelectorView::ShowDog()
{
    Return(*_dogPedestal, _dogPlace);
}

void PetSelectorView::CenterCat()
{
    const Engine::Vec3f world = _catPedestal->WorldPosition();
    _catPedestal->LocalPosition = {0, world.y, world.z};
}

void PetSelectorView::ResetView()
{
    ShowCat();
    ShowDog();
    // Without this, SelectPet would take the same type as last time for no change and leave its
    // check box off.
    _selectedPet = PetType::NotChosen;
    _selectedPetView = nullptr;
    _checkBoxDog->SetActive(false);
    _checkBoxCat->SetActive(false);
}

void PetSelectorView::SetColorAndPatternToSelectedPet(std::int64_t colorId, std::int64_t patternId)
{
    if (!_selectedPetView)
        return;
    _selectedPetView->PetColorPattern().SetColorAndPattern(colorId, patternId);
    _selectedPetView->GetAnimator().BeGladOnce();
    _scraps->Play();
}

} // namespace Vorsk::Shared
