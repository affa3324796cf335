/*
 * Turns presses in the pet editor into events for whoever listens, and keeps the chosen colour and
 * pattern ids, with which it paints its pattern buttons and the preview. Construct comes first,
 * because the preview and the random names go through the pointers that it stores. Show connects
 * the controls and Close drops them together with the outside listeners, so the two come in pairs
 * and listeners must connect anew after each Close. Saving and the step from page to page are left
 * to the listeners.
 */
#include "people/pets/creator/PetCreatorView.h"

#include "core/WeightedRandom.h"
#include "people/TextInputValidator.h"
#include "ui/controls/FadingView.h"

#include <utility>

namespace Vorsk::Shared
{

using Online::PetType;

// With a pet, ShowPage raises PageChanged from in here, so who wants to hear of page 1 must
// connect before calling Show. Without one, no page is set and both the back and the close button
// stay hidden.
void PetCreatorView::Show(const Online::PlayerPet* pet)
{
    AddListeners();
    SetNameError({});
    EnableCloseButton(false);
    EnableBackButton(false);
    if (pet)
    {
        ShowPatterns(pet->type);
        ShowPreview(*pet);
        _background->SetActive(true);
        ShowPage(1);
        // ShowPage(1) has just turned the back button on, so this must come after it: a pet that
        // is changed has no page of choice to go back to.
        EnableBackButton(false);
        EnableCloseButton(true);
    }
    Owner().Get<FadingView>().Show();
}

void PetCreatorView::AddListeners()
{
    const auto listen = [this](std::vector<Engine::Connection> connections)
    {
        for (Engine::Connection& connection : connections)
            _listeners.push_back(std::move(connection));
    };
    // The patterns are switched before the event is raised, so a listener already finds those of
    // the new type on the screen.
    const auto choose = [this](PetType type)
    {
        ShowPatterns(type);
        PetButtonClicked.Raise(type);
    };
    // The pointer is captured by value. It points to a member and stays good as long as the view,
    // while the loop variable itself is gone when a button is pressed.
    for (const SelectButtons* buttons : {&_patternButtonsCat, &_patternButtonsDog})
        listen(
            SelectButton::AddEventListeners(*buttons, [this, buttons](int place)
                                            { Select(*buttons, place, _patternId, PatternButtonClicked); }));
    listen(SelectButton::AddEventListeners(_colorButtons, [this](int place)
                                           { Select(_colorButtons, place, _colorId, ColorButtonClicked); }));
    _listeners.push_back(_nameInputField->Changed.Connect(
        [this](const std::string& name)
        {
            // Typing can only take an error away; a new one appears when the player saves. The
            // event goes out for names that do not pass, too.
            if (TextInputValidator::Validate(name).IsValid)
                SetNameError({});
            NameChanged.Raise(name);
        }));
    _listeners.push_back(_dogButton->Clicked.Connect([choose] { choose(PetType::Dog); }));
    _listeners.push_back(_catButton->Clicked.Connect([choose] { choose(PetType::Cat); }));
    _listeners.push_back(_nextButton->Clicked.Connect([this] { NextButtonClicked.Raise(); }));
    _listeners.push_back(_backButton->Clicked.Connect([this] { BackButtonClicked.Raise(); }));
    _listeners.push_back(_closeButton->Clicked.Connect([this] { CloseButtonClicked.Raise(); }));
    _listeners.push_back(_saveButton->Clicked.Connect([this] { Save(); }));
}

void PetCreatorView::ShowPatterns(PetType type)
{
    // Without a type, both groups stay as they are.
    if (type == PetType::NotChosen)
        return;
    _patternsCat->SetActive(type == PetType::Cat);
    _patternsDog->SetActive(type == PetType::Dog);
}

// GetUIPet may give nothing. Then _petView is empty, and Select stores and reports the choice
// without painting a preview.
void PetCreatorView::ShowPreview(const Online::PlayerPet& pet)
{
    if (_petView)
        _petView->Destroy();
    _petView = _petFactory->GetUIPet(pet, _petHolder->Owner());
    if (_petView)
        _petView->Get<Engine::Rect>().Stretch();
}

void PetCreatorView::ShowPage(int index)
{
    // Pages count from 0: index 1 switches on the second and switches off the others. An index
    // outside the list hides them all.
    for (int page = 0; page < static_cast<int>(_pages.size()); ++page)
        _pages[static_cast<std::size_t>(page)]->SetActive(page == index);
    EnableBackButton(index == 1 || index == 2);
    // Stored before the event, so that a listener who asks PageIndex gets the new page.
    _pageIndex = index;
    PageChanged.Raise(index);
}

// Show with a pet does not take over its ids, this does. Otherwise the first press on a colour
// would paint the preview with the pattern id left from before.
void PetCreatorView::SetUIStateFromPet(const Online::PlayerPet& pet)
{
    SelectButton::ChooseIndex(_colorButtons, pet.colorId);
    if (pet.type == PetType::Dog)
        SelectButton::ChooseIndex(_patternButtonsDog, pet.patternId);
    else if (pet.type == PetType::Cat)
        SelectButton::ChooseIndex(_patternButtonsCat, pet.patternId);
    // Both ids are taken over even if the type is NotChosen and no pattern button gets marked.
    _colorId = static_cast<int>(pet.colorId);
    _patternId = static_cast<int>(pet.patternId);
    ShowCoat();
}

// Serves colours and patterns alike: id is _colorId or _patternId, and clicked is the event that
// belongs to it. The place is the position in the list, the id is what the button there carries:
// if the button at place 2 has Index 7, 7 is stored and raised. The place must come from the same
// list, as it is not checked.
void PetCreatorView::Select(const SelectButtons& buttons, int place, int& id, Engine::Event<int>& clicked)
{
    SelectButton::ChoosePlace(buttons, place);
    id = buttons[static_cast<std::size_t>(place)]->Index();
    clicked.Raise(id);
    ShowCoat();
    if (_petView)
    {
        _petView->Get<PetColorPattern>().SetColorAndPattern(_colorId, _patternId);
        _petView->Get<PetAnimator>().BeGladOnce();
        _scraps->Play();
    }
}

// The patterns come in the colour that is chosen.
void PetCreatorView::ShowCoat()
{
    // Both lists are painted, also the hidden one, so a change between cat and dog needs no new
    // painting. Each button keeps its own pattern and takes only the colour; buttons without a
    // PetColorPattern are passed over.
    for (const SelectButtons* buttons : {&_patternButtonsCat, &_patternButtonsDog})
        for (const auto& button : *buttons)
            if (auto* pet = button->Owner().FindInTree<PetColorPattern>())
                pet->SetColorAndPattern(_colorId, button->Index());
}

std::string PetCreatorView::SetupRandomisedPetName(PetType type)
{
    std::string name = GetRandomisedPetName(type);
    SetPetName(name);
    return name;
}

// Whatever is not a dog gets a cat's name, NotChosen included.
std::string PetCreatorView::GetRandomisedPetName(PetType type) const
{
    return Core::WeightedRandom::GetRandom(type == PetType::Dog ? _names->DogNames : _names->CatNames,
                                           *_random);
}

void PetCreatorView::SelectNameInput()
{
    _nameInputField->Focus();
    _nameInputField->Select(0, _nameInputField->MaximalLength); // another name takes its place
}

void PetCreatorView::SetNameError(const std::string& message)
{
    _errorContainer->SetActive(!message.empty());
    if (!message.empty())
        _errorText->Content = message;
}

// The event carries no name; listeners learn it from NameChanged. It is raised only after the
// check has passed.
void PetCreatorView::Save()
{
    const ValidationResult result = TextInputValidator::Validate(_nameInputField->Content());
    SetNameError(result.ErrorMessage);
    if (result.IsValid)
        SaveButtonClicked.Raise();
}

void PetCreatorView::EnableBackButton(bool enabled)
{
    _backButton->Owner().SetActive(enabled);
}

void PetCreatorView::EnableCloseButton(bool enabled)
{
    _closeButton->Owner().SetActive(enabled);
}

// Each event of the view is cleared here, and a new one must be added, or its old listeners would
// hear the next showing as well. Hiding comes last, so no press during the fade reaches the
// outside.
void PetCreatorView::Close()
{
    _listeners.clear();
    PetButtonClicked.Clear();
    NextButtonClicked.Clear();
    BackButtonClicked.Clear();
    CloseButtonClicked.Clear();
    SaveButtonClicked.Clear();
    PatternButtonClicked.Clear();
    PageChanged.Clear();
    ColorButtonClicked.Clear();
    NameChanged.Clear();
    Owner().Get<FadingView>().Hide();
}

} // namespace Vorsk::Shared
