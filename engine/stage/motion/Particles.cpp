/*
 * Simulates particles and draws each as a quad. Begin only marks a system as emitting; OnAnimate
 * moves what flies, prepares a fresh start, emits by time, and raises Stopped once nothing emits
 * or flies here and below. Positions are in the world, or in the object's space when the effect
 * follows it, so each step that touches them works in the matching space. Chance comes from one
 * seeded generator, so the order of the draws is part of how a seeded effect looks.
 */
#include "engine/stage/motion/Particles.h"

#include "engine/stage/BoxCollider.h"
#include "engine/stage/LookSeed.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Engine
{

namespace
{

constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;

constexpr Vec2f Flat(Vec3f vector)
{
    return {vector.x, vector.y};
}

constexpr Vec3f Deep(Vec2f vector)
{
    return {vector.x, vector.y, 0};
}

// On the object and below it.
template <class Use>
void ForEachSystem(const Object& object, const Use& use)
{
    for (const auto& component : object.Components())
        if (auto* found = dynamic_cast<ParticleSystem*>(component.get()))
            use(*found);
    for (const auto& child : object.Children())
        ForEachSystem(*child, use);
}

float OverLife(const Curve& curve, float age)
{
    return curve.Keys.empty() ? 1 : curve.At(age);
}

void ReadShort(const DataReader& reader, const DataValue& value, Curve& curve)
{
    if (value.As<DataValue::Members>())
        return reader.ReadFields(value, curve);
    std::vector<Vec2f> points;
    reader.Read(value, points);
    curve.Keys.clear();
    for (const Vec2f point : points)
        curve.Keys.push_back({point.x, point.y});
}

void ReadShort(const DataReader& reader, const DataValue& value, ValueRange& range)
{
    if (value.As<DataValue::Members>())
        return reader.ReadFields(value, range);
    Vec2f ends;
    if (const double* constant = value.As<double>())
        ends.x = ends.y = static_cast<float>(*constant);
    else
        reader.Read(value, ends);
    range = ValueRange::Between(ends.x, ends.y);
}

template <class T>
void ReadShort(const DataReader& reader, const DataValue& value, T& field)
{
    reader.Read(value, field);
}

} // namespace

// Walks the described fields and reads those that the value names; the others keep what they hold,
// so a file states only what differs from the defaults.
template <>
void DataReader::Read(const DataValue& value, ParticleEffect& effect) const
{
    boost::mp11::mp_for_each<FieldsOf<ParticleEffect>>(
        [&](auto field)
        {
            if (const DataValue* member = value.Find(field.name))
                ReadShort(*this, *member, effect.*field.pointer);
        });
}

void ParticleSystem::Play()
{
    ForEachSystem(Owner(), [](ParticleSystem& system) { system.Begin(); });
}

void ParticleSystem::Stop()
{
    ForEachSystem(Owner(), [](ParticleSystem& system) { system._isEmitting = false; });
}

void ParticleSystem::Clear()
{
    ForEachSystem(Owner(), [](ParticleSystem& system) { system._particles.clear(); });
}

bool ParticleSystem::IsPlaying() const
{
    bool isPlaying = false;
    ForEachSystem(Owner(), [&](const ParticleSystem& system)
                  { isPlaying |= system._isEmitting || !system._particles.empty(); });
    return isPlaying;
}

void ParticleSystem::SetSeed(std::optional<std::uint32_t> seed)
{
    _seed = seed;
    if (_seed)
        Reseed(*_seed);
}

// The rest waits for Prepare in the next OnAnimate. From here on Stopped can be raised again.
void ParticleSystem::Begin()
{
    if (_isEmitting || !IsLive())
        return;
    _isEmitting = true;
    _isFresh = true;
    _isReported = false;
}

// Whoever starts an effect may change its settings and place until the end of the frame.
void ParticleSystem::Prepare(const Affine& world)
{
    _isFresh = false;
    // Without a fixed seed, the count makes each start differ. This has to come before the Chance
    // below, or the first side would still be drawn from the old sequence.
    Reseed(_seed.value_or(LookSeed(Owner()) + ++_starts));
    // Negative until the delay is over; Emit counts nothing before 0.
    _time = -Effect.Delay;
    _owed = 0;
    _nextBurst = 0;
    _emitted = 0;
    _side = Chance();
    _lastPlace = world.Origin;

    // Boxes come with the board, before the effects; they are only switched on and off meanwhile.
    _colliders.clear();
    if (Effect.CollidesWith != 0)
        for (const Ref<BoxCollider>& collider : Stage().Colliders)
            if (collider && (Effect.CollidesWith >> collider->Owner().Layer & 1) != 0)
                _colliders.push_back(collider);
}

void ParticleSystem::OnActivate()
{
    if (PlaysAutomatically)
        Begin();
}

void ParticleSystem::OnDeactivate()
{
    _isEmitting = false;
    // Counts as reported, so that switching off raises no Stopped.
    _isReported = true;
    _particles.clear();
}

void ParticleSystem::OnAnimate()
{
    if (_isReported && _particles.empty())
        return;
    const Affine world = Owner().World();
    const float seconds = Clock().DeltaSeconds();
    // Comes before Emit, so that a particle doesn't move in the frame of its start. Gravity is in
    // the object's units: particles in the world need it times the object's scale, those in its
    // space don't.
    Move(seconds, Effect.FollowsObject ? world : Affine(), Effect.FollowsObject ? 1 : world.X.Length());
    if (_isEmitting)
    {
        // Kept, as Prepare clears the flag. The first emission covers no time, only bursts due at
        // 0, because the frame before the start doesn't count.
        const bool isFresh = _isFresh;
        if (isFresh)
            Prepare(world);
        Emit(isFresh ? 0 : seconds, world);
        _lastPlace = world.Origin;
    }
    // IsPlaying looks below too, so this waits for the children. The mark is set before the call,
    // since a handler may play again, which takes it back.
    if (!_isReported && !IsPlaying())
    {
        _isReported = true;
        Stopped.Raise();
    }
}

void ParticleSystem::Emit(float seconds, const Affine& world)
{
    Affine space = Effect.FollowsObject ? Affine() : world;
    // Each turn of the loop handles one round of the effect. With Rate 10, a round of 1 second and
    // a step of 0.3 from 0.9 on, the first turn owes 10 * 0.1 = 1 particle, the next, from 0 to
    // 0.2, two more.
    float from = std::max(_time, 0.0f);
    _time += seconds;
    while (true)
    {
        for (; _nextBurst < Effect.Bursts.size() && Effect.Bursts[_nextBurst].Time <= _time; ++_nextBurst)
            for (int count = Effect.Bursts[_nextBurst].Count; count > 0; --count)
                AddParticle(space);
        _owed += Effect.Rate * std::max(std::min(_time, Effect.Seconds) - from, 0.0f);
        if (_time < Effect.Seconds)
            break;
        // An effect of no length ends here even when it loops, since taking 0 off the time would
        // go on forever. Its bursts at 0 are out by then.
        if (!Effect.Loops || Effect.Seconds <= 0)
        {
            _isEmitting = false;
            break;
        }
        _time -= Effect.Seconds;
        _nextBurst = 0;
        from = 0;
    }

    // Along the way since the last frame, so that a fast object leaves no gaps.
    const Vec3f moved = Effect.FollowsObject ? Vec3f() : world.Origin - _lastPlace;
    // The fraction waits for the next frames: at Rate 10 and 0.05 seconds a frame, every second
    // frame gets a particle. What Maximum turns away is taken off too, so nothing piles up.
    for (; _owed >= 1; --_owed)
    {
        space.Origin = (Effect.FollowsObject ? Vec3f() : world.Origin) - moved * Chance();
        AddParticle(space);
    }
}

void ParticleSystem::AddParticle(const Affine& space)
{
    if (static_cast<int>(_particles.size()) >= Effect.Maximum)
        return;
    const float time = Effect.Seconds > 0 ? std::clamp(_time / Effect.Seconds, 0.0f, 1.0f) : 0;
    const auto draw = [&](const ValueRange& range) { return range.At(time, Chance()); };

    // Steps of the golden section spread any number of particles evenly around.
    constexpr float golden = 0.618034f;
    _side = std::fmod(_side + golden, 1.0f);
    ++_emitted;

    Vec2f position;
    float direction = 90;
    switch (Effect.Shape)
    {
    case EmitterShape::Point:
        direction = 360 * _side;
        break;
    case EmitterShape::Circle:
    {
        direction = 360 * _side;
        // The root spreads points evenly over the area: the quarter with Chance below 0.25 lies
        // within half the radius. Halved, because ShapeSize is the whole width.
        const float distance = std::sqrt(Chance()) / 2;
        position = {std::cos(direction * radiansPerDegree) * distance * Effect.ShapeSize.x,
                    std::sin(direction * radiansPerDegree) * distance * Effect.ShapeSize.y};
        break;
    }
    case EmitterShape::Box:
        position.x = (Chance() - 0.5f) * Effect.ShapeSize.x;
        position.y = (Chance() - 0.5f) * Effect.ShapeSize.y;
        break;
    case EmitterShape::Cone:
        direction += (Chance() - 0.5f) * Effect.ShapeAngle;
        break;
    }

    const float speed = draw(Effect.Speed);
    const Vec2f velocity{std::cos(direction * radiansPerDegree) * speed,
                         std::sin(direction * radiansPerDegree) * speed};
    // In the world, a particle takes on the object's rotation and scale at its start. When it
    // follows the object, space is the identity here and drawing adds both.
    const float turn = std::atan2(space.X.y, space.X.x) / radiansPerDegree;
    Particle particle;
    particle.Position = Flat(space.Point(Deep(position)));
    particle.Velocity = Flat(space.Direction(Deep(velocity)));
    particle.Rotation = draw(Effect.Rotation) + turn;
    particle.Spin = draw(Effect.Spin);
    particle.Size = draw(Effect.Size) * space.X.Length();
    particle.Age = 0;
    particle.Life = draw(Effect.Life);
    particle.Picture = _emitted;
    // OnDraw divides by the life, so a particle without one is left out.
    if (particle.Life > 0)
        _particles.push_back(particle);
}

void ParticleSystem::Move(float seconds, const Affine& space, float gravityScale)
{
    const Vec2f pull = Effect.Gravity * (gravityScale * seconds);
    // Exponential, so that two short frames brake as much as a long one: Drag 1 leaves about 37
    // percent after a second at any frame rate.
    const float kept = std::exp(-Effect.Drag * seconds);
    for (Particle& particle : _particles)
    {
        particle.Age += seconds;
        particle.Velocity = (particle.Velocity + pull) * kept;
        particle.Position += particle.Velocity * seconds;
        particle.Rotation += particle.Spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
    for (const Ref<BoxCollider>& collider : _colliders)
        if (collider && collider->IsLive())
            BounceOff(*collider, space);
}

void ParticleSystem::BounceOff(const BoxCollider& collider, const Affine& space)
{
    const Affine box = collider.Owner().World();
    // In the box's own space its sides lie along the axes, however it is turned. A particle counts
    // as a point, inside when both depths are positive. With half sizes 2 and 1, a point at (1.5,
    // 0.2) has depths 0.5 and 0.8 and leaves at x = 2.
    const Affine toBox = box.Inverse() * space;
    const Affine fromBox = space.Inverse() * box;
    const Vec2f half = collider.Size * 0.5f;
    // Out on the nearest side, and back from there.
    const auto turnBack = [this](float& place, float& speed, float edge)
    {
        place = std::copysign(edge, place);
        // Only a speed towards the middle is turned; a particle on its way out keeps its own. With
        // Bounce 0.5, a speed of -4 at the right side becomes 2.
        if (place * speed < 0)
            speed *= -Effect.Bounce;
    };
    for (Particle& particle : _particles)
    {
        Vec2f place = Flat(toBox.Point(Deep(particle.Position))) - collider.Center;
        const Vec2f depth{half.x - std::abs(place.x), half.y - std::abs(place.y)};
        if (depth.x <= 0 || depth.y <= 0)
            continue;
        Vec2f velocity = Flat(toBox.Direction(Deep(particle.Velocity)));
        if (depth.x < depth.y)
            turnBack(place.x, velocity.x, half.x);
        else
            turnBack(place.y, velocity.y, half.y);
        particle.Position = Flat(fromBox.Point(Deep(place + collider.Center)));
        particle.Velocity = Flat(fromBox.Direction(Deep(velocity)));
    }
}

void ParticleSystem::Reseed(std::uint32_t seed)
{
    _random.seed(seed);
    _random.discard(4); // the first numbers of small seeds are all small
}

float ParticleSystem::Chance()
{
    constexpr auto range = static_cast<float>(std::minstd_rand::max() - std::minstd_rand::min());
    return static_cast<float>(_random() - std::minstd_rand::min()) / range;
}

Box ParticleSystem::Bounds() const
{
    const Affine world = Owner().World();
    // Begins at the object's place, which is inside even when nothing flies.
    Box bounds{Flat(world.Origin), Flat(world.Origin)};
    for (const Particle& particle : _particles)
    {
        const Vec2f center =
            Effect.FollowsObject ? Flat(world.Point(Deep(particle.Position))) : particle.Position;
        const float reach = particle.Size / 2 * (Effect.FollowsObject ? world.X.Length() : 1);
        bounds.Min = {std::min(bounds.Min.x, center.x - reach), std::min(bounds.Min.y, center.y - reach)};
        bounds.Max = {std::max(bounds.Max.x, center.x + reach), std::max(bounds.Max.y, center.y + reach)};
    }
    return bounds;
}

void ParticleSystem::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    const Affine space = Effect.FollowsObject ? place.World : Affine();
    const Color light = LightAt(place);
    const DrawOrder order = OrderAt(place);
    const PictureParts whole;
    for (const Particle& particle : _particles)
    {
        const Sprite* picture = Effect.Pictures.empty()
                                    ? nullptr
                                    : Effect.Pictures[particle.Picture % Effect.Pictures.size()].get();
        const float age = particle.Age / particle.Life;
        const float size = particle.Size * OverLife(Effect.SizeOverLife, age);
        // Brings the longer side to 1, so that Size measures it: a sprite of 2 by 1 becomes 1 by
        // 0.5. Without a picture the particle is a plain square.
        const Vec2f shape =
            picture ? picture->Size * (1 / std::max(picture->Size.x, picture->Size.y)) : Vec2f{1, 1};
        const Affine pose = Affine::Pose(Deep(particle.Position), {0, 0, particle.Rotation}, {size, size, 1});
        Color color = Lerp(Effect.StartColor, Effect.EndColor, age) * light;
        color.a *= OverLife(Effect.OpacityOverLife, age);
        const Box uv = picture ? Box{picture->UvMin, picture->UvMax} : Box{{0, 0}, {1, 1}};
        queue.AddQuad(place, order,
                      {.Texture = picture ? picture->Texture.get() : nullptr,
                       .Blend = Effect.Blend,
                       .Masking = Masking},
                      MakeQuad(space * pose, {shape * -0.5f, shape * 0.5f}, uv, color),
                      picture ? picture->Parts : whole);
    }
}

} // namespace Engine
