#pragma once

#include "engine/base/Waiting.h"

#include <boost/smart_ptr/local_shared_ptr.hpp>
#include <boost/smart_ptr/make_local_shared.hpp>

#include <coroutine>
#include <functional>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

// Something that others may listen to, or await.
//
//     _livesChanged = lives.LivesChanged().Connect([this](int count) { Show(count); });
//     const int count = co_await lives.LivesChanged();
//
// Only its owner raises and clears an event: it keeps the event to itself and hands it out as const.
//
//     const Event<int>& LivesChanged() const { return _livesChanged; }
//
// Handlers run in the order in which they were connected. A handler may connect others, disconnect any and
// clear the event: who is added waits for the next raise, and a cleared list is still served to its end. Only
// a handler whose connection is gone is never called again, since what it refers to may be gone as well. A
// task that awaits an event is a handler for one raise, and goes on inside it. Events and their connections
// stay on one thread.
namespace Engine
{

namespace Detail
{

struct Slot
{
    bool IsConnected = true;
};

} // namespace Detail

// Disconnects its handler when it dies. It may outlive the event.
class [[nodiscard]] Connection
{
public:
    Connection() = default;
    explicit Connection(boost::local_shared_ptr<Detail::Slot> slot)
        : _slot(std::move(slot))
    {
    }
    Connection(Connection&&) = default;
    Connection& operator=(Connection&& other) noexcept
    {
        std::swap(_slot, other._slot);
        other.Disconnect();
        return *this;
    }
    ~Connection() { Disconnect(); }

    void Disconnect()
    {
        if (_slot)
            _slot->IsConnected = false;
        _slot = nullptr;
    }

private:
    boost::local_shared_ptr<Detail::Slot> _slot;
};

namespace Detail
{

// The handlers of one event. A raise holds the list that it walks; a change meanwhile makes a new list.
class HandlerList
{
public:
    void Clear() { _list = nullptr; }
    bool IsEmpty() const;

protected:
    using List = std::vector<boost::local_shared_ptr<Slot>>;

    Connection Add(boost::local_shared_ptr<Slot> slot) const;

    mutable boost::local_shared_ptr<List> _list; // who listens is no part of what the owner guards
};

template <class Result, class... Args>
class Handlers : public HandlerList
{
public:
    using Handler = std::function<Result(Args...)>;

    Connection Connect(Handler handler) const
    {
        return Add(boost::make_local_shared<HandlerSlot>(std::move(handler)));
    }

protected:
    template <class Call>
    void ForEach(Call&& call) const
    {
        const boost::local_shared_ptr<List> list = _list;
        if (!list)
            return;
        for (const auto& slot : *list)
            if (slot->IsConnected)
                call(static_cast<const HandlerSlot&>(*slot).Handle);
    }

private:
    struct HandlerSlot : Slot
    {
        explicit HandlerSlot(Handler handler)
            : Handle(std::move(handler))
        {
        }
        Handler Handle;
    };
};

} // namespace Detail

template <class... Args>
class Event : public Detail::Handlers<void, Args...>
{
public:
    void Raise(Args... args)
    {
        this->ForEach([&](const auto& handler) { handler(args...); });
    }

    // What the next raise tells: nothing, a value, or a tuple.
    auto operator co_await() const { return Wait(*this); }

private:
    // The waiter may keep what it gets, so it gets a copy of what is only lent to handlers.
    template <class Arg>
    using Kept = std::conditional_t<std::is_const_v<std::remove_reference_t<Arg>>, std::decay_t<Arg>, Arg>;

    class Wait
    {
    public:
        explicit Wait(const Event& event)
            : _event(event)
        {
        }

        bool await_ready() const { return false; }

        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle)
        {
            Detail::Frame& waiting = handle.promise();
            _raised = _event.Connect(
                [this, &waiting](Args... args)
                {
                    _told.emplace(args...);
                    waiting.Resume();
                });
            waiting.StopRunning();
        }

        decltype(auto) await_resume()
        {
            if constexpr (sizeof...(Args) == 1)
                return std::tuple_element_t<0, Told>(std::get<0>(std::move(*_told)));
            else if constexpr (sizeof...(Args) > 1)
                return Told(std::move(*_told));
        }

    private:
        using Told = std::tuple<Kept<Args>...>;

        const Event& _event;
        std::optional<Told> _told;
        Connection _raised;
    };
};

// An event whose handlers answer. All are asked; the last answer counts.
template <class Signature>
class Query;

template <class Result, class... Args>
class Query<Result(Args...)> : public Detail::Handlers<Result, Args...>
{
public:
    // Nothing when nobody listens.
    std::optional<Result> Ask(Args... args)
    {
        std::optional<Result> answer;
        this->ForEach([&](const auto& handler) { answer.emplace(handler(args...)); });
        return answer;
    }
};

} // namespace Engine
