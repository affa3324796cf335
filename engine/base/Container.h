#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

#include <concepts>
#include <functional>
#include <list>
#include <memory>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

// Builds the services of the game and introduces them to each other.
//
//     void InstallEconomy(ContainerBuilder& builder)
//     {
//         builder.Single<LifeManager>().As<ILifeManager>();
//         builder.Single<ShopController>();
//     }
//
//     Scope world(InstallEconomy, &app);
//     world.Get<ShopController>().Open();
//
// A service names its collaborators in its constructor, ShopController(ILifeManager& lives), and the scope
// finds them there. A constructor may also ask for the Scope& itself, and for a std::vector<I*> of everything
// that is registered as I.
//
// Where the list grows long, a plain struct of references holds it. It is registered and filled like a
// service:
//
//     struct Parties
//     {
//         ILifeManager& Lives;
//         IAudioService& Audio;
//     };
//     explicit ShopController(const Parties& parties);
namespace Engine
{

class ContainerBuilder;
class Scope;

// A subsystem registers itself in one such function.
using Installer = std::function<void(ContainerBuilder&)>;

namespace Detail
{

struct EntryPoints
{
    std::vector<IStartable*> Startables;
    std::vector<IPostStartable*> PostStartables;
    std::vector<IAsyncStartable*> AsyncStartables;
    std::vector<ITickable*> Tickables;
    std::vector<IFixedTickable*> FixedTickables;
};

// A type under which an object is found, and the way from the object to it.
struct Exposure
{
    std::type_index Type;
    void* (*Cast)(void* object);
};

enum class Lifetime
{
    Single,
    Scoped,
    Given
};

using Make = std::function<std::shared_ptr<void>(Scope&)>;

struct Service
{
    Exposure Self;
    std::vector<Exposure> Interfaces;
    Detail::Make Make;
    void (*Enlist)(void* object, EntryPoints&);
    Detail::Lifetime Lifetime;
    bool IsEntryPoint;
};

template <class T, class Interface>
Exposure ExposeAs()
{
    static_assert(std::derived_from<T, Interface>);
    return {typeid(Interface),
            [](void* object) -> void* { return static_cast<Interface*>(static_cast<T*>(object)); }};
}

template <class T>
std::shared_ptr<void> Construct(Scope& scope);

} // namespace Detail

// Says under which types a service is found: under its own class, unless interfaces are named.
template <class T>
class Registration
{
public:
    explicit Registration(Detail::Service& service)
        : _service(service)
    {
    }

    template <class... Interfaces>
    Registration As()
    {
        (_service.Interfaces.push_back(Detail::ExposeAs<T, Interfaces>()), ...);
        return *this;
    }

    // Under its own class too.
    Registration AsSelf() { return As<T>(); }

private:
    Detail::Service& _service;
};

class ContainerBuilder
{
public:
    // Makes what the constructor alone doesn't tell: [](Scope& scope) { return std::make_unique<T>(...); }
    template <class T>
    using Maker = std::function<std::unique_ptr<T>(Scope&)>;

    // One object for this scope and its children, built when it is first needed; an entry point is built with
    // the scope.
    template <class T>
    Registration<T> Single()
    {
        return Add<T>(Detail::Construct<T>, Detail::Lifetime::Single);
    }

    template <class T>
    Registration<T> Single(Maker<T> make)
    {
        return Add<T>(std::move(make), Detail::Lifetime::Single);
    }

    // One object for each scope that asks.
    template <class T>
    Registration<T> Scoped()
    {
        return Add<T>(Detail::Construct<T>, Detail::Lifetime::Scoped);
    }

    template <class T>
    Registration<T> Scoped(Maker<T> make)
    {
        return Add<T>(std::move(make), Detail::Lifetime::Scoped);
    }

    // An object that lives elsewhere, for longer than the scope.
    template <class T>
    Registration<T> Instance(T& object)
    {
        return Add<T>([&object](Scope&) { return std::shared_ptr<T>(std::shared_ptr<T>(), &object); },
                      Detail::Lifetime::Given);
    }

    // An object that the scope takes over.
    template <class T>
    Registration<T> Instance(std::unique_ptr<T> object)
    {
        return Add<T>([given = std::shared_ptr<T>(std::move(object))](Scope&) mutable
                      { return std::move(given); },
                      Detail::Lifetime::Given);
    }

    // A function that finds or makes something at each call. Constructors take it as a std::function.
    template <class Signature>
    void Factory(std::function<Signature> function)
    {
        Instance(std::make_unique<std::function<Signature>>(std::move(function)));
    }

    // Called once the scope and its entry points are built, before they start.
    void OnBuilt(std::function<void(Scope&)> callback) { _callbacks.push_back(std::move(callback)); }

private:
    friend Scope;

    template <class T>
    static constexpr bool IsEntryPoint =
        std::derived_from<T, IStartable> || std::derived_from<T, IPostStartable> ||
        std::derived_from<T, IAsyncStartable> || std::derived_from<T, ITickable> ||
        std::derived_from<T, IFixedTickable>;

