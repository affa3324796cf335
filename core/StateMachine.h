#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Event.h"
#include "engine/base/Record.h"

#include <map>
#include <string>
#include <utility>

namespace Vorsk::Core
{

// Nothing in the game uses this.
template <class TContext>
class State
{
public:
    virtual ~State() = default;

    virtual void Enter(TContext context) = 0;
    virtual void Update() = 0;
    virtual void Exit() = 0;
};

// One of its states is current, and the owner drives it. The states outlive the machine.
template <Engine::DescribedEnum TEnum, class TContext>
class StateMachine
{
public:
    // Raised after each change, with the new key.
    Engine::Event<TEnum> StateChanged;

    // The zero value while no state is current.
    TEnum CurrentState() const { return _currentStateKey; }

    void AddState(TEnum state, State<TContext>& stateClass)
    {
        if (!_states.emplace(state, &stateClass).second)
            throw Engine::ArgumentError("The state " + Name(state) + " has been added before", "state");
    }

    // The current state is left first; nobody is told.
    void RemoveState(TEnum state)
    {
        const auto removed = _states.find(state);
        if (removed == _states.end())
            return;
        if (removed->second == _currentState)
        {
            _currentState->Exit();
            _currentState = nullptr;
            _currentStateKey = {};
        }
        _states.erase(state);
    }

    // A change to the current state leaves it and enters it again.
    void ChangeState(TEnum state, TContext context)
    {
        const auto next = _states.find(state);
        if (next == _states.end())
            throw Engine::InvalidOperationError("Cannot transition to unknown state " + Name(state));
        if (_currentState)
            _currentState->Exit();
        _currentState = next->second;
        _currentStateKey = state;
        _currentState->Enter(std::forward<TContext>(context));
        StateChanged.Raise(state);
    }

    void Update()
    {
        if (_currentState)
            _currentState->Update();
    }

private:
    static std::string Name(TEnum state) { return std::string(Engine::EnumName(state)); }

    std::map<TEnum, State<TContext>*> _states;
    State<TContext>* _currentState = nullptr;
    TEnum _currentStateKey{};
};

} // namespace Vorsk::Core
