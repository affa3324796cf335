/*
 * Loads templates by name from JSON files under the content folder. A template may name others, so
 * loads nest: reading a file can lead through the assets back into Load. The set of open names
 * stops a template that holds itself, and tells the outermost load from those inside it. Outermost
 * templates enter a queue of limited length, while inner ones are held until the outermost load
 * ends.
 */
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"

#include <deque>
#include <set>
#include <vector>

namespace Engine
{

namespace
{

// Scenes and popups come again: so many templates stay, though nobody uses them.
constexpr std::size_t mostKept = 200;

// Templates may hold others, but never themselves.
class TemplateLoader
{
public:
    TemplateLoader(std::filesystem::path content, const ComponentRegistry& components, Assets& assets)
        : _content(std::move(content))
        , _components(components)
        , _assets(assets)
    {
    }

    Asset<Template> Load(const std::string& name)
    {
        const std::string fileName = name + ".json";
        // If A holds B and B holds A, the second load of A finds its name here. It throws before
        // Close exists, so the name stays for the outer load to erase.
        if (!_open.insert(name).second)
            throw ContentError(fileName + " holds itself");
        // Runs when reading throws as well; a name left behind would make the next load of it
        // fail.
        struct Close
        {
            TemplateLoader& Loader;
            const std::string& Name;
            ~Close()
            {
                Loader._open.erase(Name);
                if (Loader._open.empty())
                    Loader._parts.clear();
            }
        } close{*this, name};
        auto loaded =
            std::make_shared<Template>(ReadDataFile(_content / fileName), fileName, _components, _assets);
        if (!loaded->Mistakes.empty())
            Log(LogLevel::Error, loaded->Mistakes);
        // This name is still open here, so more than one means that another load waits for this
        // template.
        if (_open.size() > 1)
            _parts.push_back(loaded);
        else
            Keep(loaded);
        return loaded;
    }

private:
    void Keep(Asset<Template> loaded)
    {
        _kept.push_back(std::move(loaded));
        // Lets go of the oldest. Whoever still uses it keeps it alive.
        if (_kept.size() > mostKept)
            _kept.pop_front();
    }

    std::filesystem::path _content;
    const ComponentRegistry& _components;
    Assets& _assets;
    std::set<std::string> _open;
    // Stay until the outermost template is whole, which may hold the same one many times.
    std::vector<Asset<Template>> _parts;
    std::deque<Asset<Template>> _kept; // the latest
};

// Can be seen in the world and on a canvas.
constexpr std::string_view placeholder = R"({
    "Name": "placeholder",
    "Components": {
        "Text": {
            "Content": "?",
            "Style": { "Size": 100, "Top": "#FF00FF", "Bottom": "#FF00FF", "Outline": 8 }
        }
    }
})";

Asset<Template> MakePlaceholder(Assets& assets)
{
    ComponentRegistry components;
    components.Add<Text>();
    return std::make_shared<Template>(ParseData(placeholder, "placeholder"), "placeholder", components,
                                      assets);
}

} // namespace

void AddTemplates(Assets& assets, const std::filesystem::path& content, const ComponentRegistry& components)
{
    // The lambda shares the loader and so keeps it alive. The loader itself has mere references to
    // the components and assets, which must outlive it.
    const auto loader = std::make_shared<TemplateLoader>(content, components, assets);
    assets.SetLoader<Template>([loader](const std::string& name) { return loader->Load(name); },
                               MakePlaceholder(assets));
}

} // namespace Engine
