#include "world/unlocks/HomeLessons.h"

#include "levels/FeatureUnlockManager.h"

#include <algorithm>
#include <vector>

namespace Vorsk::World
{

using Shared::FeatureId;

HomeLessons::HomeLessons(const Shared::IFeatureUnlockManager& features,
                         Shared::IMutableStorage<Shared::PlayerTutorialData>& record)
    : _features(features)
    , _record(record)
{
    Shared::LoadOrReset(_record);
}

// Whoever comes for the first time with features that are open already has had their lessons: on another
// phone, or from a version that didn't note them.
void HomeLessons::Begin(bool hasWon)
{
    std::optional<std::vector<FeatureId>>& finished = _record.Data().finishedLessons;
    if (finished)
        return;
    finished.emplace();
    for (const FeatureId lesson :
         {FeatureId::FirstRescue, FeatureId::NurtureEvent, FeatureId::FirstFeeding, FeatureId::DailyMissions})
        if (_features.HasUnlocked(lesson, hasWon))
            finished->push_back(lesson);
    _record.Save();
}

bool HomeLessons::IsDue(FeatureId lesson) const
{
    const auto& finished = _record.Data().finishedLessons;
    return finished && std::ranges::count(*finished, lesson) == 0 && _features.UnlocksAtCurrentLevel(lesson);
}

void HomeLessons::Finish(FeatureId lesson)
{
    if (!IsDue(lesson))
        return;
    _record.Data().finishedLessons->push_back(lesson);
    _record.Save();
}

} // namespace Vorsk::World
