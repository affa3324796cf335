/*
 * Plays the avatar editor through its controller, from the call that opens it to the result the
 * player leaves it with. The fixture binds services that record or answer as a test wants and puts
 * a lazy prefab on a canvas for the editor to appear in. Open starts the controller's task; tests
 * then raise the buttons' signals themselves and read the view's fields. The result stays empty
 * until the editor is saved or closed, which is how the tests know whether it is still open.
 */
#include "analytics/events/IEventProducer.h"
#include "analytics/events/Onboarding.h"
#include "core/audio/RecordingAudio.h"
#include "engine/base/JsonFile.h"
#include "people/avatars/Registration.h"
#include "people/avatars/editor/AvatarEditorController.h"
#include "people/avatars/editor/Registration.h"
#include "ui/KitTest.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

using Online::PlayerAvatar;
using testing::ElementsAre;
using testing::IsEmpty;

class AvatarEditors : public KitTest
{
protected:
    AvatarEditors()
    {
        AddAvatars(Components);
        AddAvatarEditor(Components);
        Provide(
            [this](Engine::ContainerBuilder& builder)
            {
                builder.Instance(random).As<Core::RandomSource>();
                // The journal and the unlocks are bound as instances because the tests read or
                // change these same objects later.
                builder.Instance(journal).As<Dorvik::Client::IEventProducer>();
                builder.Instance(unlocks).As<IFeatureUnlockManager>();
                builder.Instance(Stage.Clock);
                builder.Instance(sounds).As<Audio::IAudioService>();
                builder.Single<Dorvik::Events::Meta>();
                builder.Single<Dorvik::Events::Onboarding>();
                builder.Single<TutorialFunnelManager>();
                builder.Single<LocalizationUtil>();
                builder.Instance(names);
                builder.Single<LazyPrefabLoader>();
                InstallAvatarEditor(builder);
                InstallAvatars(builder, Engine::ContentFolder());
            });
        auto& place = AddCanvas().AddChild("Editor");
        // Stretched over the canvas so that the editor has a real size; ShowTheHairThatIsChosen
        // measures heights in it.
        place.Add<Engine::Rect>().Stretch();
        auto& prefab = place.Add<LazyPrefab>();
        prefab.component = "AvatarEditorView";
        prefab.prefab = {"people/avatars/editor/Editor"};
    }

    // Opens the editor; what the player leaves it with stands in the result.
    void Open(std::optional<PlayerAvatar> avatar)
    {
        // Clears the last run's answer, which could otherwise pass for this one's. The view is
        // looked up only after the task has started, as the place holds just a lazy prefab before
        // that.
        result.reset();
        runs.Start(RunAsync(avatar));
        view = Stage.Root().FindInTree<AvatarEditorView>();
    }

    Engine::Task<> RunAsync(std::optional<PlayerAvatar> avatar)
    {
        result = co_await More->Get<AvatarEditorController>().CreateOrUpdateAvatarAsync("Mila", avatar);
    }

    // Goes by the button's id and not by its place in the list. An id that no button has presses
    // nothing, which shows only in the expectations that follow.
    static void Press(const SelectButtons& buttons, int id)
    {
        for (const auto& button : buttons)
            if (button->Index() == id)
                button->InactiveButton().Clicked.Raise();
    }

    struct Journal final : Dorvik::Client::IEventProducer
    {
        // Keeps one text for each event: the value of its first field, or an empty text if that
        // value can't be given as text. An event must have at least one field.
        void Submit(std::int64_t, std::int32_t, std::string, Dorvik::Client::Fields fields) override
        {
            Entries.push_back(Dorvik::Client::TextOf(fields.begin()->second).value_or(""));
        }
        std::vector<std::string> Entries; // by their first field
    };

    struct Unlocks final : IFeatureUnlockManager
    {
        std::vector<FeatureId> QueryUnlocked(std::int32_t) const override { return {}; }
        bool HasUnlocked(FeatureId, bool) const override { return true; }
        std::int32_t UnlocksAtLevel(FeatureId) const override { return 1; }
        std::int32_t NumLevelsUntilUnlock(FeatureId) const override { return 0; }
        bool UnlocksAtCurrentLevel(FeatureId) const override { return OpensNow; }
        bool IsFeatureEnabled(FeatureId) const override { return true; }
        bool OpensNow = false;
    };

