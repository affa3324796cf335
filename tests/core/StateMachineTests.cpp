#include "core/StateMachine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace
{

using namespace Vorsk::Core;
using testing::ElementsAre;

enum class Mood
{
    None,
    Calm,
    Angry
};
BOOST_DESCRIBE_ENUM(Mood, None, Calm, Angry)

class StateMachines : public testing::Test
{
protected:
    struct LoggedState final : State<int>
    {
        LoggedState(StateMachines& test, std::string name)
            : Test(test)
            , Name(std::move(name))
        {
        }
        void Enter(int context) override { Test.Write("enter " + Name + " " + std::to_string(context)); }
        void Update() override { Test.Write("update " + Name); }
        void Exit() override { Test.Write("exit " + Name); }

        StateMachines& Test;
        std::string Name;
    };

    StateMachines()
    {
        _machine.AddState(Mood::Calm, _calm);
        _machine.AddState(Mood::Angry, _angry);
    }

    // With the state that the machine shows at that moment.
    void Write(const std::string& event)
    {
        _log.push_back(event + " @" + std::string(Engine::EnumName(_machine.CurrentState())));
    }
    std::vector<std::string> TakeLog() { return std::exchange(_log, {}); }

    std::vector<std::string> _log;
    StateMachine<Mood, int> _machine;
    LoggedState _calm{*this, "calm"};
    LoggedState _angry{*this, "angry"};
    Engine::Connection _changed = _machine.StateChanged.Connect([this](Mood) { Write("changed"); });
};

TEST_F(StateMachines, LeavesTheOldStateAndEntersTheNew)
{
    _machine.Update();
    EXPECT_EQ(_machine.CurrentState(), Mood::None);

    _machine.ChangeState(Mood::Calm, 1);
    _machine.Update();
    EXPECT_THAT(TakeLog(), ElementsAre("enter calm 1 @Calm", "changed @Calm", "update calm @Calm"));
    _machine.ChangeState(Mood::Angry, 2);
    EXPECT_THAT(TakeLog(), ElementsAre("exit calm @Calm", "enter angry 2 @Angry", "changed @Angry"));
    _machine.ChangeState(Mood::Angry, 3);
    EXPECT_THAT(TakeLog(), ElementsAre("exit angry @Angry", "enter angry 3 @Angry", "changed @Angry"));
}

TEST_F(StateMachines, RemovingTheCurrentStateLeavesNone)
{
    _machine.ChangeState(Mood::Calm, 1);
    TakeLog();
    _machine.RemoveState(Mood::Angry);
    EXPECT_THAT(TakeLog(), ElementsAre());
    _machine.RemoveState(Mood::Calm);
    _machine.Update();
    EXPECT_THAT(TakeLog(), ElementsAre("exit calm @Calm"));
    EXPECT_EQ(_machine.CurrentState(), Mood::None);
}

TEST_F(StateMachines, AFailedChangeChangesNothing)
{
    _machine.ChangeState(Mood::Calm, 1);
    TakeLog();
    _machine.RemoveState(Mood::Angry);
    try
    {
        _machine.ChangeState(Mood::Angry, 2);
        FAIL() << "there is no such state";
    }
    catch (const Engine::InvalidOperationError& error)
    {
        EXPECT_STREQ(error.what(), "Cannot transition to unknown state Angry");
    }
    EXPECT_THROW(_machine.AddState(Mood::Calm, _angry), Engine::ArgumentError);
    _machine.Update();
    EXPECT_THAT(TakeLog(), ElementsAre("update calm @Calm"));
}

} // namespace
