/*
 * Aims missiles at the visual of a large obstacle and switches off the parts that hits have taken.
 */
#include "game/views/BlockGridItemView.h"

#include "engine/stage/Object.h"

#include <algorithm>

namespace Vorsk::Game
{

Engine::Vec3f BlockGridItemView::MissileTargetPos() const
{
    return ViewTransform->WorldPosition();
}

Engine::Vec3f BlockGridItemView::KeepParts(int count) const
{
    Engine::Vec3f last = ViewTransform->WorldPosition();
    // With four parts and a count of 2, parts 2 and 3 go and the place of part 3 is answered.
    // Parts that were already off don't count; if none was on, the answer is the visual's own
    // place. A negative count means 0.
    for (std::size_t part = static_cast<std::size_t>(std::max(count, 0)); part < Parts.size(); ++part)
    {
        if (Parts[part]->IsActiveSelf())
            last = Parts[part]->WorldPosition();
        Parts[part]->SetActive(false);
    }
    return last;
}

} // namespace Vorsk::Game
