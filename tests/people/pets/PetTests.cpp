/*
 * Tests pets from the choice of their skins to their clips, their walks and their pedestal. Most
 * tests get a pet from the factory on a stage with the real content, start a trigger or a
 * sequence, let time pass and read the current clip, the position or the sorting order. The rule
 * for noses is tested on a small figure made by hand, whose widths tell which skin is worn.
 */
#include "engine/base/Errors.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetSequencer.h"
#include "people/pets/PetStage.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cmath>
#include <set>
#include <string>

namespace Vorsk::Shared
{

namespace
{

using Online::PetType;

class Pets : public PetStage
{
protected:
    // Needs a type that stands for a pet: without one the factory returns null, which may not be
    // dereferenced.
    PetView& Make(PetType type) { return *Factory.GetWorldPet({.type = type, .colorId = 1}, Stage.Root()); }

    PetFactory& Factory = Services.Get<PetFactory>();
};

// A figure of a nose alone, whose pictures have widths of their own.
Engine::Asset<Engine::SkeletonData> Nose()
{
    Engine::SkeletonData data;
    data.Bones.emplace_back().Name = "Root";
    Engine::Slot& slot = data.Slots.emplace_back();
    slot.Name = "Nose";
    slot.Bone = "Root";
    slot.Picture = "Plain";
    // Each nose has a width that names its skin: 10 is the nose of colour 10, 300 that of pattern
    // 3. The plain colour skins exist without a picture, so they add no width.
    for (const auto& [name, width] : {std::pair("Color/Color_01", 0.0f),
                                      {"Color/Color_01_nose", 1.0f},
                                      {"Color/Color_10", 0.0f},
                                      {"Color/Color_10_nose", 10.0f},
                                      {"Pattern/Pattern_03_nose", 300.0f},
                                      {"Pattern/Pattern_04_nose", 400.0f}})
    {
        Engine::Skin& skin = data.Skins.emplace_back();
        skin.Name = name;
        if (width > 0)
            skin.Pictures["Nose/Plain"].Picture =
                std::make_shared<Engine::Sprite>(Engine::Sprite{.Size = {width, 1}});
    }
    // Linked only when the bones, slots and skins are all in place.
    Engine::Link(data, "nose.json");
    return std::make_shared<Engine::SkeletonData>(std::move(data));
}

} // namespace

TEST_F(Pets, WearTheNoseOfTheirPatternOrOfTheirColour)
{
    Engine::Object& object = Stage.Root().AddChild("Nose");
    auto& figure = object.Add<Engine::Skeleton>();
    figure.Data = Nose();
    auto& coat = object.Add<PetColorPattern>();
    coat.Figure = figure;
    const auto nose = [&](PetType type, int color, int pattern)
    {
        // The type comes first, because it decides which patterns have a nose of their own.
        coat.SetPetType(type);
        coat.SetColorAndPattern(color, pattern);
        const Engine::Box box = figure.Bounds();
        // A picture 300 wide measures 3 on the stage, so times 100 gives back the width. Rounding
        // takes away the small errors of the floats.
        return std::lround((box.Max.x - box.Min.x) * 100);
    };
    EXPECT_EQ(nose(PetType::Cat, 1, 3), 300);
    EXPECT_EQ(nose(PetType::Cat, 1, 4), 1) << "cats have no nose for this pattern";
    EXPECT_EQ(nose(PetType::Dog, 1, 4), 400);
    // The figure does have a nose for pattern 3, but dogs don't use it, so the nose of colour 10
    // shows.
    EXPECT_EQ(nose(PetType::Dog, 10, 3), 10);
    EXPECT_EQ(nose(PetType::Dog, 10, 5), 10) << "a nose that is missing";
    EXPECT_EQ(nose(PetType::Dog, 0, 0), 1) << "no colour is the first one";
    EXPECT_EQ(nose(PetType::Dog, 100, 4), 400) << "an unknown colour is shown as the first one";
}

TEST_F(Pets, OfEveryLookAreDifferentAndWhole)
{
    const auto hasSkin = [this](const std::string& figure, const std::string& skin)
    {
        const auto data = Assets.Get<Engine::SkeletonData>(figure);
        return std::ranges::find(data->Skins, skin, &Engine::Skin::Name) != data->Skins.end();
    };
    std::set<std::pair<std::int64_t, std::int64_t>> cats, dogs;
    // Enough draws to meet all 100 looks: if they are equally likely, a given one is missed with a
    // chance of 0.99^3000, about 8e-14.
    for (int count = 0; count < 3000; ++count)
    {
        const auto cat = Factory.CreateRandomPet(PetType::Cat);
        const auto dog = Factory.CreateRandomPet(PetType::Dog);
        cats.emplace(cat.colorId, cat.patternId);
        dogs.emplace(dog.colorId, dog.patternId);
    }
    EXPECT_EQ(cats.size(), 100);
    EXPECT_EQ(dogs.size(), 100);
    for (const auto& [looks, figure] : {std::pair(&cats, "cat"), {&dogs, "dog"}})
        for (const auto& [color, pattern] : *looks)
        {
            // Skin names have at least two digits, so 7 becomes 07 and 10 stays as it is.
            const auto name = [](const char* kind, std::int64_t id)
            { return std::string(kind) + (id < 10 ? "0" : "") + std::to_string(id); };
            EXPECT_TRUE(hasSkin(figure, name("Color/Color_", color)));
            EXPECT_TRUE(hasSkin(figure, name("Pattern/Pattern_", pattern))) << figure << pattern;
        }
}

TEST_F(Pets, AreMadeForWhoHasChosenOne)
{
    // A record without a type means that no pet was chosen, and neither kind of pet is made.
    EXPECT_EQ(Factory.GetWorldPet({}, Stage.Root()), nullptr);
    EXPECT_EQ(Factory.GetUIPet({}, Stage.Root()), nullptr);
    for (const PetType type : {PetType::Cat, PetType::Dog})
    {
        EXPECT_EQ(Make(type).PetColorPattern().PetType, type);
        EXPECT_EQ(Factory.GetUIPet({.type = type}, Stage.Root())->Get<PetColorPattern>().PetType, type);
    }
    EXPECT_EQ(Make(static_cast<PetType>(300)).PetColorPattern().PetType, PetType::Dog) << "a newer one";
}

TEST_F(Pets, PlayWhatTheyAreToldTo)
{
    PetView& pet = Make(PetType::Dog);
    PetAnimator& animator = pet.GetAnimator();
    const auto plays = [&] { return pet.GetAnimator().Figure->Current()->Name; };
    // Name must play as soon as the trigger is set, and Later once Then seconds have passed.
    struct Case
    {
        PetAnimationTrigger Trigger;
        const char* Name;
        float Then;
        const char* Later;
    };
    animator.Initialise(Switcher::ZandorModeType::Save);
    // The cases build on each other: None changes nothing, so it still finds the Celebrate of the
    // case before. Run and Scared give way to another clip, whereas Celebrate and Eat go on.
    for (const Case& each : {Case{PetAnimationTrigger::Idle, "AnxiousIdle", 5, "AnxiousIdle"},
                             {PetAnimationTrigger::WalkJump, "Run", 0.52f, "Walk"},
                             {PetAnimationTrigger::ThreatScare, "Scared", 1.52f, "AnxiousIdle"},
                             {PetAnimationTrigger::Cheer, "Celebrate", 5, "Celebrate"},
                             {PetAnimationTrigger::None, "Celebrate", 0, "Celebrate"},
                             {PetAnimationTrigger::Eat, "Eat", 5, "Eat"}})
    {
        // Set anew for each case, so that the times in the table hold at normal speed.
        animator.SetSpeed(1);
        animator.SetTrigger(each.Trigger);
        EXPECT_EQ(plays(), each.Name);
        Wait(each.Then);
        EXPECT_EQ(plays(), each.Later);
    }
    EXPECT_THROW(animator.SetTrigger(PetAnimationTrigger::MetaIdleBreaker3), Engine::ArgumentOutOfRangeError);
    EXPECT_THROW(animator.Initialise(static_cast<Switcher::ZandorModeType>(2)),
                 Engine::ArgumentOutOfRangeError);
}

TEST_F(Pets, IdleInManyWaysUntilTheyAreScared)
{
    PetView& pet = Make(PetType::Cat);
    pet.GetAnimator().TriggerRandomMetaIdle();
    std::set<std::string> idles;
    // Looks once a second, so a shorter clip may be missed; five different ones are enough.
    for (int second = 0; second < 100; ++second)
    {
        idles.insert(pet.GetAnimator().Figure->Current()->Name);
        Wait(1);
    }
    EXPECT_GE(idles.size(), 5);
    pet.GetAnimator().SetTrigger(PetAnimationTrigger::Scared);
    // Long enough for another idle clip to come up if the random ones hadn't been stopped.
    Wait(10);
    EXPECT_EQ(pet.GetAnimator().Figure->Current()->Name, "Scared");
}

TEST_F(Pets, ComeHomeAndLeaveAgain)
{
    PetView& pet = Make(PetType::Cat);
    auto& sequencer = pet.Owner().Get<PetSequencer>();
    const auto x = [&] { return pet.PetVisual().WorldPosition().x; };
    pet.Start(sequencer.PlaySavedSequence(PetType::Cat));
    // The pet begins far to the left and stands in the middle about two seconds later.
    EXPECT_LT(x(), -6);
    Wait(2.1f);
    EXPECT_FLOAT_EQ(x(), 0);
    EXPECT_EQ(pet.GetAnimator().Figure->Current()->Name, "Celebrate");
    // Gives the sequence time to end before the pet is sent away.
    Wait(10);

    for (const auto& [type, turn, end] : {std::tuple(PetType::Cat, 1.2f, 3.4f), {PetType::Dog, 1.5f, 4.0f}})
    {
        bool turns = false;
        bool isGone = false;
        const auto leave = [&, type = type]() -> Engine::Task<>
        {
            co_await sequencer.PlayLeaveSequence(type, [&] { turns = true; });
            isGone = true;
        };
        const auto leaving = leave();
        // Looks shortly before and after each moment. For the cat that is 1.15 and 1.25 s around
        // the turn at 1.2, then 3.35 and 3.45 s around the end at 3.4.
        Wait(turn - 0.05f);
        EXPECT_FALSE(turns);
        Wait(0.1f);
        EXPECT_TRUE(turns);
        Wait(end - turn - 0.1f);
        EXPECT_FALSE(isGone);
        Wait(0.1f);
        EXPECT_TRUE(isGone);
        // The distance is taken without its sign, so the side on which the pet leaves doesn't
        // matter.
        EXPECT_GT(std::abs(x()), 5) << "out of the picture";
    }
}

TEST_F(Pets, StepOnAPedestalAndLeaveItWithAnyColour)
{
    PetView& pet = Make(PetType::Cat);
    Engine::Skeleton& figure = *pet.GetAnimator().Figure;
    figure.SortingOrder = 42;
    pet.Start(pet.ActivePedestal(PedestalColor::None));
    EXPECT_EQ(figure.SortingOrder, 42);
    pet.Start(pet.ActivePedestal(PedestalColor::Blue));
    // The pet moves up by two to make room for the pedestal at 43, which is then behind the pet
    // but in front of whatever else is at 42.
    EXPECT_EQ(figure.SortingOrder, 44);
    EXPECT_EQ(pet.BluePedestal->SortingOrder, 43);
    EXPECT_TRUE(pet.BluePedestal->Owner().IsActive());
    EXPECT_FALSE(pet.RedPedestal->Owner().IsActive());
    Wait(1);
    const float height = pet.PetVisual().WorldPosition().y;
    // On a pedestal, another colour doesn't swap it but brings the pet down, so the red one stays
    // hidden.
    pet.Start(pet.ActivePedestal(PedestalColor::Red));
    EXPECT_EQ(figure.SortingOrder, 44) << "until it is off";
    Wait(1);
    EXPECT_EQ(figure.SortingOrder, 42);
    EXPECT_FALSE(pet.RedPedestal->Owner().IsActive());
    EXPECT_LT(pet.PetVisual().WorldPosition().y, height);

    // No time passes between these calls: the pet is sent up, down and up again before it has
    // moved. The two steps must not be added twice, which would give 46.
    for (const PedestalColor color : {PedestalColor::Red, PedestalColor::None, PedestalColor::Blue})
        pet.Start(pet.ActivePedestal(color));
    EXPECT_EQ(figure.SortingOrder, 44) << "it never came down";
    pet.Start(pet.ActivePedestal(PedestalColor::None));
    Wait(1);
    // The order from before the first pedestal has outlasted the interrupted moves.
    EXPECT_EQ(figure.SortingOrder, 42);
}

} // namespace Vorsk::Shared
