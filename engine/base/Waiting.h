#pragma once

#include <coroutine>

// What tasks and the things they wait for share: the frame's place in the tree of waiting tasks, and lists of
// waiters that live in the waiting frames themselves, so that waiting allocates nothing and a frame that is
// destroyed leaves every list by itself.
namespace Engine::Detail
{

// A link of a circular list; a list is a link that stands for its own end.
struct Link
{
    Link() = default;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    ~Link() { Unlink(); }

    bool IsLinked() const { return _next != this; }
    Link* Next() const { return _next; }
    Link* Previous() const { return _previous; }

    void Unlink()
    {
        _previous->_next = _next;
        _next->_previous = _previous;
        _previous = _next = this;
    }

    void InsertBefore(Link& place)
    {
        _previous = place._previous;
        _next = &place;
        _previous->_next = this;
        place._previous = this;
    }

    // Takes the links of another list.
    void TakeAll(Link& other)
    {
        if (!other.IsLinked())
            return;
        _previous = other._previous;
        _next = other._next;
        _previous->_next = this;
        _next->_previous = this;
        other._previous = other._next = &other;
    }

private:
    Link* _previous = this;
    Link* _next = this;
};

// Tasks of this thread that have not come to their first wait yet, so that nobody owns them.
inline constinit thread_local int FirstRuns = 0;

// The part of a task's frame that does not depend on its result.
struct Frame : Link
{
    std::coroutine_handle<> Handle;
    Frame* Parent = nullptr;  // the task that waits for this one
    Frame* Awaited = nullptr; // the task that this one waits for
    Frame* Abandoned = nullptr;
    bool IsRunning = true;
    bool IsInFirstRun = true;
    bool IsOwnedByScope = false;
    bool HasLostAwaited = false; // what it waited for was destroyed

    Frame() { ++FirstRuns; }

    ~Frame()
    {
        if (!Parent)
            return;
        Parent->Awaited = nullptr;
        Parent->HasLostAwaited = true;
    }

    void Resume()
    {
        IsRunning = true;
        Handle.resume();
    }

    // To be called before the frame stops running. True when its owner has gone meanwhile: then the frame no
    // longer exists, and the caller must not touch anything in it.
    bool StopRunning()
    {
        EndRun();
        if (!Abandoned)
            return false;
        Abandoned->DestroyAndTell();
        return true;
    }

    void EndRun()
    {
        IsRunning = false;
        FirstRuns -= IsInFirstRun;
        IsInFirstRun = false;
    }

    // Destroys the frame with everything that it waits for. Code that runs right now in one of these frames
    // goes on to its next wait first: a flow may end the scene that it belongs to.
    void Abandon()
    {
        Frame* innermost = this;
        while (innermost->Awaited && !innermost->Awaited->IsOwnedByScope)
            innermost = innermost->Awaited;
        if (innermost->IsRunning)
            innermost->Abandoned = this;
        else
            Handle.destroy();
    }

    // Who waits for the work of a scope is lined up before the work is destroyed, and told afterwards.
    void LineUpParent(Link& told)
    {
        if (IsOwnedByScope && Parent)
            Parent->InsertBefore(told);
    }
    static void Tell(Link& told);
    void DestroyAndTell();
};

struct Waiter : Link
{
    Frame* Waiting = nullptr;
    void* Outcome = nullptr;
};

// Resumes the waiters of a list in the order in which they began to wait. The list may be destroyed
// meanwhile, and those who begin to wait meanwhile are left for the next time.
inline void ResumeAll(Link& waiters, void* outcome)
{
    Link now;
    now.TakeAll(waiters);
    while (now.IsLinked())
    {
        auto& waiter = static_cast<Waiter&>(*now.Next());
        waiter.Unlink();
        waiter.Outcome = outcome;
        waiter.Waiting->Resume();
    }
}

} // namespace Engine::Detail
