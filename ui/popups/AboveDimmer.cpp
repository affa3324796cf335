/*
 * Fades a dimmer in and out and lifts objects above it. A lifted object becomes a child of the
 * dimmer's owner, and an entry in _dimmedTarget remembers its parent, its index and what holds its
 * place. Layout keeps it over that placeholder, and detaching undoes the move from the entry.
 * Hiding can leave the detaching to the end of the fade, so a new showing or lift first brings a
 * pending hide to its end.
 */
#include "ui/popups/AboveDimmer.h"

#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

constexpr float fadeSeconds = 0.35f;

} // namespace

Engine::Task<> AboveDimmer::WaitAsync()
{
    // The same length as fadeSeconds, 0.35 s; the two have to change together.
    co_await Clock().DelayAsync(std::chrono::milliseconds(350));
}

// What is still going out puts its targets back now, or it would take them from the next showing.
void AboveDimmer::FinishHiding()
{
    if (!Owner().IsActiveSelf())
        Engine::Tweens::Of(*dimmer).Finish(*dimmer);
}

Engine::Task<> AboveDimmer::EnableDimmer(bool isGame)
{
    if (Owner().IsActiveSelf())
        co_return;
    // Has to precede the activation, because FinishHiding acts only while the owner is inactive.
    FinishHiding();
    Owner().SetActive(true);
    dimmer->Alpha = isGame ? 1 : 0;
    if (!isGame)
        Engine::TweenValue(*dimmer, dimmer->Alpha, 1, fadeSeconds);
    co_await Run(WaitAsync());
}

Engine::Task<> AboveDimmer::DisableDimmer(bool forceDetach)
{
    Engine::Tweens::Of(*dimmer).Finish(*dimmer);
    dimmer->Alpha = 1;
    Engine::TweenValue(*dimmer, dimmer->Alpha, 0, fadeSeconds)
        .OnComplete(
            [this, forceDetach]
            {
                if (forceDetach)
                    ForceDetachAll();
            });
    // From here the owner counts as hidden though the fade isn't over, and FinishHiding goes by
    // that.
    Owner().SetActive(false);
    co_await Run(WaitAsync());
}

// Expects an object that has a parent. The placeholder takes the object's index before the object
// leaves, so the siblings keep theirs: with index 2, the placeholder becomes 2, the object slides
// to 3 and goes.
void AboveDimmer::AttachAsChild(Engine::Object& obj)
{
    FinishHiding();
    Engine::Object& parent = *obj.Parent();
    const int index = obj.SiblingIndex();
    Engine::Object& placeholder = parent.AddChild("Placeholder");
    placeholder.SetSiblingIndex(index);
    placeholder.LocalPosition = obj.LocalPosition;
    // A layout keeps the place free.
    if (const auto* area = obj.Find<Engine::Rect>())
    {
        auto& place = placeholder.Add<Engine::Rect>();
        place.AnchorMin = area->AnchorMin;
        place.AnchorMax = area->AnchorMax;
        place.Pivot = area->Pivot;
        place.SizeDelta = area->SizeDelta;
    }
    obj.SetParent(Owner(), Engine::Keep::World);
    _dimmedTarget.push_back({false, obj, parent, index, placeholder});
}

Engine::Object& AboveDimmer::DuplicateAttachAsChild(Engine::Object& target)
{
    FinishHiding();
    Engine::Object& parent = *target.Parent();
    const int index = target.SiblingIndex();
    // Here the copy is the placeholder, and the original goes up.
    Engine::Object& copy = Stage().Instantiate(target, parent);
    copy.SetSiblingIndex(index);
    target.SetParent(Owner(), Engine::Keep::World);
    _dimmedTarget.push_back({true, target, parent, index, copy});
    return copy;
}

void AboveDimmer::Detach(Engine::Object& obj)
{
    const auto found = std::ranges::find_if(_dimmedTarget, [&](const DimmerTarget& lifted)
                                            { return lifted.Target == &obj || lifted.Placeholder == &obj; });
    if (found == _dimmedTarget.end())
        return;
    // Copied out first, since erasing ends the life of the element that was found.
    const DimmerTarget lifted = *found;
    _dimmedTarget.erase(found);
    PutBack(lifted);
}

void AboveDimmer::ForceDetachAll()
{
    // The list is emptied before anything is put back, and the newest lift is undone first.
    for (auto all = std::exchange(_dimmedTarget, {}); !all.empty(); all.pop_back())
        PutBack(all.back());
}

// Its place may move meanwhile: a bar slides, or the screen gets another shape.
void AboveDimmer::Follow(const DimmerTarget& lifted)
{
    if (lifted.Target && lifted.Placeholder)
        lifted.Target->SetWorldPosition(lifted.Placeholder->WorldPosition());
}

void AboveDimmer::OnLayout()
{
    std::ranges::for_each(_dimmedTarget, Follow);
}

void AboveDimmer::PutBack(const DimmerTarget& lifted)
{
    // The last position is taken while the placeholder still exists, and Keep::World below carries
    // it over to the parent.
    Follow(lifted);
    if (lifted.Placeholder)
        lifted.Placeholder->Destroy();
    if (!lifted.Target)
        return;
    // Its screen may have gone meanwhile, and would have taken it along.
    if (!lifted.Parent)
    {
        lifted.Target->Destroy();
        return;
    }
    lifted.Target->SetParent(*lifted.Parent, Engine::Keep::World);
    lifted.Target->SetSiblingIndex(lifted.ChildIndex);
}

} // namespace Vorsk::Shared
