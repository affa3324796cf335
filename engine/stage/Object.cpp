#include "engine/stage/Object.h"

#include "engine/stage/Products.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"

#include <algorithm>

namespace Engine
{

namespace
{

auto FindChild(auto& children, const Object& child)
{
    return std::ranges::find(children, &child, [](const auto& each) { return each.get(); });
}

// The signs that a mirrored object has keep their places, as far as the parents allow it.
Vec3f ScaleWithSigns(const Affine& pose, Vec3f present)
{
    Vec3f scale = pose.Scale();
    const auto sign = [](float& value, float like) { value = std::copysign(value, like); };
    sign(scale.x, present.x);
    sign(scale.y, present.y);
    sign(scale.z, present.z);
    const bool isMirrored = Dot(pose.X, Cross(pose.Y, pose.Z)) < 0;
    if (isMirrored != (scale.x * scale.y * scale.z < 0))
        scale.x = -scale.x;
    return scale;
}

} // namespace

Object::Placement Object::Place() const
{
    return PlaceIn(_parent ? _parent->Place() : Placement());
}

Object::Placement Object::PlaceIn(const Placement& parent) const
{
    Vec3f position = LocalPosition;
    Vec2f size;
    if (_rect)
    {
        const Vec2f anchor = _rect->AnchorIn(parent.Area, parent.Size);
        position += {anchor.x, anchor.y, 0};
        size = _rect->SizeIn(parent.Size);
    }
    return {parent.World * Affine::Pose(position, LocalRotation, LocalScale), _rect, size};
}

Affine Object::World() const
{
    return Place().World;
}

void Object::SetWorld(const Affine& world)
{
    const Placement parent = _parent ? _parent->Place() : Placement();
    Affine local = parent.World.Inverse() * world;
    LocalPosition = local.Origin;
    if (_rect)
    {
        const Vec2f anchor = _rect->AnchorIn(parent.Area, parent.Size);
        LocalPosition -= {anchor.x, anchor.y, 0};
    }
    LocalScale = ScaleWithSigns(local, LocalScale);
    const auto unsign = [](Vec3f& axis, float scale)
    {
        if (scale < 0)
            axis = -axis;
    };
    unsign(local.X, LocalScale.x);
    unsign(local.Y, LocalScale.y);
    unsign(local.Z, LocalScale.z);
    LocalRotation = local.Rotation();
}

void Object::SetWorldPosition(Vec3f position)
{
    const Vec3f move = position - WorldPosition();
    LocalPosition += _parent ? _parent->World().Inverse().Direction(move) : move;
}

void Object::SetWorldRotation(Vec3f rotation)
{
    const Vec3f parent = _parent ? _parent->WorldRotation() : Vec3f();
    const auto turn = [](Vec3f angles) { return Affine::Pose({}, angles, {1, 1, 1}); };
    LocalRotation = (turn(parent).Inverse() * turn(rotation)).Rotation();
}

void Object::SetParent(Object& parent, Keep keep)
{
    if (&parent == _parent)
        return;
    if (!_parent || _isDestroyed || parent._isDestroyed || &parent == this || parent.IsBelow(*this))
        throw InvalidOperationError("\"" + Name + "\" cannot move below \"" + parent.Name + "\".");
    const Affine world = World();
    const Vec2f size = _rect ? _rect->Size() : Vec2f();
    parent.Adopt(_parent->Release(*this));
    if (keep == Keep::World)
    {
        if (_rect)
            _rect->SetSize(size);
        SetWorld(world);
    }
    UpdateActivity();
}

int Object::SiblingIndex() const
{
    return _parent ? static_cast<int>(FindChild(_parent->_children, *this) - _parent->_children.begin()) : 0;
}

void Object::SetSiblingIndex(int index)
{
    if (!_parent)
        return;
    auto& siblings = _parent->_children;
    const auto present = FindChild(siblings, *this);
    const auto wanted = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (present < wanted)
        std::rotate(present, present + 1, wanted + 1);
    else
        std::rotate(wanted, present, present + 1);
}

bool Object::IsBelow(const Object& other) const
{
    for (const Object* above = _parent; above; above = above->_parent)
        if (above == &other)
            return true;
    return false;
}

Object& Object::Adopt(std::unique_ptr<Object> child)
{
    child->_parent = this;
    if (_isDestroyed) // what comes too late goes with the others
        child->Bury();
    return *_children.emplace_back(std::move(child));
}

std::unique_ptr<Object> Object::Release(Object& child)
{
    const auto found = FindChild(_children, child);
    std::unique_ptr<Object> released = std::move(*found);
    _children.erase(found);
    return released;
}

void Object::SetActive(bool active)
{
    _isActiveSelf = active;
    UpdateActivity();
}

// First the whole tree changes, then the components are told: what they do may change the tree again.
void Object::UpdateActivity()
{
    if (!_stage)
        return;
    std::vector<Component*>& changed = _stage->_changed;
    const std::size_t first = changed.size();
    const auto update = [&](const auto& self, Object& object, bool parentIsActive) -> void
    {
        object._isActive = parentIsActive && object._isActiveSelf && !object._isDestroyed;
        for (const auto& component : object._components)
        {
            const bool isLive = object._isActive && component->_isEnabled && component->_isCreated;
            if (isLive == component->_isLive)
                continue;
            component->_isLive = isLive;
            changed.push_back(component.get());
            if (isLive && !component->_isStarted)
                _stage->_new.push_back(component.get());
        }
        for (const auto& child : object._children)
            self(self, *child, object._isActive);
    };
    update(update, *this, !_parent || _parent->_isActive);

    const std::size_t end = changed.size();
    for (std::size_t index = first; index < end; ++index)
    {
        Component& component = *changed[index];
        if (component._isLive == component._knowsItIsLive)
            continue;
        component._knowsItIsLive = component._isLive;
        Stage::Call(component, component._isLive ? &Component::OnActivate : &Component::OnDeactivate);
    }
    changed.resize(first);
}

void Object::Destroy()
{
    if (_isDestroyed || !_parent)
        return;
    std::unique_ptr<Object> self = _parent->Release(*this);
    Engine::Stage& stage = *_stage;
    stage.Bury(std::move(self));
    _parent = nullptr;
    Bury();
    const auto forEach = [](const auto& self, Object& object, auto call) -> void
    {
        for (const auto& component : object._components)
            call(*component);
        for (const auto& child : object._children)
            self(self, *child, call);
    };
    // Flows end first: none is to go on because the clip that it waited for has stopped.
    forEach(forEach, *this, [](Component& component) { component._tasks.End(); });
    UpdateActivity();
    forEach(forEach, *this,
            [](Component& component)
            {
                if (component._isCreated)
                    Stage::Call(component, &Component::OnDestroy);
            });
}

void Object::Bury()
{
    _isDestroyed = true;
    Forget();
    for (const auto& component : _components)
        component->Forget();
    for (const auto& child : _children)
        child->Bury();
}

void Object::Destroy(float seconds)
{
    _stage->_tasks.Start(_stage->DestroyLaterAsync(*this, seconds));
}

void Object::DestroyChildren()
{
    while (!_isDestroyed && !_children.empty())
        _children.back()->Destroy();
}

Object* Object::FindPath(std::string_view path)
{
    Object* object = this;
    while (object && !path.empty())
    {
        const std::string_view name = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        if (name == "..")
        {
            object = object->_parent;
            continue;
        }
        const auto child = std::ranges::find(object->_children, name,
                                             [](const auto& each) -> std::string_view { return each->Name; });
        object = child == object->_children.end() ? nullptr : child->get();
    }
    return object;
}

Changeable Object::FindSetting(std::string_view path)
{
    const std::string_view name = path.substr(0, path.find('.'));
    const std::string_view rest = path.substr(std::min(path.size(), name.size() + 1));
    if (name == "LocalPosition")
        return Detail::FindSetting(LocalPosition, rest);
    if (name == "LocalRotation")
        return Detail::FindSetting(LocalRotation, rest);
    if (name == "LocalScale")
        return Detail::FindSetting(LocalScale, rest);
    for (const auto& component : _components)
    {
        const Component& typed = *component;
        const std::string type = FullTypeName(typeid(typed));
        if (type == name || type.ends_with("." + std::string(name)))
            return component->_type->FindSetting(*component, rest);
    }
    return {};
}

Object& Object::AddChild(std::string name)
{
    auto child = std::make_unique<Object>();
    child->Name = std::move(name);
    child->Layer = Layer;
    child->_isAwake = _isAwake;
    Object& added = Adopt(std::move(child));
    if (_stage)
        added.Enter(*_stage);
    added.UpdateActivity();
    return added;
}

std::unique_ptr<Object> Object::Copy() const
{
    // First the objects, so that references find their counterparts, then the settings.
    std::unique_ptr<Object> copy = CopyTree();
    CopySettings();
    ForgetCopy();
    return copy;
}

std::unique_ptr<Object> Object::CopyTree() const
{
    auto copy = std::make_unique<Object>();
    copy->Name = Name;
    copy->Layer = Layer;
    copy->LocalPosition = LocalPosition;
    copy->LocalRotation = LocalRotation;
    copy->LocalScale = LocalScale;
    copy->_isActiveSelf = _isActiveSelf;
    _copy = copy.get();
    copy->_components.reserve(_components.size());
    for (const auto& component : _components)
        component->_copy = &copy->Add(*component->_type);
    copy->_children.reserve(_children.size());
    for (const auto& child : _children)
        copy->Adopt(child->CopyTree());
    return copy;
}

void Object::CopySettings() const
{
    for (const auto& component : _components)
    {
        auto& copy = static_cast<Component&>(*component->_copy);
        copy._isEnabled = component->_isEnabled;
        component->_type->Copy(*component, copy);
    }
    for (const auto& child : _children)
        child->CopySettings();
}

void Object::ForgetCopy() const
{
    _copy = nullptr;
    for (const auto& component : _components)
        component->_copy = nullptr;
    for (const auto& child : _children)
        child->ForgetCopy();
}

void Object::Enter(Engine::Stage& stage)
{
    _stage = &stage;
    _id = ++stage._lastId;
    for (const auto& child : _children)
        child->Enter(stage);
}

Component& Object::Add(const ComponentType& type)
{
    Component& component = *_components.emplace_back(type.Make());
    component._owner = this;
    component._type = &type;
    if (&type == &ComponentTypeOf<Rect>)
        _rect = &static_cast<Rect&>(component);
    if (_isAwake)
        _stage->Wake(*this);
    return component;
}

} // namespace Engine
