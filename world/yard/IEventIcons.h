#pragma once

namespace Vorsk::Shared
{
class EventBarView;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// The icons of events and offers at both sides of the home screen.
class IEventIcons
{
public:
    virtual ~IEventIcons() = default;

    virtual void Show() = 0;
    virtual void Hide() = 0;
    // That of the show after the last level. None while it doesn't run.
    virtual Shared::EventBarView* EndOfContentBar() const = 0;
};

} // namespace Vorsk::World
