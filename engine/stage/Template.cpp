#include "engine/stage/Template.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/Object.h"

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
    const auto build = [&](const auto& self, const DataValue& value, Object& object) -> void
    {
        const auto read = [&](const char* name, auto& field)
        {
            if (const DataValue* member = value.Find(name))
                reader.Read(*member, field);
        };
        read("Name", object.Name);
        read("Layer", object.Layer);
        read("Position", object.LocalPosition);
        read("Rotation", object.LocalRotation);
        read("Scale", object.LocalScale);
        bool isActive = true;
        read("Active", isActive);
        object.SetActive(isActive);

        const DataValue* listed = value.Find("Components");
        if (const auto* members = listed ? listed->As<DataValue::Members>() : nullptr)
            for (const auto& [name, settings] : *members)
                if (const ComponentType* type = components.Find(name))
                    unread.push_back({&settings, &object.Add(*type)});

        const DataValue* children = value.Find("Children");
        if (const auto* list = children ? children->As<DataValue::List>() : nullptr)
            for (const DataValue& child : *list)
                self(self, child, object.AddChild({}));
    };
    build(build, data, *_root);

    for (const auto& [settings, component] : unread)
    {
        reader.Base = &component->Owner();
        bool isEnabled = true;
        if (const DataValue* enabled = settings->Find("Enabled"))
            reader.Read(*enabled, isEnabled);
        component->SetEnabled(isEnabled);
        component->_type->Read(reader, *settings, *component);
    }
    reader.ComplainAboutUnread(data);
    Mistakes = reader.Mistakes();
}

void AddTemplates(Assets& assets, const std::filesystem::path& content, const ComponentRegistry& components)
{
    assets.SetLoader<Template>(
        [&assets, &components, folder = content / "templates"](const std::string& name)
        {
            const std::string file = name + ".json";
            auto loaded = std::make_shared<Template>(ReadDataFile(folder / file), "templates/" + file,
                                                     components, assets);
            if (!loaded->Mistakes.empty())
                Log(LogLevel::Error, loaded->Mistakes);
            return loaded;
        },
        nullptr);
}

} // namespace Engine
