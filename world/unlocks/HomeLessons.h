#pragma once

#include "core/storage/Storage.h"
#include "levels/FeatureId.h"
#include "people/PlayerTutorialData.h"

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
}

namespace Vorsk::World
{

// What home explains once, in the level that opens it. A lesson is over when the player has seen it to its
// end: one that was cut short comes again.
class HomeLessons
{
public:
    HomeLessons(const Shared::IFeatureUnlockManager& features,
                Shared::IMutableStorage<Shared::PlayerTutorialData>& record);

    // For every visit of home, which may follow a win.
    void Begin(bool hasWon);
    bool IsDue(Shared::FeatureId lesson) const;
    void Finish(Shared::FeatureId lesson);

private:
    const Shared::IFeatureUnlockManager& _features;
    Shared::IMutableStorage<Shared::PlayerTutorialData>& _record;
};

} // namespace Vorsk::World
