/*
 * Plays the food bowl on a bare stage and checks its animations, its guests and how it is tapped
 * and skipped. The fixture makes one bowl, and the tests use it again for case after case:
 * SetupNurture sets the guest and the portions before and after, PlayNurture starts the change and
 * returns what tells when it has been seen, and Wait moves time on in between.
 */
#include "events/nurture/NurtureBowlView.h"
#include "events/nurture/Registration.h"
#include "people/KnownPlayers.h"
#include "people/pets/PetClick.h"
#include "people/pets/PetStage.h"

#include <gtest/gtest.h>

#include <string>

namespace Vorsk::Shared
{

class Bowl : public PetStage
{
protected:
    Bowl()
    {
        AddNurtureViews(Components);
        View = &Stage.Instantiate(Assets.Get<Engine::Template>("home/NurtureBowl"), Stage.Root())
                    .Get<NurtureBowlView>();
        Wait(0.1f);
    }

    std::string Shown() const { return View->bowlSkeletonAnimation->Current()->Name; }
    std::string Plays(const PetView& pet) const { return pet.Animator->Figure->Current()->Name; }

    NurtureBowlView* View;
};

TEST_F(Bowl, GoesFromOneNumberOfPortionsToTheNext)
{
    struct Case
    {
        int Before, After;
        const char* Change;
        float Seconds; // until it has been seen
        const char* Then;
    };
    // From 0 to 3 the bowl plays "Fill 3" and rests at "Hold 3" 1.9 seconds after the start. From
    // 2 to 2 there is nothing to see, so the play is already done at the first look; that is what
    // 0 seconds stands for.
    for (const Case& each : {Case{0, 3, "Fill 3", 1.8f, "Hold 3"},
                             {3, 2, "Eat 3", 3, "Hold 2"},
                             {2, 2, "Hold 2", 0, "Hold 2"},
                             {2, 1, "Eat 2", 3, "Hold 1"},
                             {1, 0, "Eat 1", 3, "Empty"}})
    {
        View->SetupNurture(KnownPlayers::Profile(2), each.Before, each.After);
        const auto seen = View->PlayNurture(nullptr);
        Wait(0.1f);
        EXPECT_EQ(Shown(), each.Change);
        EXPECT_EQ(seen.IsDone(), each.Seconds == 0);
        Wait(each.Seconds);
        EXPECT_TRUE(seen.IsDone());
        EXPECT_EQ(Shown(), each.Then);
        EXPECT_EQ(View->IsZeroState(), each.After == 0);
        Wait(20);
        EXPECT_EQ(Shown(), each.Then) << "it waits for the next level";
    }
    // No case goes above 3 portions; 4 is refused already by SetupNurture, before anything plays.
    EXPECT_THROW(View->SetupNurture(KnownPlayers::Profile(2), 4, 4), Engine::ArgumentOutOfRangeError);
}

TEST_F(Bowl, ServesTheRightGuest)
{
    std::vector<std::int64_t> touched;
    const auto clicked =
        View->OnPetClicked.Connect([&](std::int64_t id, PetView&) { touched.push_back(id); });
    for (const std::int64_t id : {2, 4, 3})
    {
        View->SetupNurture(KnownPlayers::Profile(id), 2, 1);
        // Lent to the play by address, so it is declared first and lives until the play has ended.
        Engine::Completion<> skip;
        const auto seen = View->PlayNurture(&skip);
        Wait(0.1f);
        // Guests 2 and 4 bring the dog to the bowl and guest 3 the cat; the other view has to be
        // inactive.
        EXPECT_EQ(View->dogView->Owner().IsActive(), id != 3);
        EXPECT_EQ(View->catView->Owner().IsActive(), id == 3);
        EXPECT_EQ(Plays(View->Guest()), "Eat");
        // A tap on the guest reports his id but does not cut the meal short. The skip does, within
        // the next 0.02 seconds.
        View->Guest().Owner().Get<PetClick>().OnPointerUp({});
        EXPECT_FALSE(seen.IsDone());
        skip.Complete();
        Wait(0.02f);
        EXPECT_TRUE(seen.IsDone());
    }
    EXPECT_EQ(touched, (std::vector<std::int64_t>{2, 4, 3}));
}

} // namespace Vorsk::Shared
