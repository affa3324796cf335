/*
 * Builds a button for each level that loads, keeps the choices for a test and starts the chosen
 * level. FillAsync makes the buttons through AddLevel; a click comes back to LoadProgressionLevel,
 * which stores the level in LevelTesting, and LoadGameAsync then prepares the context and loads
 * the game. The streak, the scroll values, the end-of-content switch and the shown list are kept
 * in LevelTesting and so outlast this object, while boosters go into its own context. Construct
 * has to come before OnCreate, which already uses _with.
 */
#include "developer/levels/TestingUILevelsList.h"

#include "core/Debug.h"
#include "developer/levels/BoosterLevelsListPanel.h"
#include "developer/levels/LevelTesting.h"
#include "developer/levels/TestingUILevelButton.h"
#include "engine/base/Files.h"
#include "engine/base/FillIn.h"
#include "engine/base/Record.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Image.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/LevelContextConfigurator.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"
#include "scenes/ISceneLoader.h"
#include "scenes/loading/LoadingScreen.h"

#include <algorithm>
#include <exception>
#include <filesystem>
#include <set>
#include <string>

namespace Vorsk::Developer
{

namespace
{

constexpr int levelsInAFrame = 50;
constexpr Engine::Color yellow{1, 0.92156863f, 0.015686275f, 1};

// There is one typeface, so what is bold has an outline of its own colour.
void SetBold(Engine::Text& text, bool isBold)
{
    text.Style.Outline = isBold ? 2 : 0;
    // Reads the tint as it is now, so callers set Tint before they call this.
    text.Style.OutlineColor = text.Tint * text.Style.Top;
}

void SetPlayable(const TestingUILevelButton& level, bool isPlayable)
{
    level.button->IsInteractable = isPlayable;
    level.Owner().Get<Engine::Image>().Tint.a = isPlayable ? 1 : 0.3f;
}

} // namespace

void TestingUILevelsList::OnCreate()
{
    // The prefab is only a pattern and stays hidden; AddLevel activates each copy.
    levelButtonPrefab->SetActive(false);
    // The player is the target by default; LoadGameAsync replaces it for a level in ZandorMode.
    _worldToGameContext->SaveLureTarget = _with->Profiles.PlayerUserProfile();
    _worldToGameContext->HasInfiniteLife = true;
    // Every pre-game booster needs its view in the panel, since the result of FetchBooster is used
    // unchecked.
    for (const Shared::Consumable booster : Shared::CurrencyGroup::PreGameBoosters)
        _connections.push_back(boosterPanel->FetchBooster(booster)->buttonView->AddListener(
            [this, booster] { BoosterClicked(booster); }));
    const auto serve = [this](Engine::Button& button, auto action)
    { _connections.push_back(button.Clicked.Connect(action)); };
    // A button's place is its streak: the first one stands for 0 wins.
    for (int streak = 0; streak < static_cast<int>(streakButtons.size()); ++streak)
        serve(*streakButtons[static_cast<std::size_t>(streak)], [this, streak] { SetTestStreak(streak); });
    serve(*buttonPublished, [this] { ShowPublishedLevelList(true); });
    serve(*buttonUnPublished, [this] { ShowPublishedLevelList(false); });
    serve(*closeButton, [this] { Hide(); });
    _connections.push_back(scrollbar->Changed.Connect(
        [this](float value) {
            // The slider counts from the top and the scroll view from the bottom, so 0.25 here is
            // 0.75 there.
            scrollRect->SetPosition({0, 1 - value});
        }));
}

void TestingUILevelsList::OnStart()
{
    _connections.push_back(toggleEoC->Changed.Connect([this](bool isOn) { SetEndOfContent(isOn); }));
    toggleEoC->Set(_with->Testing.EndOfContentOn);
    // Applies the streak kept from an earlier visit and marks its button.
    SetTestStreak();
}

void TestingUILevelsList::OnUpdate()
{
    // The other direction of the scrollbar's handler: scrolling the list itself moves the slider
    // along.
    scrollbar->Value = 1 - scrollRect->Position().y;
}

// --- The levels

Engine::Task<> TestingUILevelsList::FillAsync()
{
    const int count = _with->LevelRuntime.GetNumberOfLevels();
    for (int level = 1; level <= count; ++level)
    {
        // A level that gives no data gets no button, but the later ones keep their numbers.
        if (const auto data = _with->Levels.LoadFromProgression(level))
            AddLevel(*data, true, level);
        // Lets a frame pass after levels 50, 100 and so on, so that a long list doesn't hold up
        // the program until it is full.
        if (level % levelsInAFrame == 0)
            co_await Stage().RealClock.NextFrame();
    }
    AddUnpublishedLevels();
    // Comes last, because the stored scroll value is a share of the panel's height, which grows
    // with each row.
    ShowPublishedLevelList(_with->Testing.ShowPublishedLevels);
}

void TestingUILevelsList::AddUnpublishedLevels()
{
    const Shared::LevelRuntimeManager& levels = _with->LevelRuntime;
    std::set<std::string> published;
    int number = levels.GetNumberOfLevels();
    // Names are compared without folder and extension, the same way as the files below.
    for (int level = 1; level <= number; ++level)
        published.insert(std::filesystem::path(levels.GetLevelName(level)).stem().string());
    // The directory is read in no certain order; the set sorts the paths, so the same files come
    // in the same order each time.
    std::set<std::filesystem::path> others;
    for (const auto& file : std::filesystem::directory_iterator(levels.Folder()))
        if (file.path().extension() == ".json" && !published.contains(file.path().stem().string()))
            others.insert(file.path());
    for (const std::filesystem::path& file : others)
        try
        {
            // Numbers go on after the published levels: with 200 of those, the first other level
            // is 201.
            AddLevel(Switcher::ReadLevel(Engine::ReadFile(file).value()), false, ++number);
        }
        catch (const std::exception&)
        {
            // A file that throws is logged and loses only its own button; the loop goes on with
            // the next.
            Debug::LogException(std::current_exception());
        }
}

void TestingUILevelsList::AddLevel(const Switcher::LevelData& level, bool published, int levelNr)
{
    Engine::Rect& panel = published ? *contentPanelPublished : *contentPanelUnPublished;
    Buttons& buttons = published ? _levelButtonsPublished : _levelButtonsUnPublished;
    Engine::Object& object = Stage().Instantiate(*levelButtonPrefab, panel.Owner());
    const Engine::Vec2f step = object.Get<Engine::Rect>().Size() + Engine::Vec2f{spacing, spacing};
    // Buttons fill the grid row by row. With 3 columns, place 7 is column 1 of row 2, two steps
    // down, and the panel becomes 3 steps high.
    const int place = static_cast<int>(buttons.size());
    object.LocalPosition = {float(place % columns) * step.x, -float(place / columns) * step.y, 0};
    panel.SetSize({panel.Width(), float(place / columns + 1) * step.y});
    object.SetActive(true);

    auto& button = object.Get<TestingUILevelButton>();
    button.published = published;
    button.testingUILevelsList = *this;
    button.levelData = level;
    button.levelNr = levelNr;
    buttons.push_back(button);
    const std::vector<Switcher::LevelTags>& tags = level.Config->LevelTags;
    // These levels can't be played as end of content. The switch may already be on, or change
    // between two frames of FillAsync, so a new button takes its present state.
    if (std::ranges::find(tags, Switcher::LevelTags::NotEoc) != tags.end() ||
        std::ranges::find(tags, Switcher::LevelTags::Tutorial) != tags.end())
    {
        _notEoCButtons.push_back(button);
        SetPlayable(button, !_with->Testing.EndOfContentOn);
    }

    auto& label = object.GetInTree<Engine::Text>();
    label.Content = Engine::FillIn("Level {0}", {std::to_string(levelNr)});
    if (level.Config->ZandorMode)
    {
        label.Tint = yellow;
        SetBold(label, true);
    }
}

void TestingUILevelsList::LoadProgressionLevel(int levelNr, const Switcher::LevelData& levelData)
{
    LevelTesting& testing = _with->Testing;
    // TakeLevel gives out the stored level only while this flag is set.
    testing.TestingUILevelsListActive = true;
    testing.LevelDataToTest = levelData;
    testing.CurrentLevel = levelNr;
    SaveCurrentScrollValue();
    // Starts after the level is stored, because LoadGameAsync reads it from LevelTesting rather
    // than from a parameter.
    Start(LoadGameAsync(levelNr));
}

Engine::Task<> TestingUILevelsList::LoadGameAsync(int levelNr)
{
    const LevelTesting& testing = _with->Testing;
    const Switcher::LevelConfigData& level = *testing.LevelDataToTest->Config;
    _with->Progression.SetEndOfContentCurrentLevel(levelNr);
    _with->Progression.SetLevelStreak(testing.CurrentTestingStreak);
    co_await _with->ContextConfigurator.Config(*_worldToGameContext);
    // Done after Config, so that the target found for this level is the one that stands.
    if (level.ZandorMode) // the player's own next level may have none, or another
        _worldToGameContext->SaveLureTarget =
            co_await _with->ContextConfigurator.FindTarget(level.PetModeType, testing.EndOfContentOn);
    // The popup has a context of its own and needs the same target.
    _with->PlayPopup.Context().SaveLureTarget = _worldToGameContext->SaveLureTarget;
    co_await _with->Loading.FadeInAsync(0.15f);
    co_await _with->SceneLoader.LoadGameAsync(_worldToGameContext);
}

// --- What is shown

void TestingUILevelsList::ShowPublishedLevelList(bool showPublished)
{
    LevelTesting& testing = _with->Testing;
    // Must run before the flag changes, since SaveCurrentScrollValue picks its field by it.
    // FillAsync passes the flag's own value, so the first showing doesn't overwrite the stored
    // position.
    if (showPublished != testing.ShowPublishedLevels)
        SaveCurrentScrollValue();
    testing.ShowPublishedLevels = showPublished;
    ChangeButtonText(showPublished, *buttonPublishedText);
    ChangeButtonText(!showPublished, *buttonUnPublishedText);
    contentPanelPublished->Owner().SetActive(showPublished);
    contentPanelUnPublished->Owner().SetActive(!showPublished);
    // The content is exchanged before the position is set, so that the position applies to the
    // list now shown.
    scrollRect->Content = showPublished ? *contentPanelPublished : *contentPanelUnPublished;
    const float value = showPublished ? testing.ScrollbarValuePublished : testing.ScrollbarValueUnPublished;
    scrollRect->SetPosition({0, 1 - value});
}

void TestingUILevelsList::ChangeButtonText(bool chosen, Engine::Text& text)
{
    text.Tint = chosen ? Engine::Color{0.44f, 1, 0.99f, 1} : Engine::Color{0.79f, 0.84f, 0.85f, 1};
    SetBold(text, chosen);
}

void TestingUILevelsList::SaveCurrentScrollValue()
{
    LevelTesting& testing = _with->Testing;
    (testing.ShowPublishedLevels ? testing.ScrollbarValuePublished : testing.ScrollbarValueUnPublished) =
        1 - scrollRect->Position().y;
}

void TestingUILevelsList::Hide()
{
    SaveCurrentScrollValue();
    // Without this the opener would show the list again by itself at its next Start.
    _with->Testing.TestingUILevelsListActive = false;
    Owner().SetActive(false);
}

// --- How a level begins

void TestingUILevelsList::SetTestStreak()
{
    SetTestStreak(_with->Testing.CurrentTestingStreak);
}

void TestingUILevelsList::SetTestStreak(int streakToSet)
{
    _with->Testing.CurrentTestingStreak = std::min(streakToSet, LevelTesting::MaxStreak);
    _with->Progression.SetLevelStreak(streakToSet);
    // Repaints all the buttons, so the earlier choice loses its mark without being remembered.
    for (int streak = 0; streak < static_cast<int>(streakButtons.size()); ++streak)
    {
        const bool isChosen = streak == streakToSet;
        Engine::Object& button = streakButtons[static_cast<std::size_t>(streak)]->Owner();
        button.Get<Engine::Image>().Tint =
            isChosen ? Engine::Color{0.95f, 0.83f, 0.52f, 1} : Engine::Color{1, 1, 0.83f, 1};
        SetBold(button.GetInTree<Engine::Text>(), isChosen);
    }
}

void TestingUILevelsList::SetEndOfContent(bool isOn)
{
    _with->Testing.EndOfContentOn = isOn;
    UpdateEoCLevelsButtons();
}

void TestingUILevelsList::UpdateEoCLevelsButtons()
{
    // Only the tagged levels change; the others stay playable either way.
    for (const auto& button : _notEoCButtons)
        SetPlayable(*button, !_with->Testing.EndOfContentOn);
}

void TestingUILevelsList::BoosterClicked(Shared::Consumable currency)
{
    Debug::Log("Booster clicked: " + std::string(Engine::EnumName(currency)));
    // The context and the panel each keep a state of their own, so one click has to toggle both.
    _worldToGameContext->TogglePreGameBooster(currency);
    boosterPanel->ToggleBooster(currency);
}

} // namespace Vorsk::Developer