    // The fixed seed makes all that is drawn at random the same in every run.
    Core::MersenneTwisterRandom random{1};
    RandomProfileSettings names =
        Engine::ReadJsonFile<RandomProfileSettings>(Engine::ContentFolder() / "names.json");
    Journal journal;
    Unlocks unlocks;
    Audio::RecordingAudio sounds;
    AvatarEditorView* view = nullptr;
    std::optional<AvatarEditorResult> result;
    // RunAsync writes to the members above, so the scope that holds its task is declared last and
    // destroyed first.
    Engine::TaskScope runs;
};

} // namespace

TEST_F(AvatarEditors, MakeANewAvatar)
{
    // Set before opening, as this is what makes the tutorial appear once the editor is ready.
    unlocks.OpensNow = true;
    Open(std::nullopt);
    // While the editor is opening, input is blocked and the avatar is hidden; two seconds are
    // enough for both to end.
    EXPECT_TRUE(view->_inputBlocker->IsActive());
    EXPECT_FALSE(view->_avatarHolder->Owner().IsActive());
    Wait(2);
    EXPECT_FALSE(view->_inputBlocker->IsActive());
    EXPECT_TRUE(view->_tutorialOverlay->IsActive());
    // There is no close button here, unlike in the tests that change an existing avatar, so this
    // editor is left by saving.
    EXPECT_FALSE(view->_closeButton->Owner().IsActive());
    view->_tutorialVeil->Clicked.Raise();
    EXPECT_FALSE(view->_tutorialOverlay->IsActive());

    Press(view->_hairStyleButtons, 12);
    Press(view->_hairColorButtons, 4);
    view->_nextButton->Clicked.Raise();
    EXPECT_TRUE(view->_nameInputField->HasFocus());
    // One letter is too short for a name: the error shows and the editor stays open. Typing again
    // clears the error before the next save.
    view->_nameInputField->SetContent("Z");
    view->_saveButton->Clicked.Raise();
    EXPECT_TRUE(view->_errorContainer->IsActive());
    EXPECT_FALSE(result);
    view->_nameInputField->SetContent("Zoe ");
    EXPECT_FALSE(view->_errorContainer->IsActive());
    view->_saveButton->Clicked.Raise();

    ASSERT_TRUE(result);
    EXPECT_TRUE(result->CreatedOrUpdated);
    // The space typed at the end is cut off.
    EXPECT_EQ(result->Name, "Zoe");
    EXPECT_EQ(result->PlayerAvatar.headId, 5);
    EXPECT_EQ(result->PlayerAvatar.hairId, 12);
    EXPECT_EQ(result->PlayerAvatar.hairColorId, 4);
    // The order counts: two onboarding steps come first, then the change of name, since Mila has
    // become Zoe.
    EXPECT_THAT(journal.Entries, ElementsAre("1301", "1302", "AvatarNameChanged"));
    // The result is there at once, but the view is hidden only after a short while.
    Wait(0.3f);
    EXPECT_FALSE(view->Owner().IsActive());
}

TEST_F(AvatarEditors, ChangeOneAndForgetTheirListeners)
{
    // Each run opens and saves the same editor. Were its listeners left connected, the single
    // press further down would be passed on several times and the sum would exceed 4.
    for (int run = 0; run < 3; ++run)
    {
        Open(PlayerAvatar{.headId = 1});
        EXPECT_EQ(view->_nameInputField->Content(), "Mila");
        view->_saveButton->Clicked.Raise();
        EXPECT_TRUE(result && result->CreatedOrUpdated);
        Wait(0.1f);
    }
    Open(PlayerAvatar{.headId = 1, .hairId = 3});
    int heard = 0;
    const Engine::Connection connection = view->HairColorSelected.Connect([&](int id) { heard += id; });
    Press(view->_hairColorButtons, 4);
    EXPECT_EQ(heard, 4);
    view->_randomizeButton->Clicked.Raise();
    view->SetNameError("Min. 2 letters");
    view->_closeButton->Clicked.Raise();
    ASSERT_TRUE(result);
    EXPECT_FALSE(result->CreatedOrUpdated);
    // The colour picked by hand is in the result even though the editor was closed without saving.
    EXPECT_EQ(result->PlayerAvatar.hairColorId, 4);
    // Neither saving under the same name nor closing counts as a change of name, so nothing is
    // reported.
    EXPECT_THAT(journal.Entries, IsEmpty());
    Open(PlayerAvatar{.headId = 1});
    // The error set in the run before must be gone. The container's own flag is asked for, because
    // a hidden parent could make it look inactive anyway.
    EXPECT_FALSE(view->_errorContainer->IsActiveSelf());
}

