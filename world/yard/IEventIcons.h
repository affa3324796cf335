#pragma once

#include "levels/FeatureId.h"

namespace Vorsk::Shared
{
class BaseEventIconView;
}

namespace Vorsk::World
{

// The icons of events and offers in their columns beside the yard.
class IEventIcons
{
public:
    virtual ~IEventIcons() = default;

    virtual void Show() = 0;
    virtual void Hide() = 0;
    // None while the event doesn't run.
    virtual Shared::BaseEventIconView* GetEventIconView(Shared::FeatureId id) const = 0;
};

} // namespace Vorsk::World
