/*
 * Declares the pet editor's screen: controls set from the stage, events for the outside, and the
 * little state that lasts from one press to the next. The controls are public because
 * BOOST_DESCRIBE_STRUCT lists them by name, while the services come through Construct. A caller
 * connects to the events, calls Show, and ends with Close.
 */
#pragma once

#include "core/Random.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/InputField.h"
#include "engine/stage/motion/Particles.h"
#include "online/PlayerRecords.h"
#include "people/RandomProfileSettings.h"
#include "people/pets/PetFactory.h"
#include "ui/controls/SelectButton.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Three pages on which the player chooses cat or dog, its look and its name: people/pets/PetCreator.
class PetCreatorView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> _background;     // behind a pet that is changed
    Engine::Ref<Engine::Rect> _petHolder;        // shows it
    Engine::Ref<Engine::ParticleSystem> _scraps; // fly when it changes its coat
    Engine::Ref<Engine::Object> _errorContainer;
    Engine::Ref<Engine::Text> _errorText;
    // The position in this list is the page index, so the order matters: the back button is off on
    // the first page and on for the next two.
    std::vector<Engine::Ref<Engine::Object>> _pages;
    // Once a type is chosen, exactly one of these two groups is active.
    Engine::Ref<Engine::Object> _patternsCat;
    Engine::Ref<Engine::Object> _patternsDog;
    Engine::Ref<Engine::Button> _dogButton;
    Engine::Ref<Engine::Button> _catButton;
    Engine::Ref<Engine::Button> _backButton;
    Engine::Ref<Engine::Button> _closeButton;
    Engine::Ref<Engine::Button> _nextButton;
    Engine::Ref<Engine::Button> _saveButton;
    // Each knows its id, and may wear it.
    SelectButtons _patternButtonsCat;
    SelectButtons _patternButtonsDog;
    SelectButtons _colorButtons;
    Engine::Ref<Engine::InputField> _nameInputField;

    Engine::Event<Online::PetType> PetButtonClicked;
    Engine::Event<> NextButtonClicked;
    Engine::Event<> BackButtonClicked;
    Engine::Event<> CloseButtonClicked;
    Engine::Event<> SaveButtonClicked; // with a name that can be kept
    // Carries the Index of the button, not its place in the list.
    Engine::Event<int> PatternButtonClicked;
    // Raised by every ShowPage, even if the page stays the same.
    Engine::Event<int> PageChanged;
    Engine::Event<int> ColorButtonClicked;
    Engine::Event<const std::string&> NameChanged;

    // With a pet the player changes its look and name, else he starts where the view stands.
    void Show(const Online::PlayerPet* pet = nullptr);
    void ShowPage(int index);
    int PageIndex() const { return _pageIndex; }
    void SetUIStateFromPet(const Online::PlayerPet& pet);
    // Drops all who listen.
    void Close();

    // Puts the name into the field and also returns it, while GetRandomisedPetName leaves the
    // field alone.
    std::string SetupRandomisedPetName(Online::PetType type);
    std::string GetRandomisedPetName(Online::PetType type) const;
    void SetPetName(const std::string& name) { _nameInputField->SetContent(name); }
    void SelectNameInput();
    // An empty message hides it.
    void SetNameError(const std::string& message);

    void EnableBackButton(bool enabled);
    void EnableCloseButton(bool enabled);
    // The save button stays in sight when it is off, whereas the back and close buttons vanish
    // with their objects.
    void EnableSaveButton(bool enabled) { _saveButton->IsInteractable = enabled; }

    // Only the addresses are kept, so all three must live as long as the view uses them.
    void Construct(const PetFactory& petFactory, const RandomProfileSettings& names,
                   Core::RandomSource& random)
    {
        _petFactory = &petFactory;
        _names = &names;
        _random = &random;
    }

private:
    void AddListeners();
    void ShowPreview(const Online::PlayerPet& pet);
    void ShowPatterns(Online::PetType type);
    void Select(const SelectButtons& buttons, int place, int& id, Engine::Event<int>& clicked);
    void ShowCoat();
    void Save();

    const PetFactory* _petFactory = nullptr;
    const RandomProfileSettings* _names = nullptr;
    Core::RandomSource* _random = nullptr;
    // Filled by AddListeners and emptied by Close.
    std::vector<Engine::Connection> _listeners;
    // Empty until Show has been given a pet.
    Engine::Ref<Engine::Object> _petView;
    // A press changes one id but paints with both, so the other choice is kept: with colour 3 and
    // pattern 5, a press on pattern 2 paints 3 and 2.
    int _colorId = 0;
    int _patternId = 0;
    int _pageIndex = 0;
};
// A control that the stage should fill must be in this list as well; the private state stays out
// of it.
BOOST_DESCRIBE_STRUCT(PetCreatorView, (),
                      (_background, _petHolder, _scraps, _errorContainer, _errorText, _pages, _patternsCat,
                       _patternsDog, _dogButton, _catButton, _backButton, _closeButton, _nextButton,
                       _saveButton, _patternButtonsCat, _patternButtonsDog, _colorButtons, _nameInputField))

} // namespace Vorsk::Shared
