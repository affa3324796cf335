#include "engine/stage/Template.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Object.h"

#include <algorithm>

namespace Engine
{

namespace
{

struct Unread
{
    const DataValue* Settings;
    Component* Target;
};

} // namespace

Template::Template()
    : _root(std::make_unique<Object>())
{
}

Template::~Template() = default;

Template::Template(const DataValue& data, const std::string& fileName, const ComponentRegistry& components,
                   Assets& assets)
    : Template()
{
    DataReader reader(fileName, assets);
    // References need the whole tree, so the settings come last.
    std::vector<Unread> unread;
    const auto addComponents = [&](const DataValue* listed, Object& object)
    {
        const auto* members = listed ? listed->As<DataValue::Members>() : nullptr;
        if (!members)
            return;
        for (const auto& [name, settings] : *members)
            if (const ComponentType* type = components.Find(name))
            {
                const auto present = std::ranges::find(object._components, type, &Component::_type);
                unread.push_back(
                    {&settings, present == object._components.end() ? &object.Add(*type) : present->get()});
            }
    };
    const auto readPlace = [&](const DataValue& value, Object& object)
    {
        const auto read = [&](const char* name, auto& field)
        {
            if (const DataValue* member = value.Find(name))
                reader.Read(*member, field);
        };
        read("Layer", object.Layer);
        read("Position", object.LocalPosition);
        read("Rotation", object.LocalRotation);
        read("Scale", object.LocalScale);
        bool isActive = object.IsActiveSelf();
        read("Active", isActive);
        object.SetActive(isActive);
    };
    const auto build = [&](const auto& self, const DataValue& value, int layer) -> std::unique_ptr<Object>
    {
        auto object = std::make_unique<Object>();
        object->Layer = layer;
        Asset<Template> variant;
        if (const DataValue* path = value.Find("Template"))
            reader.Read(*path, variant);
        if (variant)
            object = variant->Root().Copy();
        if (const DataValue* name = value.Find("Name"))
            reader.Read(*name, object->Name);
        readPlace(value, *object);
        addComponents(value.Find("Components"), *object);

        const DataValue* changes = variant ? value.Find("Changes") : nullptr;
        if (const auto* members = changes ? changes->As<DataValue::Members>() : nullptr)
            for (const auto& [path, change] : *members)
                if (Object* changed = object->FindPath(path))
                {
                    readPlace(change, *changed);
                    addComponents(&change, *changed);
                }
        const DataValue* children = value.Find("Children");
        if (const auto* list = children ? children->As<DataValue::List>() : nullptr)
            for (const DataValue& child : *list)
                object->Adopt(self(self, child, object->Layer));
        return object;
    };
    _root = build(build, data, 0);

    for (const auto& [settings, component] : unread)
    {
        reader.Base = &component->Owner();
        bool isEnabled = component->IsEnabled();
        if (const DataValue* enabled = settings->Find("Enabled"))
            reader.Read(*enabled, isEnabled);
        component->SetEnabled(isEnabled);
        component->_type->Read(reader, *settings, *component);
    }
    reader.ComplainAboutUnread(data);
    Mistakes = reader.Mistakes();
}

} // namespace Engine
