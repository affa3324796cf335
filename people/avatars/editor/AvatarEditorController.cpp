/*
 * Runs the avatar editor from opening to closing and returns what the player made.
 * CreateOrUpdateAvatarAsync prepares a result, loads the view, puts a figure in it and then waits
 * on a completion. Meanwhile the callbacks that Listen connects write each choice into
 * _currentResult and onto the figure. Closing or saving ends the wait. The state is held per
 * controller, so one run has to end before the next begins.
 */
#include "people/avatars/editor/AvatarEditorController.h"

#include "core/WeightedRandom.h"
#include "people/TextInputValidator.h"

#include <numeric>
#include <utility>

namespace Vorsk::Shared
{

using Online::PlayerAvatar;

namespace
{

// What the player chooses on the screen, where the record keeps it, and what puts it on the figure.
struct PartChoice
{
    // Pointers to members let one table serve whichever view and figure Listen is given.
    Engine::Event<int> AvatarEditorView::*Selected;
    std::int64_t PlayerAvatar::*Field; // the record has none for lashes
    void (AvatarView::*Wear)(int id, bool applySkins);
    // When false, a choice gives the light haptic without the click sound.
    bool IsHeard = true;
};

// The callbacks in Listen keep references to these rows, so the table must outlive them, as it
// does at namespace scope.
constexpr PartChoice choices[] = {
    {&AvatarEditorView::HeadShapeSelected, &PlayerAvatar::headId, &AvatarView::SetHead},
    {&AvatarEditorView::SkinToneSelected, &PlayerAvatar::skinToneId, &AvatarView::SetSkinColor},
    {&AvatarEditorView::EyeColorSelected, &PlayerAvatar::eyeColorId, &AvatarView::SetIris},
    {&AvatarEditorView::EyeLashSelected, nullptr, &AvatarView::SetEyelash},
    {&AvatarEditorView::EyeBrowSelected, &PlayerAvatar::eyeBrowId, &AvatarView::SetEyebrow},
    {&AvatarEditorView::HairStyleSelected, &PlayerAvatar::hairId, &AvatarView::SetHair},
    {&AvatarEditorView::HairColorSelected, &PlayerAvatar::hairColorId, &AvatarView::SetHairColor},
    {&AvatarEditorView::AccessorySelected, &PlayerAvatar::accessoryId, &AvatarView::SetGlasses},
    {&AvatarEditorView::FacialHairSelected, &PlayerAvatar::facialHairId, &AvatarView::SetFacialHair, false},
    {&AvatarEditorView::FacialHairColorSelected, &PlayerAvatar::facialHairColorId,
     &AvatarView::SetFacialHairColor},
};

// Both ends count: 11 and 25 give 15 ids. The last must not be below the first, or the size of the
// list would wrap around.
std::int64_t PickBetween(int first, int last)
{
    std::vector<int> ids(static_cast<std::size_t>(last - first + 1));
    std::iota(ids.begin(), ids.end(), first);
    return Core::WeightedRandom::GetRandom(ids);
}

} // namespace

AvatarEditorController::AvatarEditorController(
    AvatarFactory& avatarFactory, LazyPrefabLoader& lazyPrefabLoader, Audio::IAudioService& audioService,
    Core::VorskHaptics& haptics, TutorialFunnelManager& tutorialFunnelManager,
    IFeatureUnlockManager& featureUnlockManager, Dorvik::Events::Meta& metaTracking,
    const RandomProfileSettings& names)
    : _avatarFactory(avatarFactory)
    , _lazyPrefabLoader(lazyPrefabLoader)
    , _audioService(audioService)
    , _haptics(haptics)
    , _tutorialFunnelManager(tutorialFunnelManager)
    , _featureUnlockManager(featureUnlockManager)
    , _metaTracking(metaTracking)
    , _names(names)
{
    // What CurrentResult returns before the first run.
    _currentResult.PlayerAvatar = {
        .headId = 5, .skinToneId = 1, .hairId = 21, .hairColorId = 1, .eyeColorId = 1};
}

// The head is fixed and facial hair isn't set here, so that keeps the record's defaults.
PlayerAvatar AvatarEditorController::GetRandomAvatar()
{
    using Core::WeightedRandom::GetRandom;
    constexpr int glasses = 11;
    std::vector<int> accessories(1 + glasses);
    std::iota(accessories.begin(), accessories.end(), 0);
    // The eleven glasses weigh 3 each, 33 together, against 66 for id 0, which makes 66 of 99 for
    // none.
    std::vector<int> weights(accessories.size(), 3);
    weights.front() = 66; // two of three wear none

    PlayerAvatar avatar{.headId = 5};
    avatar.skinToneId = GetRandom(std::vector{2, 5, 6});
    avatar.hairId = PickBetween(11, 25);
    avatar.hairColorId = PickBetween(1, 5);
    avatar.eyeColorId = PickBetween(1, 7);
    avatar.eyeBrowId = PickBetween(1, 8);
    avatar.accessoryId = GetRandom(accessories, weights);
    return avatar;
}

Engine::Task<AvatarEditorResult>
AvatarEditorController::CreateOrUpdateAvatarAsync(std::optional<std::string> name,
                                                  std::optional<PlayerAvatar> avatar)
{
    // Having no avatar is what makes a run a creation. A name that is passed along is then ignored
    // in favour of a random one.
    _isCreating = !avatar;
    // The right side is complete before the assignment, so an edit without a name can still take
    // the one from the run before.
    _currentResult = {.CreatedOrUpdated = false,
                      .Name = _isCreating ? PickName() : name.value_or(_currentResult.Name),
                      .PlayerAvatar = _isCreating ? GetRandomAvatar() : *avatar};

    AvatarEditorView& view = *co_await _lazyPrefabLoader.LoadAsync<AvatarEditorView>();
    view.SetPlayerName(_currentResult.Name);
    AvatarView& figure = _avatarFactory.GetAvatarViewUI(_currentResult.PlayerAvatar, view.AvatarHolder());
    view.SetAvatarView(figure);
    // Showing raises PageChanged for the first page. Listen comes later, so that opening neither
    // clicks nor counts as the player's first choice of a page.
    co_await view.ShowAsync(!_isCreating);
    view.SetUIStateFromAvatar(_currentResult.PlayerAvatar);
    // The callbacks refer to this. It lives in the coroutine's frame and is declared before the
    // connections, so it is destroyed after them.
    Engine::Completion<> completed;
    const std::vector<Engine::Connection> connections = Listen(view, figure, completed);
    if (_isCreating)
        co_await view.ShowTutorialAsync();
    co_await completed;
    // A closed screen returns the choices made so far as well; CreatedOrUpdated tells whether to
    // keep them.
    co_return _currentResult;
}

const std::string& AvatarEditorController::PickName() const
{
    return Core::WeightedRandom::GetRandom(_names.AvatarRandomNames);
}

void AvatarEditorController::Click()
{
    _haptics.LightHaptic();
    _audioService.PlayEvent(Audio::AudioEvents::GenericClick);
}

// Connects the view's events to the result, the figure and the completion. The caller must hold
// the returned connections for as long as the view is to be heard, and keep the view, figure and
// completion alive as long.
std::vector<Engine::Connection> AvatarEditorController::Listen(AvatarEditorView& view, AvatarView& avatar,
                                                               Engine::Completion<>& completed)
{
    std::vector<Engine::Connection> connections;
    for (const PartChoice& choice : choices)
        connections.push_back((view.*choice.Selected)
                                  .Connect(
                                      [this, &choice, &avatar](int id)
                                      {
                                          if (choice.IsHeard)
                                              Click();
                                          else
                                              _haptics.LightHaptic();
                                          // Lashes have no field, so they change the figure alone.
                                          if (choice.Field)
                                              _currentResult.PlayerAvatar.*choice.Field = id;
                                          (avatar.*choice.Wear)(id, true);
                                      }));
    connections.push_back(view.PageChanged.Connect([this](int page) { OnPageChanged(page); }));
    connections.push_back(view.RandomButtonClicked.Connect(
        [this, &view]
        {
            Click();
            _currentResult.Name = PickName();
            // Marks the change of text that SetPlayerName may raise during the call, so that a
            // random name isn't taken for one the player typed.
            _nameIsUpdatedFromRandom = true;
            view.SetPlayerName(_currentResult.Name);
            _nameIsUpdatedFromRandom = false;
        }));
    connections.push_back(view.NameChanged.Connect(
        [this](const std::string& text)
        {
            // The result holds the trimmed name while the field keeps what was typed. Once the
            // player has typed, _nameChanged stays set, even if a random name follows.
            _currentResult.Name = TextInputValidator::Trimmed(text);
            _nameChanged = _nameChanged || !_nameIsUpdatedFromRandom;
        }));
    connections.push_back(view.CloseButtonClicked.Connect(
        [this, &view, &completed]
        {
            Click();
            view.Close();
            completed.Complete();
        }));
    connections.push_back(view.SaveButtonClicked.Connect(
        [this, &view, &completed]
        {
            OnSave(view);
            completed.Complete();
        }));
    return connections;
}

void AvatarEditorController::OnPageChanged(int page)
{
    // Reports only the first page change made while creating. The exchange runs only then, so
    // editing an avatar doesn't use up the report, and the flag is never set back.
    if (_isCreating && !std::exchange(_firstOnboardingChoiceDone, true))
        _tutorialFunnelManager.TutorialFunnel(page == AvatarEditorView::NamePage
                                                  ? TutorialFunnelSteps::AvatarCreatorNextPressed
                                                  : TutorialFunnelSteps::AvatarCreatorTopTabPressed);
    Click();
}

// Sets CreatedOrUpdated before the caller completes the run, since the waiting coroutine returns
// the result after that.
void AvatarEditorController::OnSave(AvatarEditorView& view)
{
    Click();
    view.Close();
    _currentResult.CreatedOrUpdated = true;
    if (_featureUnlockManager.UnlocksAtCurrentLevel(FeatureId::Avatar))
        _tutorialFunnelManager.TutorialFunnel(TutorialFunnelSteps::AvatarCreatorSavePressed);
    // Counts only names typed for a new avatar, not those of the random button.
    if (_isCreating && _nameChanged)
        _metaTracking.UiInteraction("AvatarNameChanged", "Accepted");
    _nameChanged = false;
}

} // namespace Vorsk::Shared
