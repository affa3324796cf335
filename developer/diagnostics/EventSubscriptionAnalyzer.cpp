/*
 * Writes a text report of which handlers are connected to which events. The caller brings the
 * events it has already inspected, and if a scene is given, its buttons, toggles and input fields
 * are inspected and added. Each handler's type name is then taken apart to tell the function that
 * connected it.
 */
#include "developer/diagnostics/EventSubscriptionAnalyzer.h"

#include "engine/stage/Object.h"
#include "engine/stage/interface/Controls.h"
#include "engine/stage/interface/InputField.h"

#include <boost/core/demangle.hpp>

#include <algorithm>
#include <sstream>

namespace Vorsk::Developer::EventSubscriptionAnalyzer
{

namespace
{

struct HandlerName
{
    std::string Method;
    std::string Target;
};

// A handler is a lambda, whose type says where it was written: "Vorsk::Shop::Open(int)::{lambda(int)#1}".
HandlerName NameOf(const std::type_info& handler)
{
    std::string place = boost::core::demangle(handler.name());
    // The example becomes "Vorsk::Shop::Open(int)" here and "Vorsk::Shop::Open" in the next step,
    // and is then split into "Open" and "Vorsk::Shop". A name without the searched text stays
    // whole, since substr up to npos takes everything.
    place = place.substr(0, place.find("::{lambda"));
    place = place.substr(0, place.find('('));
    const std::size_t method = place.rfind("::");
    return method == place.npos ? HandlerName{place, ""}
                                : HandlerName{place.substr(method + 2), place.substr(0, method)};
}

// Of all controls below the object, which come in the order of their names.
void InspectControls(const Engine::Object& scene, std::vector<Subscriptions>& events)
{
    auto buttons = scene.AllInTree<Engine::Button>();
    // Being stable, the sort leaves buttons of the same name in the order in which they were
    // found.
    std::ranges::stable_sort(buttons, {}, [](const Engine::Button* button) { return button->Owner().Name; });
    for (const Engine::Button* button : buttons)
        events.push_back(Inspect(*button, button->Owner().Name + ".Clicked", button->Clicked));
    for (const Engine::Toggle* toggle : scene.AllInTree<Engine::Toggle>())
        events.push_back(Inspect(*toggle, toggle->Owner().Name + ".Changed", toggle->Changed));
    for (const Engine::InputField* field : scene.AllInTree<Engine::InputField>())
        events.push_back(Inspect(*field, field->Owner().Name + ".Changed", field->Changed));
}

} // namespace

std::string DumpDiagnostics(std::vector<Subscriptions> events, const Engine::Object* scene)
{
    // Sorted before the controls are added, so that these stay at the end.
    std::ranges::stable_sort(events, {}, &Subscriptions::Owner);
    if (scene)
        InspectControls(*scene, events);
    std::ostringstream report;
    for (const Subscriptions& event : events)
    {
        if (event.Handlers.empty())
            continue;
        // For a control, Event already begins with the name of its object, as in "Play.Clicked".
        report << "Event: " << event.Owner << "." << event.Event << " has " << event.Handlers.size()
               << " handler(s).\n";
        for (const std::type_info* handler : event.Handlers)
        {
            const auto [method, target] = NameOf(*handler);
            report << "\tHandler Method: " << method << ", Target: " << target << "\n";
        }
    }
    return report.str();
}

} // namespace Vorsk::Developer::EventSubscriptionAnalyzer
