/*
 * Describes a class of components by a table of plain function pointers, so that components can be
 * made, filled, copied and changed by code that doesn't know their classes. DescribeComponent
 * derives the table at compile time from the described fields, a Construct or Inject method and
 * the overridden calls of the frame. ComponentTypeOf holds the table, and ComponentRegistry finds
 * it by the name of the class. The functions cast without a check, so a table may only be used
 * with components of its own class.
 */
#pragma once

#include "engine/base/Container.h"
#include "engine/base/Record.h"
#include "engine/stage/Component.h"
#include "engine/stage/DataReader.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace Engine
{

struct Sprite;

// A setting that a clip can change: a number, a switch or a picture.
using Changeable = std::variant<std::monostate, float*, int*, bool*, Asset<Sprite>*>;

// What the stage knows about a class of components.
struct ComponentType
{
    const int* Number; // from 0 on, another one for each class
    std::unique_ptr<Component> (*Make)();
    void (*Inject)(Component& component, Scope& services); // none when it asks for no services
    void (*Copy)(const Component& from, Component& to);
    void (*Read)(const DataReader& reader, const DataValue& settings, Component& component);
    // The setting at a path of names: "Tint.a".
    Changeable (*FindSetting)(Component& component, std::string_view path);
    bool Phases[PhaseCount];
};

namespace Detail
{

template <class T, class Parameter>
using CollaboratorFor = Collaborator<T>;

// Each argument starts as a Collaborator and is converted to the parameter's type, so the
// signature alone says what the method receives. Class is deduced apart from T, since an inherited
// method belongs to the base that declares it.
template <class T, class Class, class... Parameters>
void CallWithServices(T& component, void (Class::*method)(Parameters...), Scope& services)
{
    (component.*method)(CollaboratorFor<T, Parameters>{services}...);
}

template <class T>
constexpr bool AsksForServices = requires
{
    &T::Construct;
}
|| requires
{
    &T::Inject;
};

template <class T>
void Inject(Component& component, Scope& services)
{
    if constexpr (requires { &T::Construct; })
        CallWithServices(static_cast<T&>(component), &T::Construct, services);
    if constexpr (requires { &T::Inject; })
        CallWithServices(static_cast<T&>(component), &T::Inject, services);
}

// Takes over a setting; references inside the copied tree lead to their counterparts in the copy.
template <class T>
void CopySetting(const T& from, T& to)
{
    // Asked before all other cases, so that a type with its own InCopy is never copied by plain
    // assignment.
    if constexpr (requires { from.InCopy(); })
        to = from.InCopy();
    else if constexpr (DescribedRecord<T>)
        boost::mp11::mp_for_each<FieldsOf<T>>([&](auto field)
                                              { CopySetting(from.*field.pointer, to.*field.pointer); });
    else if constexpr (MapLike<T>)
    {
        // The assignment brings over the keys, but references within the values still lead into
        // the source; the pass over the entries redirects them.
        to = from;
        for (auto& entry : to)
            CopySetting(from.find(entry.first)->second, entry.second);
    }
    else if constexpr (ListLike<T>)
    {
        to = from;
        if constexpr (std::is_class_v<typename T::value_type>)
            for (std::size_t index = 0; index < from.size(); ++index)
                CopySetting(from[index], to[index]);
    }
    else
        to = from;
}

template <DescribedRecord T>
Changeable FindSetting(T& record, std::string_view path)
{
    // "Tint.a" splits into "Tint" and "a". "Speed" has no dot, so size() + 1 is 6, past its 5
    // characters; min makes that 5, and the rest is empty where substr would throw.
    const std::string_view name = path.substr(0, path.find('.'));
    const std::string_view rest = path.substr(std::min(path.size(), name.size() + 1));
    Changeable found;
    boost::mp11::mp_for_each<FieldsOf<T>>(
        [&](auto field)
        {
            using Field = std::remove_cvref_t<decltype(record.*field.pointer)>;
            if (name != field.name)
                return;
            // The path must end exactly here: with names left over, nothing is found. A path that
            // stops at a record, such as "Tint", goes on with an empty name, which matches no
            // field, and gives monostate.
            if constexpr (boost::mp11::mp_contains<Changeable, Field*>::value)
            {
                if (rest.empty())
                    found = &(record.*field.pointer);
            }
            else if constexpr (DescribedRecord<Field>)
                found = FindSetting(record.*field.pointer, rest);
        });
    return found;
}

inline int ComponentTypeCount = 0;
// Counted up while static variables are initialized, in no fixed order, so a number is no lasting
// identity to be stored in files. The table is a compile-time constant and can therefore hold only
// the number's address, not its value.
template <class T>
inline const int ComponentTypeNumber = ComponentTypeCount++;

template <class T>
constexpr ComponentType DescribeComponent()
{
    static_assert(DescribedRecord<T>, "Describe the component's settings: BOOST_DESCRIBE_STRUCT(T, (), ())");
    ComponentType type{};
    type.Number = &ComponentTypeNumber<T>;
    type.Make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    if constexpr (AsksForServices<T>)
        type.Inject = Inject<T>;
    type.Copy = [](const Component& from, Component& to)
    { CopySetting(static_cast<const T&>(from), static_cast<T&>(to)); };
    type.Read = [](const DataReader& reader, const DataValue& settings, Component& component)
    { reader.ReadFields(settings, static_cast<T&>(component)); };
    type.FindSetting = [](Component& component, std::string_view path)
    { return FindSetting(static_cast<T&>(component), path); };

    // &T::OnInput keeps the type of a member of Component unless T or a class between them
    // declares it, so differing types mean an override.
    const auto overrides = [](auto own, auto base) { return !std::is_same_v<decltype(own), decltype(base)>; };
    type.Phases[int(Phase::Input)] = overrides(&T::OnInput, &Component::OnInput);
    type.Phases[int(Phase::FixedUpdate)] = overrides(&T::OnFixedUpdate, &Component::OnFixedUpdate);
    type.Phases[int(Phase::Update)] = overrides(&T::OnUpdate, &Component::OnUpdate);
    type.Phases[int(Phase::Animate)] = overrides(&T::OnAnimate, &Component::OnAnimate);
    type.Phases[int(Phase::LateUpdate)] = overrides(&T::OnLateUpdate, &Component::OnLateUpdate);
    type.Phases[int(Phase::Layout)] = overrides(&T::OnLayout, &Component::OnLayout);
    return type;
}

} // namespace Detail

// Inline, so that the whole program shares one table for a class and pointers to it can be
// compared.
template <class T>
inline constexpr ComponentType ComponentTypeOf = Detail::DescribeComponent<T>();

// The components that templates may name. The application owns it; each subsystem adds its own in one
// function.
class ComponentRegistry
{
public:
    template <class T>
    void Add()
    {
        _types[TypeName<T>()] = &ComponentTypeOf<T>;
    }

    // None when nothing is registered under the name.
    const ComponentType* Find(const std::string& name) const
    {
        const auto found = _types.find(name);
        return found == _types.end() ? nullptr : found->second;
    }

private:
    std::map<std::string, const ComponentType*> _types;
};

} // namespace Engine
