/*
 * Lays tweens out on one timeline and plays them through a single tween that lasts as long as the
 * whole. The building calls move two marks, the start of the latest part and the end of the
 * timeline, and Play hands the parts over to that tween.
 */
#include "engine/stage/Component.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <algorithm>

namespace Engine
{

Sequence::Sequence(Referable& owner)
    : _owner(owner)
{
}

void Sequence::Add(float start, std::shared_ptr<Tween::State> part)
{
    part->IsInSequence = true;
    _lastStart = start;
    _end = std::max(_end, start + part->Delay + part->Seconds);
    _parts.push_back({start, std::move(part)});
}

Sequence& Sequence::Then(Tween tween)
{
    Add(_end, std::move(tween._state));
    return *this;
}

Sequence& Sequence::With(Tween tween)
{
    Add(_lastStart, std::move(tween._state));
    return *this;
}

Sequence& Sequence::Wait(float seconds)
{
    // The latest start stays, so With after a pause still joins the part before it.
    _end += seconds;
    return *this;
}

Sequence& Sequence::Call(std::function<void()> callback)
{
    return Then(Tweens::Of(*_owner).Add(*_owner, 0, [](float) {}).OnComplete(std::move(callback)));
}

Tween Sequence::Play()
{
    std::vector<std::shared_ptr<Tween::State>> all;
    // Has to come before the lambda below, which empties _parts.
    for (const Part& part : _parts)
        all.push_back(part.Moved);
    // Only linear progress times the end gives seconds. With parts of 2 s and 1 s and a wait of 1
    // s between them, they start at 0 and 3 and the end is 4; at progress 0.5 the second part's
    // time is -1, so it isn't advanced yet.
    Tween sequence = Tweens::Of(*_owner)
                         .Add(*_owner, _end,
                              [parts = std::move(_parts), end = _end](float progress)
                              {
                                  // What a part calls may end the others.
                                  for (const auto& [start, part] : parts)
                                      if (!part->IsPlaying)
                                          continue;
                                      else if (progress >= 1)
                                          part->Complete();
                                      else if (const float time = progress * end - start; time >= 0)
                                          part->Advance(time - part->Elapsed);
                              })
                         .Ease(Ease::Linear);
    sequence._state->Parts = std::move(all);
    return sequence;
}

} // namespace Engine
