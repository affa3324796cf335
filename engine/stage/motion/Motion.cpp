/*
 * Registers the clip and timeline players and gives the assets a loader for the data of each. A
 * loader reads a record from its JSON file, sorts what it holds by time and hands it out as a
 * shared asset. So files may list events and parts in any order.
 */
#include "engine/stage/motion/Motion.h"

#include "engine/stage/ComponentType.h"
#include "engine/stage/DataReader.h"
#include "engine/stage/motion/Clip.h"
#include "engine/stage/motion/Timeline.h"

#include <algorithm>

namespace Engine
{

namespace
{

Asset<Clip> LoadClip(const std::filesystem::path& content, const std::string& name, Assets& assets)
{
    auto clip = ReadRecordFile<Clip>(content, "clips/" + name + ".json", assets);
    // Stable, so that events of the same time keep their order from the file.
    std::ranges::stable_sort(clip.Events, {}, &ClipEvent::Time);
    return std::make_shared<Clip>(std::move(clip));
}

// Goes down into the tracks inside tracks, since each has parts of its own to sort.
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

} // namespace Engine
