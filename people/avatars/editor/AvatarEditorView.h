#pragma once

#include "core/audio/AudioService.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/InputField.h"
#include "engine/stage/interface/ScrollView.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Particles.h"
#include "online/PlayerRecords.h"
#include "people/avatars/AvatarView.h"
#include "people/gradients/GradientTextureGenerator.h"
#include "ui/controls/SelectButton.h"
#include "ui/lookups/LocalizationUtil.h"

#include <boost/describe/class.hpp>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Vorsk::Shared
{

// The screen on which players make their avatar: people/avatars/editor/Editor. Above stands the avatar, below
// are pages of choices and a last one for the name. It only tells what is chosen; AvatarEditorController does
// it.
class AvatarEditorView : public Engine::Component
{
public:
    static constexpr int NamePage = 5;

    Engine::Ref<Engine::Text> _tutorialText;
    Engine::Ref<Engine::Text> _nextText;
    Engine::Ref<Engine::Text> _tutorialNextText;
    Engine::Ref<Engine::Text> _saveText;
    Engine::Ref<Engine::InputField> _nameInputField;
    Engine::Ref<Engine::Object> _inputBlocker;
    Engine::Ref<Engine::Object> _tutorialOverlay;
    Engine::Ref<Engine::ParticleSystem> _particles;
    Engine::Ref<Engine::Object> _errorContainer;
    Engine::Ref<Engine::Text> _errorText;
    Engine::Ref<Engine::Button> _randomizeButton;
    Engine::Ref<Engine::Button> _backButton;
    Engine::Ref<Engine::Button> _closeButton;
    Engine::Ref<Engine::Button> _nextButton;
    Engine::Ref<Engine::Button> _tutorialNextButton;
    Engine::Ref<Engine::Button> _tutorialVeil;
    Engine::Ref<Engine::Button> _saveButton;
    Engine::Ref<Engine::Rect> _avatarHolder;
    Engine::Ref<Engine::Rect> _avatarPlaceholder; // spins before a new avatar appears
    SelectButtons _topBarButtons;                 // one for each page
    std::vector<Engine::Ref<Engine::Object>> _pages;
    // The name's page makes room for the keyboard.
    Engine::Ref<Engine::ClipPlayer> _movement;
    Engine::Asset<Engine::Clip> _toName;
    Engine::Asset<Engine::Clip> _toChoices;
    // Pictures below these take the chosen colour of skin, hair and beard.
    Engine::Ref<Engine::Object> _faceImagesRoot;
    Engine::Ref<Engine::Object> _hairImagesRoot;
    Engine::Ref<Engine::Object> _facialHairImagesRoot;
    // Choices: the index of a button is the number that the avatar's record keeps. Colours count from 1.
    SelectButtons _skintoneButtons;
    SelectButtons _faceShapeButtons;
    Engine::Ref<Engine::ScrollView> _hairStyles;
    SelectButtons _hairStyleButtons;
    SelectButtons _hairColorButtons;
    std::vector<Engine::Ref<Engine::Object>> _eyePages;
    SelectButtons _eyeSubButtons; // one for each of them
    SelectButtons _eyeColorButtons;
    SelectButtons _eyeLashButtons;
    SelectButtons _eyeBrowButtons;
    SelectButtons _accessoryButtons;
    SelectButtons _facialHairButtons;
    SelectButtons _facialHairColorButtons;

    Engine::Event<> SaveButtonClicked; // the name is valid
    Engine::Event<> CloseButtonClicked;
    Engine::Event<> RandomButtonClicked;
    Engine::Event<int> HeadShapeSelected;
    Engine::Event<int> SkinToneSelected;
    Engine::Event<int> EyeColorSelected;
    Engine::Event<int> EyeLashSelected;
    Engine::Event<int> EyeBrowSelected;
    Engine::Event<int> HairStyleSelected;
    Engine::Event<int> HairColorSelected;
    Engine::Event<int> AccessorySelected;
    Engine::Event<int> FacialHairSelected;
    Engine::Event<int> FacialHairColorSelected;
    Engine::Event<const std::string&> NameChanged;
    Engine::Event<int> PageChanged;

    // An avatar that exists already can be left as it was.
    Engine::Task<> ShowAsync(bool isEditing);
    // The avatar appears in person, and a hint says what to do.
    Engine::Task<> ShowTutorialAsync();
    // Drops all who listen.
    void Close();

    // Where the avatar belongs. The one before leaves.
    Engine::Object& AvatarHolder() const { return _avatarHolder->Owner(); }
    void SetAvatarView(AvatarView& avatarView);
    void SetUIStateFromAvatar(const Online::PlayerAvatar& avatar);
    void SetPlayerName(const std::string& name) { _nameInputField->SetContent(name); }
    void SetNameError(const std::string& message);

    void ShowPage(int index);
    void ShowEyePage(int index);
    // No button of the screen does: records don't keep lashes.
    void SelectEyeLash(int position) { Choose(_eyeLashButtons, EyeLashSelected, position); }

    void Inject(Audio::IAudioService& audioService, const LocalizationUtil& texts,
                const GradientLibrary& gradients);
    void OnCreate() override;

private:
    struct Choice;
    static const Choice Choices[];

    void Listen();
    void Select(const Choice& choice, int position);
    static void Choose(const SelectButtons& buttons, Engine::Event<int>& selected, int position);
    void Tint(const Choice& choice, int entry);
    void Save();
    Engine::Task<> SpinAsync(Engine::Object& object, float seconds, int turns);

    Audio::IAudioService* _audioService = nullptr;
    const LocalizationUtil* _texts = nullptr;
    std::optional<GradientTextureGenerator> _textureGenerator;
    std::shared_ptr<Engine::Texture> _gradientTexture;
    int _pageIndex = 0;
    int _previousIndex = 0;
    Engine::Ref<AvatarView> _currentAvatarView;
    std::vector<Engine::Connection> _listeners;
};
BOOST_DESCRIBE_STRUCT(AvatarEditorView, (),
                      (_tutorialText, _nextText, _tutorialNextText, _saveText, _nameInputField, _inputBlocker,
                       _tutorialOverlay, _particles, _errorContainer, _errorText, _randomizeButton,
                       _backButton, _closeButton, _nextButton, _tutorialNextButton, _tutorialVeil,
                       _saveButton, _avatarHolder, _avatarPlaceholder, _topBarButtons, _pages, _movement,
                       _toName, _toChoices, _faceImagesRoot, _hairImagesRoot, _facialHairImagesRoot,
                       _skintoneButtons, _faceShapeButtons, _hairStyles, _hairStyleButtons, _hairColorButtons,
                       _eyePages, _eyeSubButtons, _eyeColorButtons, _eyeLashButtons, _eyeBrowButtons,
                       _accessoryButtons, _facialHairButtons, _facialHairColorButtons))

} // namespace Vorsk::Shared
