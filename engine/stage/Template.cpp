/*
 * Turns the parsed data of a template file into a tree of objects, in two passes. Build makes
 * objects and components from the top down, starting from a copy where another template is named,
 * and notes each block of settings beside its component. ReadSettings then reads the blocks in the
 * order in which they were noted. The constructor runs the two in this order on one reader, which
 * gathers the mistakes of both.
 */
#include "engine/stage/Template.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Object.h"

#include <algorithm>

namespace Engine
{

// Makes the tree of a file. References need the whole of it, so the settings of components are read last.
class Template::Builder
{
public:
    Builder(DataReader& reader, const ComponentRegistry& components)
        : _reader(reader)
        , _components(components)
    {
    }

    std::unique_ptr<Object> Build(const DataValue& value, int layer)
    {
        auto object = std::make_unique<Object>();
        // Holds for an object without a template: a copy takes the place of this one, layer
        // included.
        object->Layer = layer;
        Asset<Template> variant;
        ReadMember(value, "Template", variant);
        if (variant)
            object = variant->Root().Copy();
        ReadMember(value, "Name", object->Name);
        ReadPlace(value, *object);
        if (const DataValue* components = value.Find("Components"))
            AddComponents(*components, *object);

        const DataValue* changes = variant ? value.Find("Changes") : nullptr;
        if (const auto* members = changes ? changes->As<DataValue::Members>() : nullptr)
            for (const auto& [path, change] : *members)
                if (Object* changed = object->FindPath(path))
                {
                    ReadPlace(change, *changed);
                    // A change names components right beside "Position" or "Children".
                    // AddComponents picks the names that the registry knows and passes over the
                    // others.
                    AddComponents(change, *changed);
                    AddChildren(change, *changed);
                }
        // Comes after the changes, so their paths cannot reach the children that are listed here.
        AddChildren(value, *object);
        return object;
    }

    void ReadSettings()
    {
        for (const auto& [settings, component] : _unread)
        {
            _reader.Base = &component->Owner();
            // Starts from the present state, so a copied component that was disabled stays so when
            // "Enabled" is left out.
            bool isEnabled = component->IsEnabled();
            ReadMember(*settings, "Enabled", isEnabled);
            component->SetEnabled(isEnabled);
            component->_type->Read(_reader, *settings, *component);
        }
    }

private:
    // A member that is left out leaves the field as it was. Defaults and copied values rely on
    // this.
    template <class T>
    void ReadMember(const DataValue& value, const char* name, T& field) const
    {
        if (const DataValue* member = value.Find(name))
            _reader.Read(*member, field);
    }

    void ReadPlace(const DataValue& value, Object& object) const
    {
        ReadMember(value, "Layer", object.Layer);
        ReadMember(value, "Position", object.LocalPosition);
        ReadMember(value, "Rotation", object.LocalRotation);
        ReadMember(value, "Scale", object.LocalScale);
        bool isActive = object.IsActiveSelf();
        ReadMember(value, "Active", isActive);
        object.SetActive(isActive);
    }

    void AddComponents(const DataValue& value, Object& object)
    {
        const auto* members = value.As<DataValue::Members>();
        if (!members)
            return;
        for (const auto& [name, settings] : *members)
            if (const ComponentType* type = _components.Find(name))
            {
                // A component that came with the copy is used again, so "Rect": { "SizeDelta":
                // [300, 120] } changes the Rect at hand instead of adding a second one.
                const auto present = std::ranges::find(object._components, type, &Component::_type);
                _unread.push_back(
                    {&settings, present == object._components.end() ? &object.Add(*type) : present->get()});
            }
    }

    void AddChildren(const DataValue& value, Object& object)
    {
        const DataValue* children = value.Find("Children");
        if (const auto* list = children ? children->As<DataValue::List>() : nullptr)
            for (const DataValue& child : *list)
                object.Adopt(Build(child, object.Layer));
    }

    struct Unread
    {
        // Points into the data given to the constructor, which must stay in place until
        // ReadSettings is done.
        const DataValue* Settings;
        Component* Target;
    };

    DataReader& _reader;
    const ComponentRegistry& _components;
    std::vector<Unread> _unread;
};

Template::Template(const DataValue& data, const std::string& fileName, const ComponentRegistry& components,
                   Assets& assets)
{
    DataReader reader(fileName, assets);
    Builder builder(reader, components);
    _root = builder.Build(data, 0);
    builder.ReadSettings();
    // Must follow ReadSettings, or the settings of components would count as unread. Mistakes are
    // taken after it, to have these complaints too.
    reader.ComplainAboutUnread(data);
    Mistakes = reader.Mistakes();
}

Template::~Template() = default;

} // namespace Engine
