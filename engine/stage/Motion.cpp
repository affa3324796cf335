#include "engine/stage/Clip.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/Timeline.h"

#include <algorithm>
#include <set>

namespace Engine
{

namespace
{

Asset<Clip> LoadClip(const std::filesystem::path& content, const std::string& name, Assets& assets)
{
    auto clip = ReadRecordFile<Clip>(content, "clips/" + name + ".json", assets);
    std::ranges::stable_sort(clip.Events, {}, &ClipEvent::Time);
    return std::make_shared<Clip>(std::move(clip));
}

void SortParts(std::vector<TimelineTrack>& tracks)
{
    for (TimelineTrack& track : tracks)
    {
        std::ranges::stable_sort(track.Parts, {}, &TimelinePart::Start);
        SortParts(track.Tracks);
    }
}

Asset<Timeline> LoadTimeline(const std::filesystem::path& content, const std::string& name, Assets& assets)
{
    auto timeline = ReadRecordFile<Timeline>(content, "timelines/" + name + ".json", assets);
    SortParts(timeline.Tracks);
    return std::make_shared<Timeline>(std::move(timeline));
}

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
        if (!_open.insert(name).second)
            throw ContentError(fileName + " holds itself");
        struct Close
        {
            std::set<std::string>& Open;
            const std::string& Name;
            ~Close() { Open.erase(Name); }
        } close{_open, name};
        auto loaded =
            std::make_shared<Template>(ReadDataFile(_content / fileName), fileName, _components, _assets);
        if (!loaded->Mistakes.empty())
            Log(LogLevel::Error, loaded->Mistakes);
        return loaded;
    }

private:
    std::filesystem::path _content;
    const ComponentRegistry& _components;
    Assets& _assets;
    std::set<std::string> _open;
};

// Can be seen in the world and on a canvas.
Asset<Template> MakePlaceholder(Assets& assets)
{
    ComponentRegistry components;
    components.Add<Text>();
    return std::make_shared<Template>(ParseData(R"({
        "Name": "placeholder",
        "Components": {
            "Text": {
                "Content": "?",
                "Style": { "Size": 100, "Top": "#FF00FF", "Bottom": "#FF00FF", "Outline": 8 }
            }
        }
    })",
                                                "placeholder"),
                                      "placeholder", components, assets);
}

} // namespace

void AddMotion(ComponentRegistry& components)
{
    components.Add<ClipPlayer>();
    components.Add<TimelinePlayer>();
}

void AddClips(Assets& assets, const std::filesystem::path& content)
{
    assets.SetLoader<Clip>([&assets, content](const std::string& name)
                           { return LoadClip(content, name, assets); },
                           std::make_shared<Clip>());
    assets.SetLoader<Timeline>([&assets, content](const std::string& name)
                               { return LoadTimeline(content, name, assets); },
                               std::make_shared<Timeline>());
}

void AddTemplates(Assets& assets, const std::filesystem::path& content, const ComponentRegistry& components)
{
    const auto loader = std::make_shared<TemplateLoader>(content, components, assets);
    assets.SetLoader<Template>([loader](const std::string& name) { return loader->Load(name); },
                               MakePlaceholder(assets));
}

} // namespace Engine