    template <class T>
    static void Enlist(void* object, Detail::EntryPoints& entryPoints)
    {
        const auto enlist = [object]<class Interface>(std::vector<Interface*>& list)
        {
            if constexpr (std::derived_from<T, Interface>)
                list.push_back(static_cast<T*>(object));
        };
        enlist(entryPoints.Startables);
        enlist(entryPoints.PostStartables);
        enlist(entryPoints.AsyncStartables);
        enlist(entryPoints.Tickables);
        enlist(entryPoints.FixedTickables);
    }

    template <class T>
    Registration<T> Add(Detail::Make make, Detail::Lifetime lifetime)
    {
        return Registration<T>(_services.emplace_back(Detail::Service{
            Detail::ExposeAs<T, T>(), {}, std::move(make), Enlist<T>, lifetime, IsEntryPoint<T>}));
    }

    std::list<Detail::Service> _services;
    std::vector<std::function<void(Scope&)>> _callbacks;
};

// Owns the services that it builds and destroys them in reverse order. A child finds its parent's services
// too, and ends before its parent.
class Scope
{
public:
    explicit Scope(const Installer& install, Scope* parent = nullptr);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

    // The service that was registered last as T, here or else in the nearest parent. When it or something
    // that it needs is missing, an InvalidOperationError names the chain.
    template <class T>
    T& Get()
    {
        if constexpr (std::same_as<T, Scope>)
            return *this;
        else
            return *static_cast<T*>(Find(typeid(T)));
    }

    // All that are registered as T, in order of registration, the parents' first.
    template <class T>
    std::vector<T*> All()
    {
        std::vector<T*> all;
        for (void* service : FindAll(typeid(T)))
            all.push_back(static_cast<T*>(service));
        return all;
    }

    // Runs for every child that is built while the connection lives, after the child's own installer. What it
    // registers wins.
    Connection QueueInstaller(Installer install) { return _installers.Connect(std::move(install)); }

    // These drive the entry points in order of registration. An error in one is logged and stops no other.
    void Start();
    void Tick();
    void FixedTick();

private:
    struct Found
    {
        const Detail::Service* Service;
        void* (*Cast)(void* object);
    };

    // A service on its way, and the scope that will own it.
    struct Step
    {
        const Scope* Owner;
        const Detail::Service* Service;

        bool operator==(const Step&) const = default;
    };

    explicit Scope(Scope* parent);

    void* Find(std::type_index type);
    std::vector<void*> FindAll(std::type_index type);
    void* Provide(const Found& found, Scope& asking);
    void* Build(const Detail::Service& service);
    [[noreturn]] void Fail(const char* reason, std::type_index type);

    Scope* _parent;
    std::vector<Step>& _steps; // shared with the parents, since a chain may run through several scopes
    std::vector<Step> _ownSteps;
    std::list<Detail::Service> _services;
    std::unordered_map<std::type_index, std::vector<Found>> _found;
    std::unordered_map<const Detail::Service*, void*> _built;
    std::vector<std::shared_ptr<void>> _objects; // in the order in which they were built
    Detail::EntryPoints _entryPoints;
    Event<ContainerBuilder&> _installers;
    TaskScope _tasks;
};

namespace Detail
{

// Stands for any parameter of T's constructor and turns into the service that the parameter refers to.
template <class T>
struct Collaborator
{
    Scope& From;

    template <class Other>
    requires(!std::same_as<std::remove_cv_t<Other>, T>) operator Other&() const
    {
        return From.Get<std::remove_cv_t<Other>>();
    }

    template <class Interface>
    operator std::vector<Interface*>() const
    {
        return From.All<Interface>();
    }
};

template <class T>
struct Constructed
{
    // Braces, so that collaborators are built in the order of the parameters with every compiler.
    template <class... Collaborators>
    explicit Constructed(const Collaborators&... collaborators)
        : Object{collaborators...}
    {
    }

    T Object;
};

struct AnyList
{
    template <class Interface>
    operator std::vector<Interface*>() const;
};

// A plain struct can do without its last fields, but a list at its end wants to be filled.
template <class T, class... Collaborators>
constexpr bool IsComplete =
    std::is_constructible_v<T, const Collaborators&...> &&
    !(std::is_aggregate_v<T> && std::is_constructible_v<T, const Collaborators&..., AnyList>);

// Tries constructors with more and more parameters.
template <class T, class... Collaborators>
std::shared_ptr<T> ConstructWith(Scope& scope, const Collaborators&... collaborators)
{
    static_assert(sizeof...(Collaborators) < 64, "No constructor takes only collaborators: give a maker.");
    if constexpr (IsComplete<T, Collaborators...>)
    {
        const auto constructed = std::make_shared<Constructed<T>>(collaborators...);
        return std::shared_ptr<T>(constructed, &constructed->Object);
    }
    else
    {
        return ConstructWith<T>(scope, collaborators..., Collaborator<T>{scope});
    }
}

template <class T>
std::shared_ptr<void> Construct(Scope& scope)
{
    return ConstructWith<T>(scope);
}

} // namespace Detail

} // namespace Engine
