#pragma once

#include "engine/base/Task.h"

// What a service implements to be driven by the Scope that builds it.
namespace Engine
{

struct IStartable
{
    virtual ~IStartable() = default;
    virtual void Start() = 0;
};

// After all the others of the scope have started.
struct IPostStartable
{
    virtual ~IPostStartable() = default;
    virtual void PostStart() = 0;
};

// Last of all. Nobody awaits it; it ends with the scope at the latest.
struct IAsyncStartable
{
    virtual ~IAsyncStartable() = default;
    virtual Task<> StartAsync() = 0;
};

struct ITickable
{
    virtual ~ITickable() = default;
    virtual void Tick() = 0;
};

struct IFixedTickable
{
    virtual ~IFixedTickable() = default;
    virtual void FixedTick() = 0;
};

} // namespace Engine
