#pragma once

#include "engine/base/Event.h"
#include "engine/base/Record.h"

#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Engine
{
class Object;
}

// Who listens to what. An event doesn't know its own name, so whoever asks names it.
namespace Vorsk::Developer::EventSubscriptionAnalyzer
{

struct Subscriptions
{
    std::string Owner; // the type that has the event
    std::string Event;
    std::vector<const std::type_info*> Handlers;
};

namespace Detail
{

// An event shows its handlers only to what derives from it.
template <class... Args>
struct OpenedEvent : Engine::Event<Args...>
{
    template <class Use>
    static void ForEachHandler(const Engine::Event<Args...>& event, Use use)
    {
        (event.*(&OpenedEvent::template ForEach<Use&>))(use);
    }
};

} // namespace Detail

template <class Owner, class... Args>
Subscriptions Inspect(const Owner&, std::string name, const Engine::Event<Args...>& event)
{
    Subscriptions found{Engine::FullTypeName<Owner>(), std::move(name), {}};
    Detail::OpenedEvent<Args...>::ForEachHandler(event, [&](const auto& handler)
                                                 { found.Handlers.push_back(&handler.target_type()); });
    return found;
}

// In the order of the owners' names, with the controls of a scene after them if one is given. Events without
// a handler are left out.
std::string DumpDiagnostics(std::vector<Subscriptions> events, const Engine::Object* scene = nullptr);

} // namespace Vorsk::Developer::EventSubscriptionAnalyzer