TEST_F(AvatarEditors, LeadBackFromTheNameToThePageBefore)
{
    Open(PlayerAvatar{.headId = 1});
    view->_topBarButtons[3]->InactiveButton().Clicked.Raise();
    // The first press goes straight from page 3 to the name. The second must not make the name
    // page its own predecessor, or the back button would lead nowhere.
    for (int press = 0; press < 2; ++press)
        view->_nextButton->Clicked.Raise();
    EXPECT_TRUE(view->_pages[AvatarEditorView::NamePage]->IsActive());
    EXPECT_TRUE(view->_backButton->Owner().IsActive());
    view->_backButton->Clicked.Raise();
    EXPECT_TRUE(view->_pages[3]->IsActive());
    EXPECT_FALSE(view->_backButton->Owner().IsActive());
}

TEST_F(AvatarEditors, ShowTheHairThatIsChosen)
{
    for (const int hair : {11, 24, 0}) // from the first to the last
    {
        Open(PlayerAvatar{.headId = 1, .hairId = hair});
        view->_topBarButtons[2]->InactiveButton().Clicked.Raise();
        Wait(0.1f);
        // The buttons need not stand in the order of their ids, so the button is searched for by
        // id. It must exist, as the result is used unchecked; OfferEveryPart covers ids 0 to 29.
        const auto button =
            std::ranges::find(view->_hairStyleButtons, hair, [](const auto& each) { return each->Index(); });
        const auto& page = view->_hairStyles->Owner();
        // The button's centre must lie within half a page height of the page's centre. In a page
        // 400 high, a distance of 199 is still in view and 200 is not.
        EXPECT_LT(std::abs((*button)->Owner().WorldPosition().y - page.WorldPosition().y),
                  page.Get<Engine::Rect>().Height() / 2)
            << hair;
        view->_closeButton->Clicked.Raise();
    }
}

// Whatever an avatar has, the player can choose it.
TEST_F(AvatarEditors, OfferEveryPart)
{
    Open(PlayerAvatar{});
    const auto ids = [](const SelectButtons& buttons)
    {
        std::vector<int> ids;
        for (const auto& button : buttons)
            ids.push_back(button->Index());
        // Sorted because only the set of ids matters here. Comparing whole lists also finds an id
        // that is missing or offered twice.
        std::ranges::sort(ids);
        return ids;
    };
    const auto range = [](int first, int last)
    {
        // Both ends are included: 1 to 8 gives 8 - 1 + 1 = 8 numbers.
        std::vector<int> ids(static_cast<std::size_t>(last - first + 1));
        std::iota(ids.begin(), ids.end(), first);
        return ids;
    };
    EXPECT_EQ(ids(view->_faceShapeButtons), range(1, 8));
    EXPECT_EQ(ids(view->_hairStyleButtons), range(0, 29));
    EXPECT_EQ(ids(view->_eyeColorButtons), range(1, 7));
    EXPECT_EQ(ids(view->_eyeBrowButtons), range(1, 8));
    EXPECT_EQ(ids(view->_accessoryButtons), range(0, 11));
    EXPECT_EQ(ids(view->_facialHairButtons), range(0, 4));
    // Colours are told by their places too.
    for (const auto& [buttons, count] : {std::pair(&view->_skintoneButtons, 9),
                                         {&view->_hairColorButtons, 8},
                                         {&view->_facialHairColorButtons, 8}})
        for (int place = 0; place < count; ++place)
            EXPECT_EQ(buttons->at(static_cast<std::size_t>(place))->Index(), place + 1);
}

} // namespace Vorsk::Shared
