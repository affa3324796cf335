/*
 * Drives the pet creator through its own view and controller by raising the clicks of its buttons.
 * The fixture builds the workshop once; Create or Update then starts a run, the test clicks
 * through the pages, and Keep puts the outcome into Result when the run has ended. An empty Result
 * therefore means that the run still goes on, which is how the tests see that a save was refused.
 * The camera and the pedestals take time to move, so a Wait comes before they are checked.
 */
#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Onboarding.h"
#include "analytics/events/Shared.h"
#include "core/audio/RecordingAudio.h"
#include "economy/Player.h"
#include "engine/base/Application.h"
#include "engine/base/JsonFile.h"
#include "engine/stage/Camera.h"
#include "levels/ILevelProgressionManager.h"
#include "people/pets/Registration.h"
#include "people/pets/creator/PetCreatorController.h"
#include "people/pets/creator/PetCreatorView.h"
#include "people/pets/creator/PetSelectorView.h"
#include "people/pets/creator/Registration.h"
#include "ui/KitTest.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "ui/views/Registration.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Vorsk::Shared
{

namespace
{

using Online::PetType;

// The creator in front of a player, who touches what he sees.
class PetCreators : public KitTest
{
protected:
    PetCreators()
    {
        // Component types come first, then the services, then the prefab built from both. The
        // creator's own scope is last because InstallPetCreator needs the finished workshop
        // object.
        AddViews(Components);
        AddPets(Components);
        AddPetCreator(Components);
        Provide(
            [this](Engine::ContainerBuilder& builder)
            {
                builder.Instance(Phone).As<Engine::IApplication>();
                builder.Instance(Random).As<Core::RandomSource>();
                builder.Instance(Names);
                builder.Instance(Sounds).As<Audio::IAudioService>();
                builder.Instance(Player.Get<Dorvik::Events::Meta>());
                builder.Instance(Player.Get<Dorvik::Events::Shared>());
                builder.Instance(Player.Get<Dorvik::Events::Onboarding>());
                builder.Instance(Player.Get<ILevelProgressionManager>());
                builder.Single<TutorialFunnelManager>();
                builder.Single<LazyPrefabLoader>();
                builder.Single<WorldInputToggler>();
                InstallPets(builder, Engine::ContentFolder());
            });
        Engine::Object& workshop = Make("people/pets/Workshop", Stage.Root());
        Camera = workshop.FindInTree<Engine::Camera>();
        Workshop = std::make_unique<Engine::Scope>(
            [&](Engine::ContainerBuilder& builder) { InstallPetCreator(builder, workshop); }, More.get());
    }

    PetCreatorController& Controller() { return Workshop->Get<PetCreatorController>(); }
    PetCreatorView& View() { return *Stage.Root().FindInTree<PetCreatorView>(); }
    PetSelectorView& Selector() { return *Stage.Root().FindInTree<PetSelectorView>(); }

    // Starts a run; its result is there when it has ended.
    void Create()
    {
        // Cleared first, so that a result found later belongs to this run and not to the one
        // before.
        Result.reset();
        Tasks.Start(Keep(Controller().CreatePetAsync()));
        Wait(0.5f);
    }
    void Update(const Online::PlayerPet& pet)
    {
        Result.reset();
        Tasks.Start(Keep(Controller().UpdatePetAsync(pet)));
        Wait(0.1f);
    }
    // Takes the task by value, so this coroutine owns the run until it ends. Result is set only
    // after the co_await and stays empty while the player is still choosing.
    Engine::Task<> Keep(Engine::Task<PetCreatorResult> run) { Result = co_await std::move(run); }

    // Clicks the inactive button, so a test picks an id other than the chosen one. An id that no
    // button has does nothing here and shows up only in a later check.
    static void Touch(const SelectButtons& buttons, int id)
    {
        for (const auto& button : buttons)
            if (button->Index() == id)
                button->InactiveButton().Clicked.Raise();
    }

    // Counts the events that contain the part anywhere in their text, since the fixture was made:
    // neither Create nor Update clears the list.
    long Reports(const std::string& part) const
    {
        return std::ranges::count_if(Player.Tracked, [&part](const std::string& event)
                                     { return event.find(part) != std::string::npos; });
    }

    Engine::NoApplication Phone;
    Audio::RecordingAudio Sounds;
    Core::MersenneTwisterRandom Random{5};
    RandomProfileSettings Names =
        Engine::ReadJsonFile<RandomProfileSettings>(Engine::ContentFolder() / "names.json");
    Engine::Ref<Engine::Camera> Camera;
    FakeBackend Backend;
    Engine::ManualClock Clock;
    // Has to stay below Backend and Clock: members are built in the order of declaration, and this
    // initializer uses both.
    Shared::Player Player{Backend, 7, Clock};
    std::unique_ptr<Engine::Scope> Workshop;
    std::optional<PetCreatorResult> Result;
    // Declared last, so destroyed first, while the Result and the Workshop that its runs use still
    // exist.
    Engine::TaskScope Tasks;
};

} // namespace

TEST_F(PetCreators, MakeThePetThatThePlayerChooses)
{
    Create();
    View()._dogButton->Clicked.Raise();
    Wait(1);
    EXPECT_FLOAT_EQ(Camera->Owner().WorldPosition().y, -5.5f);
    Touch(View()._colorButtons, 4);
    Touch(View()._patternButtonsDog, 8);
    View()._nextButton->Clicked.Raise();
    const std::string suggested = View()._nameInputField->Content();
    EXPECT_EQ(View()._nameInputField->Selected(), suggested);
    EXPECT_THAT(Names.DogNames, testing::Contains(suggested));
    View()._saveButton->Clicked.Raise();

    ASSERT_TRUE(Result);
    EXPECT_TRUE(Result->CreatedOrUpdated);
    ASSERT_TRUE(Result->PlayerPet);
    EXPECT_EQ(Result->PlayerPet->type, PetType::Dog);
    EXPECT_EQ(Result->PlayerPet->colorId, 4);
    EXPECT_EQ(Result->PlayerPet->patternId, 8);
    EXPECT_EQ(Result->PlayerPet->name, suggested);
    EXPECT_EQ(Reports("PetEditor"), 4);
    EXPECT_EQ(Reports("PetNameChanged"), 0) << "the suggested name is no change";
    Wait(1);
    EXPECT_FLOAT_EQ(Camera->Owner().WorldPosition().y, 0);
}

TEST_F(PetCreators, RememberWhatThePlayerHasMadeWhenHeGoesBack)
{
    Create();
    // Two clicks, one for each page, so it has to start from the name page.
    const auto goBackToTheChoice = [this]
    {
        View()._backButton->Clicked.Raise();
        View()._backButton->Clicked.Raise();
        EXPECT_EQ(View().PageIndex(), 0);
    };
    View()._catButton->Clicked.Raise();
    View()._nextButton->Clicked.Raise();
    goBackToTheChoice();
    // Time enough for the dog's pedestal to vanish if going back hadn't called it back.
    Wait(1);
    EXPECT_TRUE(Selector()._dogPedestal->IsActive()) << "it was on its way out";
    EXPECT_TRUE(Selector()._catPedestal->IsActive());

    View()._catButton->Clicked.Raise();
    const auto chosen = [this]
    {
        const auto button = std::ranges::find_if(View()._colorButtons, [](const auto& each)
                                                 { return each->_active->IsActiveSelf(); });
        return (*button)->Index();
    };
    // Gives a colour from 1 to 10 that isn't the chosen one: 4 becomes 5, and 10 becomes 10 % 10 +
    // 1 = 1.
    const int color = chosen() % 10 + 1;
    Touch(View()._colorButtons, color);
    View()._nextButton->Clicked.Raise();
    const std::string suggested = View()._nameInputField->Content();
    goBackToTheChoice();
    View()._dogButton->Clicked.Raise();
    View()._nextButton->Clicked.Raise();
    EXPECT_NE(View()._nameInputField->Content(), suggested) << "a cat's";
    // A name that the player typed goes with him from the dog to the cat, unlike the suggestion
    // above, which stayed with its species.
    View()._nameInputField->SetContent("Tom");
    goBackToTheChoice();
    View()._catButton->Clicked.Raise();
    EXPECT_EQ(chosen(), color);
    View()._nextButton->Clicked.Raise();
    EXPECT_EQ(View()._nameInputField->Content(), "Tom");
    View()._nameInputField->SetContent(" Tom ");
    View()._saveButton->Clicked.Raise();
    EXPECT_FALSE(Result) << "a name can't begin with a blank";
    // A blank at the end is accepted but not kept, so the pet is called "Tom".
    View()._nameInputField->SetContent("Tom ");
    View()._saveButton->Clicked.Raise();
    ASSERT_TRUE(Result);
    EXPECT_EQ(Result->PlayerPet->name, "Tom");
    EXPECT_EQ(Result->PlayerPet->colorId, color);
    EXPECT_EQ(Reports("PetNameChanged"), 1);
}

// A listener left over from an earlier run would answer touches too. So the same view is opened
// and saved three times before a touch is counted; with leftovers, `colors` could hold 4 more than
// once.
TEST_F(PetCreators, HearEachTouchOnceHoweverOftenTheyWereOpen)
{
    Online::PlayerPet pet{.name = "Rex", .type = PetType::Dog, .patternId = 3, .colorId = 2};
    // The pet starts with colour 2 and becomes 5, 6 and 7, so each touch changes what the run
    // before had saved.
    for (int color = 5; color < 8; ++color)
    {
        Update(pet);
        EXPECT_EQ(View().PageIndex(), 1);
        EXPECT_TRUE(View()._closeButton->Owner().IsActive());
        Touch(View()._colorButtons, color);
        View()._nextButton->Clicked.Raise();
        View()._saveButton->Clicked.Raise();
        ASSERT_TRUE(Result);
        pet = Result->PlayerPet.value();
        EXPECT_EQ(pet.colorId, color);
        EXPECT_EQ(pet.name, "Rex");
    }
    Update(pet);
    std::vector<int> colors;
    const auto listener = View().ColorButtonClicked.Connect([&](int id) { colors.push_back(id); });
    Touch(View()._colorButtons, 4);
    EXPECT_THAT(colors, testing::ElementsAre(4));
    // Closing also ends the run, so there is a Result, but it carries no pet although a colour was
    // touched.
    View()._closeButton->Clicked.Raise();
    ASSERT_TRUE(Result);
    EXPECT_FALSE(Result->CreatedOrUpdated);
    EXPECT_FALSE(Result->PlayerPet);
}

TEST_F(PetCreators, SayWhatIsWrongWithANameOnlyWhenItIsToBeKept)
{
    Update({.name = "Rex", .type = PetType::Dog});
    const auto error = [this] { return View()._errorContainer->IsActiveSelf(); };
    View()._nameInputField->SetContent("R");
    EXPECT_FALSE(error());
    View()._saveButton->Clicked.Raise();
    EXPECT_TRUE(error());
    EXPECT_EQ(View()._errorText->Content, "Min. 2 letters");
    // Two characters but only one letter, so the error stays until "Ro".
    View()._nameInputField->SetContent("R!");
    EXPECT_TRUE(error());
    View()._nameInputField->SetContent("Ro");
    EXPECT_FALSE(error());
    EXPECT_FALSE(Result);

    // Closes the creator with the error showing, so that the next opening has something to clear.
    View()._nameInputField->SetContent("R");
    View()._saveButton->Clicked.Raise();
    View()._closeButton->Clicked.Raise();
    Update({.name = "Rex", .type = PetType::Dog});
    EXPECT_FALSE(error()) << "opened again";
}

} // namespace Vorsk::Shared
