/*
 * Shows the avatar editor and turns taps into events, without changing the avatar's record itself.
 * Inject and OnCreate prepare it; ShowAsync connects the controls and opens the first page. A tap
 * on a choice goes through Select, which tints pictures where the row asks for it and raises the
 * event with the button's index. Pages, tabs and the back button all go through ShowPage, which
 * remembers where the player came from. Close disconnects everything, so that the same view can be
 * shown again.
 */
#include "people/avatars/editor/AvatarEditorView.h"

#include "engine/stage/Coloring.h"
#include "people/TextInputValidator.h"
#include "ui/controls/FadingView.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

namespace Vorsk::Shared
{

using Online::PlayerAvatar;

// A list of buttons, whom it tells, and the number in the record that it shows. Some colour pictures of these
// names below an object.
struct AvatarEditorView::Choice
{
    // The group is also the row of the gradient texture from which the pictures take their colour.
    struct Coloured
    {
        GradientGroup Group;
        Engine::Ref<Engine::Object> AvatarEditorView::*Root;
        std::array<std::string_view, 2> Names;
    };

    SelectButtons AvatarEditorView::*Buttons;
    Engine::Event<int> AvatarEditorView::*Selected;
    // Read in SetUIStateFromAvatar to mark the button of the present choice; this view never
    // writes it.
    std::int64_t PlayerAvatar::*Field;
    std::optional<Coloured> Pictures = {};
};

// Listen and SetUIStateFromAvatar both walk this table, so a new kind of choice needs just a row
// here. Lashes are left out because the record has no field for them.
const AvatarEditorView::Choice AvatarEditorView::Choices[] = {
    {&AvatarEditorView::_faceShapeButtons, &AvatarEditorView::HeadShapeSelected, &PlayerAvatar::headId},
    {&AvatarEditorView::_skintoneButtons, &AvatarEditorView::SkinToneSelected, &PlayerAvatar::skinToneId,
     Choice::Coloured{GradientGroup::Skin, &AvatarEditorView::_faceImagesRoot, {"Icon"}}},
    {&AvatarEditorView::_hairStyleButtons, &AvatarEditorView::HairStyleSelected, &PlayerAvatar::hairId},
    {&AvatarEditorView::_hairColorButtons, &AvatarEditorView::HairColorSelected, &PlayerAvatar::hairColorId,
     Choice::Coloured{GradientGroup::Hair, &AvatarEditorView::_hairImagesRoot, {"HairFront", "HairBack"}}},
    {&AvatarEditorView::_eyeColorButtons, &AvatarEditorView::EyeColorSelected, &PlayerAvatar::eyeColorId},
    {&AvatarEditorView::_eyeBrowButtons, &AvatarEditorView::EyeBrowSelected, &PlayerAvatar::eyeBrowId},
    {&AvatarEditorView::_accessoryButtons, &AvatarEditorView::AccessorySelected, &PlayerAvatar::accessoryId},
    {&AvatarEditorView::_facialHairButtons, &AvatarEditorView::FacialHairSelected,
     &PlayerAvatar::facialHairId},
    {&AvatarEditorView::_facialHairColorButtons, &AvatarEditorView::FacialHairColorSelected,
     &PlayerAvatar::facialHairColorId,
     Choice::Coloured{GradientGroup::Facial, &AvatarEditorView::_facialHairImagesRoot, {"HairFront"}}},
};

namespace
{

// Counts the index down and shows the page at which it is 0: with 2, the first two pages see 2 and
// 1 and hide, the third sees 0. An index outside the list hides them all.
void ShowAt(const std::vector<Engine::Ref<Engine::Object>>& pages, int index)
{
    for (const auto& page : pages)
        page->SetActive(index-- == 0);
}

} // namespace

// Must run before OnCreate, which reads the texts. The audio service and texts are kept as
// pointers and have to outlive the view.
void AvatarEditorView::Inject(Audio::IAudioService& audioService, const LocalizationUtil& texts,
                              const GradientLibrary& gradients)
{
    _textureGenerator.emplace(gradients, 1);
    _audioService = &audioService;
    _texts = &texts;
}

void AvatarEditorView::OnCreate()
{
    _tutorialText->Content = _texts->GetMetaString("AvatarEditor_Text");
    _nextText->Content = _tutorialNextText->Content = _texts->GetMetaString("AvatarEditor_Next");
    _saveText->Content = _texts->GetMetaString("AvatarEditor_Save");
}

Engine::Task<> AvatarEditorView::ShowAsync(bool isEditing)
{
    Listen();
    _errorContainer->SetActive(false);
    _backButton->Owner().SetActive(false);
    // Only an existing avatar can be left unsaved.
    if (isEditing)
        _closeButton->Owner().SetActive(true);
    Owner().Get<FadingView>().Show();
    // _pageIndex survives a closing. If the last run ended on the name's page, this also plays the
    // movement back to the choices.
    ShowPage(0);
    co_return;
}

void AvatarEditorView::Listen()
{
    // Without this, showing the view twice would answer each tap twice.
    _listeners.clear();
    const auto onClick = [this](const Engine::Ref<Engine::Button>& button, std::function<void()> callback)
    { _listeners.push_back(button->Clicked.Connect(std::move(callback))); };
    const auto goToName = [this]
    {
        ShowPage(NamePage);
        _nameInputField->Focus();
    };
    onClick(_nextButton, goToName);
    onClick(_tutorialNextButton, goToName);
    const auto endLesson = [this] { _tutorialOverlay->SetActive(false); };
    onClick(_tutorialVeil, endLesson); // who taps the pictures under it has understood
    onClick(_topBarButtons.front()->_activeButton, endLesson);
    // Going from page 2 to the name stores 2, and tapping the name's tab again doesn't change
    // that, so back leads to 2.
    onClick(_backButton, [this] { ShowPage(_previousIndex); });
    onClick(_randomizeButton, [this] { RandomButtonClicked.Raise(); });
    onClick(_closeButton, [this] { CloseButtonClicked.Raise(); });
    onClick(_saveButton, [this] { Save(); });
    _listeners.push_back(_nameInputField->Changed.Connect(
        [this](const std::string& name)
        {
            // Typing only takes an error away; Save is what shows one.
            if (TextInputValidator::Validate(name).IsValid)
                _errorContainer->SetActive(false);
            NameChanged.Raise(name);
        }));

    const auto onSelect = [this](const SelectButtons& buttons, const std::function<void(int)>& callback) {
        std::ranges::move(SelectButton::AddEventListeners(buttons, callback), std::back_inserter(_listeners));
    };
    onSelect(_topBarButtons, [this](int page) { ShowPage(page); });
    onSelect(_eyeSubButtons, [this](int page) { ShowEyePage(page); });
    for (const Choice& choice : Choices)
        onSelect(this->*choice.Buttons, [this, &choice](int position) { Select(choice, position); });
}

// Position is the button's place, from 0, which is also the entry of its colour in the gradients.
void AvatarEditorView::Select(const Choice& choice, int position)
{
    if (choice.Pictures)
        Tint(choice, position);
    Choose(this->*choice.Buttons, this->*choice.Selected, position);
}

// The event carries the button's own index, not its place. The position isn't checked, so it must
// lie within the list.
void AvatarEditorView::Choose(const SelectButtons& buttons, Engine::Event<int>& selected, int position)
{
    SelectButton::ChoosePlace(buttons, position);
    selected.Raise(buttons[static_cast<std::size_t>(position)]->Index());
}

// One generator and texture serve all groups, each in its own row, so tinting the hair leaves the
// skin's entry as it was. The matching pictures share one Coloring.
void AvatarEditorView::Tint(const Choice& choice, int entry)
{
    const int row = static_cast<int>(choice.Pictures->Group);
    _textureGenerator->SetEntryIndex(row, entry);
    _gradientTexture = _textureGenerator->GenerateOrUpdateTexture(_gradientTexture);
    const auto coloring = std::make_shared<Engine::Coloring>(Engine::Coloring{_gradientTexture, row});
    for (Engine::Image* image : (this->*choice.Pictures->Root)->AllInTree<Engine::Image>())
        if (std::ranges::find(choice.Pictures->Names, image->Owner().Name) != choice.Pictures->Names.end())
            image->Coloring = coloring;
}

void AvatarEditorView::SetUIStateFromAvatar(const PlayerAvatar& avatar)
{
    for (const Choice& choice : Choices)
    {
        const std::int64_t id = avatar.*choice.Field;
        SelectButton::ChooseIndex(this->*choice.Buttons, id);
        // Records count colours from 1 and entries from 0: colour 3 is entry 2.
        if (choice.Pictures)
            Tint(choice, static_cast<int>(id) - 1);
    }
    // The chosen hair may stand below what its page has room for.
    for (const auto& hair : _hairStyleButtons)
        if (hair->Index() == avatar.hairId)
            _hairStyles->ScrollTo(hair->Owner());
}

// The former figure is destroyed first, so the new one must be a different figure.
void AvatarEditorView::SetAvatarView(AvatarView& avatarView)
{
    if (_currentAvatarView)
        _currentAvatarView->Owner().Destroy();
    _currentAvatarView = avatarView;
    avatarView.Owner().SetParent(AvatarHolder(), Engine::Keep::Local);
    avatarView.Owner().Get<Engine::Rect>().Stretch();
}

void AvatarEditorView::SetNameError(const std::string& message)
{
    _errorText->Content = message;
    _errorContainer->SetActive(true);
}

void AvatarEditorView::ShowPage(int index)
{
    // Read before _pageIndex changes, so that the movement plays only on entering or leaving the
    // name's page and not between two pages of choices.
    const bool wasAtName = _pageIndex == NamePage;
    if (index != _pageIndex)
        _previousIndex = std::exchange(_pageIndex, index);
    SelectButton::ChoosePlace(_topBarButtons, index);
    ShowAt(_pages, index);
    _backButton->Owner().SetActive(index == NamePage);
    _tutorialOverlay->SetActive(false);
    if ((index == NamePage) != wasAtName)
        _movement->Play(index == NamePage ? _toName : _toChoices);
    // Raised even when the page stays the same.
    PageChanged.Raise(index);
}

void AvatarEditorView::ShowEyePage(int index)
{
    SelectButton::ChoosePlace(_eyeSubButtons, index);
    ShowAt(_eyePages, index);
}

void AvatarEditorView::Save()
{
    _audioService->PlayEvent(Audio::AudioEvents::GenericClick);
    const ValidationResult checked = TextInputValidator::Validate(_nameInputField->Content());
    // With an invalid name the event isn't raised, so the screen stays open.
    if (!checked.IsValid)
        return SetNameError(checked.ErrorMessage);
    _errorContainer->SetActive(false);
    SaveButtonClicked.Raise();
}

// Input is blocked while the placeholder spins in place of the hidden avatar. The holder is active
// again before the avatar is animated.
Engine::Task<> AvatarEditorView::ShowTutorialAsync()
{
    _closeButton->Owner().SetActive(false);
    _inputBlocker->SetActive(true);
    _avatarPlaceholder->Owner().SetActive(true);
    AvatarHolder().SetActive(false);
    co_await SpinAsync(_avatarPlaceholder->Owner(), 1.8f, 5);
    _particles->Play();
    AvatarHolder().SetActive(true);
    // Started without awaiting it, so the hint appears while the avatar still gestures.
    Start(_currentAvatarView->PlayAnimationAsync(AvatarViewAnimation::ThumbsUp, false, true));
    _avatarPlaceholder->Owner().SetActive(false);
    _inputBlocker->SetActive(false);
    _tutorialOverlay->SetActive(true);
}

// Begins slowly and ends with a whole turn.
Engine::Task<> AvatarEditorView::SpinAsync(Engine::Object& object, float seconds, int turns)
{
    for (float time = 0; time < seconds;)
    {
        time += Clock().DeltaSeconds();
        const float part = time / seconds;
        // Speed rises from 0.2 to 1. With 5 turns, halfway gives 0.5 * 0.6 * 1800 = 540 degrees,
        // and the end gives 1800, five whole turns.
        const float speed = 0.2f + 0.8f * std::min(part, 1.0f);
        object.LocalRotation.y = part * speed * static_cast<float>(turns) * 360;
        co_await Clock().NextFrame();
    }
    // The last frame may overshoot the time, so the angle is put back exactly.
    object.LocalRotation.y = 0;
}

// Every event of the view is cleared here; a new one must be added, or its listeners stay on into
// the next run.
void AvatarEditorView::Close()
{
    _listeners.clear();
    for (Engine::Event<>* event : {&SaveButtonClicked, &CloseButtonClicked, &RandomButtonClicked})
        event->Clear();
    for (Engine::Event<int>* event :
         {&HeadShapeSelected, &SkinToneSelected, &EyeColorSelected, &EyeLashSelected, &EyeBrowSelected,
          &HairStyleSelected, &HairColorSelected, &AccessorySelected, &FacialHairSelected,
          &FacialHairColorSelected, &PageChanged})
        event->Clear();
    NameChanged.Clear();
    Owner().Get<FadingView>().Hide();
}

} // namespace Vorsk::Shared
