/*
 * Plays animations on a figure of bones and slots and draws the pictures that its skins put there.
 * Prepare takes over new Data. Play and Queue make entries; OnAnimate moves the current one on,
 * raises its events and lets waiting ones follow. Pose works out bones, slots and places from
 * _shown, anew for each use, and the helpers that read them need it first. _current is what plays,
 * _shown what is seen; after Stop only the second is left. Handlers may play something else, so
 * the state is settled before they are called and checked again afterwards.
 */
#include "engine/stage/motion/Skeleton.h"

#include "engine/base/Completion.h"
#include "engine/base/Errors.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <algorithm>
#include <cmath>

namespace Engine
{

namespace
{

Affine FlatPose(Vec2f position, float degrees, Vec2f scale)
{
    return Affine::Pose({position.x, position.y, 0}, {0, 0, degrees}, {scale.x, scale.y, 1});
}

} // namespace

float TrackEntry::Round() const
{
    return Loops ? Duration - _animation->RepeatFrom : 0;
}

// Counts the rounds that are over; the first includes the part before RepeatFrom. With Duration 3
// and RepeatFrom 1 a round lasts 2: at time 6, floor(5 / 2) = 2 are over, and the animation stands
// at 6 - 2 * 2 = 2.
float TrackEntry::RoundsAt(float time) const
{
    const float round = Round();
    return round > 0 ? std::floor(std::max(time - _animation->RepeatFrom, 0.0f) / round) : 0;
}

void Skeleton::Prepare()
{
    if (_built == Data)
        return;
    // Set first: SetSkins and Play below call Prepare again, which returns at once when this
    // matches.
    _built = Data;
    // The old entries point into the animations of the old data, so none of them may be posed or
    // blended from.
    _current = _shown = nullptr;
    _blendTime = 0;
    _waiting.clear();
    SetSkins({&Skin, 1});
    if (!Animation.empty())
        Play(Animation, true);
}

std::shared_ptr<TrackEntry> Skeleton::MakeEntry(const std::string& animation, bool loops) const
{
    if (!_built)
        throw InvalidOperationError("\"" + Owner().Name + "\" has no figure to play \"" + animation + "\".");
    const auto found = std::ranges::find(_built->Animations, animation, &SkeletonAnimation::Name);
    if (found == _built->Animations.end())
        throw InvalidOperationError("The figure \"" + _built->Name + "\" has no animation \"" + animation +
                                    "\".");
    auto entry = std::make_shared<TrackEntry>();
    entry->Name = animation;
    entry->Loops = loops;
    entry->Duration = found->Seconds;
    entry->_animation = &*found;
    return entry;
}

std::shared_ptr<TrackEntry> Skeleton::Play(const std::string& animation, bool loops)
{
    Prepare();
    // Made before the entries are touched: an unknown name throws and leaves what plays as it is.
    auto entry = MakeEntry(animation, loops);
    _waiting.clear();
    BlendInto(entry);
    End(std::exchange(_current, entry));
    return entry;
}

std::shared_ptr<TrackEntry> Skeleton::Queue(const std::string& animation, bool loops, float delay)
{
    Prepare();
    if (!_current)
        return Play(animation, loops);
    auto entry = MakeEntry(animation, loops);
    const TrackEntry& before = _waiting.empty() ? *_current : *_waiting.back();
    // The end of the round that the entry before is in, by its own time: with Duration 3 and
    // RepeatFrom 1, at time 6, it is 3 + 2 * 2 = 7. A delay of -0.5 then starts at 6.5. A positive
    // delay counts from the start of that entry instead.
    const float end = before.Duration + before.RoundsAt(before.Time) * before.Round();
    entry->_start = delay > 0 ? delay : end + delay;
    _waiting.push_back(entry);
    return entry;
}

void Skeleton::BlendInto(std::shared_ptr<TrackEntry> entry)
{
    if (_shown && _built->BlendSeconds > 0)
    {
        // Takes the pose as it is seen now, in the middle of another blend too, so that the bones
        // don't jump. It has to come before _shown is replaced.
        Pose();
        _left = _bones;
        _blendTime = _built->BlendSeconds;
    }
    _shown = std::move(entry);
}

// _shown stays, so the figure keeps its last pose and the next animation can blend from it.
void Skeleton::Stop()
{
    _waiting.clear();
    End(std::exchange(_current, nullptr));
}

void Skeleton::End(std::shared_ptr<TrackEntry> entry)
{
    // An entry raises Ended once at most, whether it completes, is replaced or is stopped.
    if (entry && !std::exchange(entry->_hasEnded, true))
        entry->Ended.Raise();
}

Task<> Skeleton::PlayAndWaitAsync(std::string animation)
{
    Completion<> completed;
    const auto entry = Play(animation, false);
    const Connection connection = entry->Completed.Connect([&completed] { completed.Complete(); });
    co_await completed;
}

void Skeleton::SetSkins(std::span<const std::string> skins)
{
    Prepare();
    if (!_built)
        return;
    _looks.assign(static_cast<std::size_t>(_built->LookCount), nullptr);
    const auto dress = [this](const Engine::Skin& skin)
    {
        for (std::size_t index = 0; const auto& [name, picture] : skin.Pictures)
            _looks[static_cast<std::size_t>(skin.Looks[index++])] = &picture;
        if (skin.Coloring)
            _coloring = *skin.Coloring;
    };
    // The first skin is the base; the named ones go over it in their order, look by look. Names
    // that the figure doesn't have are passed over.
    if (!_built->Skins.empty())
        dress(_built->Skins.front());
    for (const std::string& name : skins)
        if (const auto skin = std::ranges::find(_built->Skins, name, &Engine::Skin::Name);
            skin != _built->Skins.end())
            dress(*skin);
}

void Skeleton::SetMaterialColor(const std::string& material, Color color)
{
    _materialColors[material] = color;
}

void Skeleton::ClearMaterialColors()
{
    _materialColors.clear();
}

void Skeleton::SetGradient(std::shared_ptr<const Texture> gradient)
{
    _coloring = {std::move(gradient)};
}

Connection Skeleton::On(const std::string& event, std::function<void()> handler)
{
    return _events[event].Connect(std::move(handler));
}

void Skeleton::OnCreate()
{
    Prepare();
}

float Skeleton::RemainingSeconds() const
{
    // Answers 0 when OnAnimate has used the time of this frame already, so OnAnimate has to ask
    // before it sets _movedAt.
    return _movedAt == Clock().Now() ? 0 : Clock().DeltaSeconds() * TimeScale;
}

void Skeleton::OnAnimate()
{
    Prepare();
    _blendTime = std::max(_blendTime - Clock().DeltaSeconds(), 0.0f);
    float seconds = RemainingSeconds();
    _movedAt = Clock().Now();
    while (_current && seconds > 0)
        seconds = Advance(_current, seconds);
}

// Answers the time that is left for the next one. Whatever is raised here may play something else.
float Skeleton::Advance(std::shared_ptr<TrackEntry> entry, float seconds)
{
    if (entry->TimeScale <= 0)
        return 0;
    const float from = entry->Time;
    entry->Time += seconds * entry->TimeScale;
    // Events after the start of the next entry aren't raised, even when a long frame passes them.
    const float start = _waiting.empty() ? entry->Time : std::min(_waiting.front()->_start, entry->Time);
    RaiseEvents(*entry, from, start);
    if (_current != entry)
        return 0;

    // The time runs on after the end, so that waiting entries may start later; the mark keeps
    // Completed from being raised again. When the next one takes over before the end, only Ended
    // is raised.
    if (!entry->Loops && start >= entry->Duration && !std::exchange(entry->_hasCompleted, true))
    {
        entry->Completed.Raise();
        End(entry);
    }
    if (_current != entry || _waiting.empty() || entry->Time < _waiting.front()->_start)
        return 0;

    const auto next = _waiting.front();
    _waiting.erase(_waiting.begin());
    BlendInto(next);
    _current = next;
    End(entry);
    // Turns the time beyond the start back into seconds: 0.1 too many at TimeScale 2 leaves 0.05
    // for the next entry. The frame's seconds are the limit, as an entry queued long after the end
    // has its start in the past.
    return _current == next ? std::min((entry->Time - next->_start) / entry->TimeScale, seconds) : 0;
}

void Skeleton::RaiseEvents(const TrackEntry& entry, float from, float to)
{
    const float round = entry.Round();
    const float repeatFrom = entry._animation->RepeatFrom;
    // Begins with the round that the step starts in. With Duration 3, RepeatFrom 1 and an event at
    // 1.1, a step from 2.9 to 3.2 finds 1.1 already past, then 2 + 1.1 = 3.1 in the next round. An
    // event at 0 has a test of its own, as no step begins before it.
    float start = entry.RoundsAt(from) * round;
    do
    {
        for (const ClipEvent& event : entry._animation->Events)
        {
            if (start > 0 && event.Time < repeatFrom)
                continue;
            const float time = start + event.Time;
            const bool isReached = time <= to && (time > from || (time == 0 && from == 0));
            if (const auto handlers = _events.find(event.Name); isReached && handlers != _events.end())
                handlers->second.Raise();
            // A handler has played or stopped something, so the rest of this entry is silent.
            if (_current.get() != &entry)
                return;
        }
        start += round;
    } while (round > 0 && start + repeatFrom <= to);
}

Skeleton::BonePose Skeleton::BonePose::TowardsBy(const BonePose& other, float share) const
{
    return {Position + (other.Position - Position) * share, std::lerp(Rotation, other.Rotation, share),
            Scale + (other.Scale - Scale) * share};
}

void Skeleton::Pose() const
{
    _bones.clear();
    for (const Bone& bone : _built->Bones)
        _bones.push_back({bone.Position, bone.Rotation, bone.Scale});
    _slots.clear();
    for (const Slot& slot : _built->Slots)
        _slots.push_back({slot.Look, slot.Tint});
    if (_shown)
        Apply(*_shown);
    if (_blendTime > 0)
    {
        // Falls from 1 to 0 while the blend runs: at first the bones stand as they were left, at
        // the end as the animation wants them. Looks and tints change at once.
        const float share = EaseAt(Ease::InOutSine, _blendTime / _built->BlendSeconds);
        for (std::size_t index = 0; index < _bones.size(); ++index)
            _bones[index] = _bones[index].TowardsBy(_left[index], share);
    }

    _places.clear();
    const Affine lifted = FlatPose({0, Lift / PixelSize()}, Lean, {1, 1});
    for (std::size_t index = 0; index < _bones.size(); ++index)
    {
        const BonePose& bone = _bones[index];
        Affine place = FlatPose(bone.Position, bone.Rotation, bone.Scale);
        const int parent = _built->Bones[index].ParentIndex;
        if (parent < 0 && !_built->Bones[index].StaysDown)
            place = lifted * place;
        // The parent's place has to be there already, so bones must stand after their parents.
        _places.push_back(parent < 0 ? place : _places[static_cast<std::size_t>(parent)] * place);
    }
}

void Skeleton::Apply(const TrackEntry& entry) const
{
    // Rounds that are over are taken off; without a loop the time stays at Duration, which holds
    // the last pose.
    const float time = std::min(entry.Time - entry.RoundsAt(entry.Time) * entry.Round(), entry.Duration);
    // Positions and rotations are added to the resting pose, scales and tints multiplied with it,
    // so a value of 0 or 1 leaves it unchanged.
    for (const BoneCurve& curve : entry._animation->Curves)
    {
        const float value = curve.Curve.At(time);
        const auto target = static_cast<std::size_t>(curve.TargetIndex);
        switch (curve.Part)
        {
        case BoneField::PositionX:
            _bones[target].Position.x += value;
            break;
        case BoneField::PositionY:
            _bones[target].Position.y += value;
            break;
        case BoneField::Rotation:
            _bones[target].Rotation += value;
            break;
        case BoneField::ScaleX:
            _bones[target].Scale.x *= value;
            break;
        case BoneField::ScaleY:
            _bones[target].Scale.y *= value;
            break;
        case BoneField::Red:
            _slots[target].Tint.r *= value;
            break;
        case BoneField::Green:
            _slots[target].Tint.g *= value;
            break;
        case BoneField::Blue:
            _slots[target].Tint.b *= value;
            break;
        case BoneField::Opacity:
            _slots[target].Tint.a *= value;
            break;
        }
    }
    // The last change that is due wins, so they must stand in the order of their times.
    for (const SlotChange& change : entry._animation->Changes)
        if (change.Time <= time)
            _slots[static_cast<std::size_t>(change.SlotIndex)].Look = change.Look;
}

float Skeleton::PixelSize() const
{
    return Owner().Find<Rect>() ? 1 : UnitsPerPixel;
}

Affine Skeleton::FigureIn(const Affine& world) const
{
    return world * FlatPose({}, 0, {PixelSize(), PixelSize()});
}

Affine Skeleton::BoneWorld(const std::string& bone) const
{
    const Affine figure = FigureIn(Owner().World());
    if (!_built)
        return figure;
    const auto found = std::ranges::find(_built->Bones, bone, &Bone::Name);
    if (found == _built->Bones.end())
        throw InvalidOperationError("The figure \"" + _built->Name + "\" has no bone \"" + bone + "\".");
    Pose();
    return figure * _places[static_cast<std::size_t>(found - _built->Bones.begin())];
}

// Null for a slot without a look, a look that no skin has filled, and an entry without a sprite.
const SkeletonPicture* Skeleton::PictureIn(std::size_t slot) const
{
    const int look = _slots[slot].Look;
    const SkeletonPicture* picture = look < 0 ? nullptr : _looks[static_cast<std::size_t>(look)];
    return picture && picture->Picture ? picture : nullptr;
}

Quad Skeleton::QuadOf(std::size_t slot, const SkeletonPicture& picture, const Affine& figure,
                      Color light) const
{
    const Sprite& sprite = *picture.Picture;
    // Puts the pivot at 0: a sprite 100 wide with Pivot 0.5 reaches from -50 to 50.
    const Vec2f low{-sprite.Size.x * sprite.Pivot.x, -sprite.Size.y * sprite.Pivot.y};
    const Affine& bone = _places[static_cast<std::size_t>(_built->Slots[slot].BoneIndex)];
    Quad quad = MakeQuad(figure * bone * FlatPose(picture.Position, picture.Rotation, picture.Scale),
                         {low, low + sprite.Size}, {sprite.UvMin, sprite.UvMax}, light);
    // Rows count from the one of the coloring: 4 and 2 give 6. Pictures with a negative row get
    // -1, whatever the coloring is.
    const int row = picture.GradientRow < 0 ? -1 : _coloring.Row + picture.GradientRow;
    for (Vertex& vertex : quad)
        vertex.GradientRow = static_cast<float>(row);
    return quad;
}

Box Skeleton::Bounds() const
{
    const Affine world = Owner().World();
    std::vector<Vertex> corners;
    if (_built)
        Pose();
    for (std::size_t slot = 0; _built && slot < _slots.size(); ++slot)
        if (const SkeletonPicture* picture = PictureIn(slot))
        {
            const Quad quad = QuadOf(slot, *picture, FigureIn(world), White);
            corners.insert(corners.end(), quad.begin(), quad.end());
        }
    const Vec2f place{world.Origin.x, world.Origin.y};
    return corners.empty() ? Box{place, place} : BoundsOf(corners);
}

void Skeleton::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    // Data may have changed since OnAnimate, and Pose needs entries and looks that fit it.
    Prepare();
    if (!_built)
        return;
    Pose();
    const Affine figure = FigureIn(place.World);
    const Color light = LightAt(place);
    const DrawOrder order = OrderAt(place);
    for (std::size_t slot = 0; slot < _slots.size(); ++slot)
    {
        const SkeletonPicture* picture = PictureIn(slot);
        if (!picture)
            continue;
        Color color = _slots[slot].Tint * light;
        if (const auto material = _materialColors.find(_built->Slots[slot].Material);
            material != _materialColors.end())
            color = color * material->second;
        queue.AddQuad(place, order,
                      {.Texture = picture->Picture->Texture.get(),
                       .Gradient = _coloring.Texture.get(),
                       .Masking = Masking},
                      QuadOf(slot, *picture, figure, color), picture->Picture->Parts);
    }
}

} // namespace Engine
