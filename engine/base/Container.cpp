#include "engine/base/Container.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <boost/core/demangle.hpp>

#include <algorithm>
#include <exception>
#include <string>

namespace Engine
{

namespace
{

template <class EntryPoint, class Call>
void Drive(const std::vector<EntryPoint*>& entryPoints, Call call)
{
    for (EntryPoint* entryPoint : entryPoints)
    {
        try
        {
            std::invoke(call, *entryPoint);
        }
        catch (...)
        {
            Log(LogLevel::Exception, std::current_exception());
        }
    }
}

} // namespace

Scope::Scope(Scope* parent)
    : _parent(parent)
    , _steps(parent ? parent->_steps : _ownSteps)
{
}

// The other constructor completes the object first, so that an error here still runs the destructor.
Scope::Scope(const Installer& install, Scope* parent)
    : Scope(parent)
{
    ContainerBuilder builder;
    install(builder);
    if (_parent)
        _parent->_installers.Raise(builder);

    _services = std::move(builder._services);
    for (const Detail::Service& service : _services)
    {
        if (service.Interfaces.empty())
            _found[service.Self.Type].push_back({&service, service.Self.Cast});
        for (const Detail::Exposure& exposure : service.Interfaces)
            _found[exposure.Type].push_back({&service, exposure.Cast});
    }
    for (const Detail::Service& service : _services)
        if (service.IsEntryPoint || service.Lifetime == Detail::Lifetime::Given)
            service.Enlist(Build(service), _entryPoints);
    for (const auto& callback : builder._callbacks)
        callback(*this);
}

Scope::~Scope()
{
    _tasks.End();
    while (!_objects.empty())
        _objects.pop_back();
}

void Scope::Start()
{
    Drive(_entryPoints.Startables, &IStartable::Start);
    Drive(_entryPoints.PostStartables, &IPostStartable::PostStart);
    Drive(_entryPoints.AsyncStartables,
          [this](IAsyncStartable& entryPoint) { _tasks.Start(entryPoint.StartAsync()); });
}

void Scope::Tick()
{
    Drive(_entryPoints.Tickables, &ITickable::Tick);
}

void Scope::FixedTick()
{
    Drive(_entryPoints.FixedTickables, &IFixedTickable::FixedTick);
}

void* Scope::Find(std::type_index type)
{
    for (Scope* scope = this; scope; scope = scope->_parent)
        if (const auto found = scope->_found.find(type); found != scope->_found.end())
            return scope->Provide(found->second.back(), *this);
    Fail("Not registered: ", type);
}

std::vector<void*> Scope::FindAll(std::type_index type)
{
    std::vector<Scope*> scopes;
    for (Scope* scope = this; scope; scope = scope->_parent)
        scopes.insert(scopes.begin(), scope);

    std::vector<void*> all;
    for (Scope* scope : scopes)
        if (const auto found = scope->_found.find(type); found != scope->_found.end())
            for (const Found& service : found->second)
                all.push_back(scope->Provide(service, *this));
    return all;
}

void* Scope::Provide(const Found& found, Scope& asking)
{
    Scope& owner = found.Service->Lifetime == Detail::Lifetime::Scoped ? asking : *this;
    return found.Cast(owner.Build(*found.Service));
}

void* Scope::Build(const Detail::Service& service)
{
    if (const auto built = _built.find(&service); built != _built.end())
        return built->second;

    const Step step{this, &service};
    if (std::find(_steps.begin(), _steps.end(), step) != _steps.end())
        Fail("Circular dependency: ", service.Self.Type);

    struct Building
    {
        std::vector<Step>& Steps;
        ~Building() { Steps.pop_back(); }
    };
    _steps.push_back(step);
    const Building building{_steps};

    _objects.push_back(service.Make(*this));
    return _built[&service] = _objects.back().get();
}

void Scope::Fail(const char* reason, std::type_index type)
{
    std::string message = reason;
    for (const Step& step : _steps)
        message += boost::core::demangle(step.Service->Self.Type.name()) + " > ";
    throw InvalidOperationError(message + boost::core::demangle(type.name()));
}

} // namespace Engine
