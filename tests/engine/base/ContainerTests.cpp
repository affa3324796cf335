/*
 * Builds small object graphs through Scope and checks what is built, when, from which scope and in
 * which order it is destroyed. An installer registers services with a ContainerBuilder; Get builds
 * a service from what its constructor asks for, looking in the scope first and in its parent next.
 * Several services write their coming and going into a Diary that the tests compare as a whole, so
 * the order of events is checked too. The last tests drive entry points through Start, Tick and
 * FixedTick, with a service that throws registered ahead of one that writes.
 */
#include "engine/base/Completion.h"
#include "engine/base/Container.h"
#include "engine/base/Errors.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace
{

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

using Diary = std::vector<std::string>;

struct IClock
{
    virtual ~IClock() = default;
    virtual int Hour() const = 0;
};

struct Clock final : IClock
{
    explicit Clock(int hour)
        : _hour(hour)
    {
    }
    int Hour() const override { return _hour; }

private:
    int _hour;
};

struct Settings
{
    int Volume = 7;
};

// Writes down when it comes and goes.
struct Witness
{
    Witness(Diary& diary, std::string name)
        : _diary(diary)
        , _name(std::move(name))
    {
        Write("+");
    }
    ~Witness() { Write("-"); }
    // A copy would write a "-" that no "+" had announced.
    Witness(const Witness&) = delete;

    // A longer event brings its own space: "tick " gives "tick Engineer", while "+" gives
    // "+Engineer".
    void Write(const std::string& event) { _diary.push_back(event + _name); }

private:
    Diary& _diary;
    std::string _name;
};

struct Wallet : Witness
{
    explicit Wallet(Diary& diary)
        : Witness(diary, "Wallet")
    {
    }
};

struct Shelf : Witness
{
    explicit Shelf(Diary& diary)
        : Witness(diary, "Shelf")
    {
    }
};

struct Shop : Witness
{
    // Mixes the ways to ask for something: references, a value, the scope itself, a function, a
    // list of implementations and a default argument that no registration replaces. With a clock
    // at 8 and a price of count * 100, Summary becomes 8, 7, 200, 1, 1: the fourth number counts
    // the clocks, the fifth is isOpen.
    Shop(Diary& diary, const IClock& clock, Wallet& wallet, Shelf&, Settings settings, Scope& scope,
         const std::function<int(int)>& price, std::vector<IClock*> clocks, bool isOpen = true)
        : Witness(diary, "Shop")
        , Purse(wallet)
        , Owner(scope)
        , Summary{clock.Hour(), settings.Volume, price(2), static_cast<int>(clocks.size()), isOpen}
    {
    }

    Wallet& Purse;
    Scope& Owner;
    std::vector<int> Summary;
};

// Exceptions of another type pass through and fail the calling test.
template <class Action>
std::string ErrorOf(Action action)
{
    try
    {
        action();
    }
    catch (const InvalidOperationError& error)
    {
        return error.what();
    }
    return "no error";
}

TEST(Container, FindsCollaboratorsAndDestroysInReverseOrder)
{
    // Both live outside the block because the scope refers to them, and the diary must still be
    // there for the "-" entries.
    Diary diary;
    Clock clock(8);
    {
        Scope scope(
            [&](ContainerBuilder& builder)
            {
                builder.Single<Shop>();
                builder.Single<Wallet>();
                builder.Single<Shelf>();
                builder.Single<Settings>();
                builder.Instance(diary);
                builder.Instance(clock).As<IClock>();
                builder.Factory<int(int)>([](int count) { return count * 100; });
            });
        EXPECT_THAT(diary, ElementsAre()) << "services are built when they are needed";

        Shop& shop = scope.Get<Shop>();
        EXPECT_THAT(shop.Summary, ElementsAre(8, 7, 200, 1, 1));
        EXPECT_EQ(&shop.Purse, &scope.Get<Wallet>());
        EXPECT_EQ(&shop.Owner, &scope);
    }
    // The order follows the constructor of Shop, not the registrations, where Shop comes first.
    EXPECT_THAT(diary, ElementsAre("+Wallet", "+Shelf", "+Shop", "-Shop", "-Shelf", "-Wallet"));
}

TEST(Container, AChildAnswersFirstThenItsParent)
{
    Scope parent(
        [](ContainerBuilder& builder)
        {
            builder.Instance(std::make_unique<Clock>(1)).As<IClock>();
            builder.Instance(std::make_unique<Clock>(2)).As<IClock>();
            builder.Single<Settings>();
        });
    Scope child([](ContainerBuilder& builder)
                { builder.Single<Clock>([](Scope&) { return std::make_unique<Clock>(3); }).As<IClock>(); },
                &parent);

    EXPECT_EQ(parent.Get<IClock>().Hour(), 2) << "the last registration wins";
    EXPECT_EQ(child.Get<IClock>().Hour(), 3);
    EXPECT_EQ(&child.Get<Settings>(), &parent.Get<Settings>());

    std::vector<int> hours;
    // The list starts with the parent's clocks in the order of their registration, 1 and 2, and
    // ends with the child's 3.
    for (const IClock* clock : child.All<IClock>())
        hours.push_back(clock->Hour());
    EXPECT_THAT(hours, ElementsAre(1, 2, 3));
}

TEST(Container, AScopedServiceBelongsToTheScopeThatAsks)
{
    struct Screen
    {
        Screen(Scope& scope, const IClock& clock)
            : Owner(scope)
            , Hour(clock.Hour())
        {
        }
        Scope& Owner;
        int Hour;
    };
    // Screen is registered in the parent, yet the child builds its own from what the child offers:
    // itself as the Scope and the clock 2 in place of 1.
    Scope parent(
        [](ContainerBuilder& builder)
        {
            builder.Scoped<Screen>();
            builder.Instance(std::make_unique<Clock>(1)).As<IClock>();
        });
    Scope child([](ContainerBuilder& builder) { builder.Instance(std::make_unique<Clock>(2)).As<IClock>(); },
                &parent);

    EXPECT_EQ(&child.Get<Screen>().Owner, &child);
    EXPECT_EQ(child.Get<Screen>().Hour, 2);
    EXPECT_EQ(&parent.Get<Screen>().Owner, &parent);
    EXPECT_EQ(&child.Get<Screen>(), &child.Get<Screen>());
}

TEST(Container, FillsAPlainStructOfReferences)
{
    // There is no constructor to read the needs from, so the members are filled directly, and the
    // references bind to the same objects that Get returns.
    struct Parties
    {
        const IClock& Clock;
        Settings& Volume;
        std::vector<IClock*> Clocks;
    };
    Scope scope(
        [](ContainerBuilder& builder)
        {
            builder.Single<Parties>();
            builder.Instance(std::make_unique<Clock>(8)).As<IClock>();
            builder.Single<Settings>();
        });
    const Parties& parties = scope.Get<Parties>();
    EXPECT_EQ(&parties.Clock, &scope.Get<IClock>());
    EXPECT_EQ(&parties.Volume, &scope.Get<Settings>());
    EXPECT_THAT(parties.Clocks, ElementsAre(&parties.Clock));
}

TEST(Container, HidesTheClassBehindItsInterfacesUnlessAsked)
{
    Scope hidden([](ContainerBuilder& builder)
                 { builder.Instance(std::make_unique<Clock>(1)).As<IClock>(); });
    EXPECT_THROW(hidden.Get<Clock>(), InvalidOperationError);

    Scope open([](ContainerBuilder& builder)
               { builder.Instance(std::make_unique<Clock>(1)).As<IClock>().AsSelf(); });
    // As hides the registration under the object's own class and AsSelf adds it back; both then
    // lead to one object.
    EXPECT_EQ(&open.Get<Clock>(), &open.Get<IClock>());
}

TEST(Container, AQueuedInstallerWinsWhileItsConnectionLives)
{
    const Installer scene = [](ContainerBuilder& builder)
    { builder.Instance(std::make_unique<Clock>(1)).As<IClock>(); };
    Clock record(9);
    Scope app([](ContainerBuilder&) {});
    {
        // The installer takes part in scopes made below app while this connection lives, and its
        // clock beats the one scene registers for the same new scope. After the block scene's own
        // clock, 1, answers again.
        const Connection queued =
            app.QueueInstaller([&](ContainerBuilder& builder) { builder.Instance(record).As<IClock>(); });
        EXPECT_EQ(&Scope(scene, &app).Get<IClock>(), &record);
    }
    EXPECT_EQ(Scope(scene, &app).Get<IClock>().Hour(), 1);
}

// Hen and Egg need each other, so neither can be built first; Farm puts one more link in front of
// the chain.
struct Hen;
struct Egg
{
    explicit Egg(Hen&) {}
};
struct Hen
{
    explicit Hen(Egg&) {}
};
struct Farm
{
    explicit Farm(Hen&) {}
};

TEST(Container, AnErrorNamesTheChain)
{
    Scope scope(
        [](ContainerBuilder& builder)
        {
            builder.Single<Farm>();
            builder.Single<Hen>();
        });
    EXPECT_THAT(ErrorOf([&] { scope.Get<Farm>(); }),
                testing::MatchesRegex("Not registered: .*Farm > .*Hen > .*Egg"));
    // The pattern allows no ">", so a chain left over from the failed Farm would show.
    EXPECT_THAT(ErrorOf([&] { scope.Get<Egg>(); }), testing::MatchesRegex("Not registered: [^>]*Egg"))
        << "nothing is left of the failed attempt";

    // The child has the Egg, but the Hen it needs belongs to the parent and looks there for an Egg
    // in vain. A Hen built with the child's Egg could outlive it.
    Scope child([](ContainerBuilder& builder) { builder.Single<Egg>(); }, &scope);
    EXPECT_THAT(ErrorOf([&] { child.Get<Egg>(); }), HasSubstr("Not registered"))
        << "a parent's service must not depend on a child";

    Scope circle(
        [](ContainerBuilder& builder)
        {
            builder.Single<Hen>();
            builder.Single<Egg>();
        });
    EXPECT_THAT(ErrorOf([&] { circle.Get<Hen>(); }),
                testing::MatchesRegex("Circular dependency: .*Hen > .*Egg > .*Hen"));
}

TEST(Container, AFailedScopeTakesBackWhatItBuilt)
{
    struct Starter final : Witness, IStartable
    {
        Starter(Diary& diary, Wallet&, Shelf&)
            : Witness(diary, "Starter")
        {
        }
        void Start() override {}
    };
    Diary diary;
    EXPECT_THROW(Scope(
                     [&](ContainerBuilder& builder)
                     {
                         builder.Instance(diary);
                         builder.Single<Wallet>();
                         builder.Single<Shelf>();
                         builder.Single<Starter>();
                         // Starter is an entry point, so it already exists when this callback
                         // throws. The exception leaves the constructor of Scope, and a Scope that
                         // was never finished gets no destructor call; the services must be
                         // released on the way out, newest first.
                         builder.OnBuilt([](Scope&) { throw std::runtime_error("no screen"); });
                     }),
                 std::runtime_error);
    EXPECT_THAT(diary, ElementsAre("+Wallet", "+Shelf", "+Starter", "-Starter", "-Shelf", "-Wallet"));
}

struct Engineer final : Witness, IStartable, IPostStartable, IAsyncStartable, ITickable, IFixedTickable
{
    Engineer(Diary& diary, Completion<>& whistle)
        : Witness(diary, "Engineer")
        , _whistle(whistle)
    {
    }
    void Start() override { Write("start "); }
    void PostStart() override { Write("post-start "); }
    void Tick() override { Write("tick "); }
    void FixedTick() override { Write("fixed tick "); }
    Task<> StartAsync() override
    {
        Write("begin ");
        co_await _whistle;
        Write("end ");
    }

private:
    Completion<>& _whistle;
};

// Registered ahead of Engineer, so an error that ended the round would keep Engineer's entries out
// of the diary.
struct Saboteur final : IStartable, IAsyncStartable, ITickable
{
    void Start() override { throw std::runtime_error("The start failed."); }
    void Tick() override { throw std::runtime_error("The tick failed."); }
    Task<> StartAsync() override
    {
        // The co_return below makes this function a coroutine. Without it the exception would
        // leave the call itself instead of passing through the coroutine's promise.
        throw std::runtime_error("The asynchronous start failed.");
        co_return;
    }
};

class EntryPoints : public testing::Test
{
protected:
    // Empties the diary but keeps the object, because the services refer to it.
    Diary TakeDiary() { return std::exchange(_diary, {}); }

    // The diary and the whistle stand before _scope since members are destroyed in reverse order,
    // and Engineer still writes its "-" when the scope goes.
    Diary _diary;
    Completion<> _whistle;
    std::unique_ptr<Scope> _scope = std::make_unique<Scope>(
        [this](ContainerBuilder& builder)
        {
            builder.Instance(_diary);
            builder.Instance(_whistle);
            builder.Single<Saboteur>();
            builder.Single<Engineer>();
            builder.OnBuilt([this](Scope&) { _diary.push_back("built"); });
        });
};

TEST_F(EntryPoints, AreBuiltWithTheScopeAndDrivenDespiteErrorsInOthers)
{
    // Nobody called Get: entry points are built with the scope, before the OnBuilt callback runs.
    EXPECT_THAT(TakeDiary(), ElementsAre("+Engineer", "built"));
    _scope->Start();
    EXPECT_THAT(TakeDiary(), ElementsAre("start Engineer", "post-start Engineer", "begin Engineer"));
    _scope->Tick();
    _scope->FixedTick();
    _whistle.Complete();
    EXPECT_THAT(TakeDiary(), ElementsAre("tick Engineer", "fixed tick Engineer", "end Engineer"));
}

TEST_F(EntryPoints, EndWithTheirScopeWhileTheyWait)
{
    _scope->Start();
    TakeDiary();
    _scope = nullptr;
    // The wait ended with the scope. A coroutine resumed now would write "end Engineer" through a
    // destroyed object.
    _whistle.Complete();
    EXPECT_THAT(TakeDiary(), ElementsAre("-Engineer"));
}

} // namespace
