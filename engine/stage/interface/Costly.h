#pragma once

#include "engine/base/FrameClock.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

#include <optional>

namespace Engine
{

// Beside a button that costs something or does what can't be undone. Some people tap everything twice, and a
// finger may still mean what was there before. So only a press counts that begins when the button has been
// seen for a second, and no tap has fallen there for as long.
class Costly : public Component
{
public:
    // For so long, in this frame's touches, also after the last tap.
    bool HasBeenSeenSince(FrameClock::Duration lastTap) const;

    void OnActivate() override;
    void OnLayout() override;

private:
    bool _isDrawn = false;
    std::optional<FrameClock::Duration> _seenAt;
};
BOOST_DESCRIBE_STRUCT(Costly, (), ())

} // namespace Engine
