/*
 * Switches the lights around a bomb on and off, each ring as a whole.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Game
{

// Lights on the cells around a bomb.
class BombTileHighlighter : public Engine::Component
{
public:
    using Ring = std::vector<Engine::Ref<Engine::Object>>;

    Ring FirstRing;
    Ring SecondRing;
    Ring ThirdRing; // only two bombs reach it

    // Lights the third ring too, so for a single bomb DisableThird has to come after it, not
    // before.
    void ResetAll() const
    {
        for (const Ring* ring : {&FirstRing, &SecondRing, &ThirdRing})
            SetActive(*ring, true);
    }
    void DisableThird() const { SetActive(ThirdRing, false); }

private:
    // Every light in a ring must be set, since each one is dereferenced.
    static void SetActive(const Ring& ring, bool isActive)
    {
        for (const Engine::Ref<Engine::Object>& light : ring)
            light->SetActive(isActive);
    }
};
BOOST_DESCRIBE_STRUCT(BombTileHighlighter, (), (FirstRing, SecondRing, ThirdRing))

} // namespace Vorsk::Game
