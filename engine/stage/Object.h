#pragma once

#include "engine/stage/Affine.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Ref.h"

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{

class Rect;

// What stays the same when an object gets another parent.
enum class Keep
{
    Local, // its values
    World  // its place, turn and size on the screen
};

enum class Inactive
{
    Skip,
    Include
};

// A thing on the stage: a named place in a tree, with components. A parent owns its children; others refer to
// an object with Ref<Object>. Objects come from templates: Stage::Instantiate.
class Object final : public Referable
{
public:
    Object() = default;

    std::string Name;
    // Which cameras see it, and what it collides with: one of 32 layers.
    int Layer = 0;

    // In the space of the parent. On a canvas the position counts from the anchors (Rect.h), elsewhere from
    // the parent's own position. The smaller z is nearer and hides what is drawn in the same order.
    Vec3f LocalPosition;
    Vec3f LocalRotation; // degrees; turned about z first, then about x, then about y
    Vec3f LocalScale{1, 1, 1};

    // Computed when asked for. A copy of the pose goes on converting points after the object has moved.
    Affine World() const;
    Vec3f WorldPosition() const { return World().Origin; }
    Vec3f WorldRotation() const { return World().Rotation(); }
    void SetWorldPosition(Vec3f position);
    void SetWorldRotation(Vec3f rotation);

    // None for the root.
    Object* Parent() const { return _parent; }
    void SetParent(Object& parent, Keep keep);
    std::span<const std::unique_ptr<Object>> Children() const { return _children; }
    // Siblings of a canvas are drawn in this order. An index beyond the last one means last.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    bool IsBelow(const Object& other) const;

    // An inactive object takes everything below it from the screen, the touch and the frame.
    void SetActive(bool active);
    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActive() const { return _isActive; }

    // At once for everybody else: it leaves the tree, and all Refs to it and to what is below it are empty.
    // Its memory stays until the end of the frame, so code that runs in it may go on.
    void Destroy();
    // After a time of the game.
    void Destroy(float seconds);
    bool IsDestroyed() const { return _isDestroyed; }
    // The last first.
    void DestroyChildren();

    // The component that is a T. Get raises an error when there is none.
    template <class T>
    T* Find() const;
    template <class T>
    T& Get() const;
    // The same on this object or else below it, parents first.
    template <class T>
    T* FindInTree(Inactive inactive = Inactive::Include) const;
    template <class T>
    T& GetInTree() const;
    template <class T>
    std::vector<T*> AllInTree(Inactive inactive = Inactive::Include) const;
    std::span<const std::unique_ptr<Component>> Components() const { return _components; }

    // The object at a path of names: "Bar/Fill" is below, "../Title" beside. None when there is no such
    // object.
    Object* FindPath(std::string_view path);
    // What a clip may change: "LocalPosition.x" of this object, "Image.Tint.a" of its components.
    Changeable FindSetting(std::string_view path);

    // For objects that no template holds.
    Object& AddChild(std::string name);
    template <class T>
    T& Add()
    {
        return static_cast<T&>(Add(ComponentTypeOf<T>));
    }
    Component& Add(const ComponentType& type);

    // What is made below it receives services from this scope, which must outlive the object.
    void SetServices(Scope& services) { _services = &services; }

    Engine::Stage& Stage() const { return *_stage; }
    // Never used again, also after the object is gone.
    int Id() const { return _id; }

private:
    friend Engine::Stage;
    friend Component;
    friend Rect;
    friend class Template;

    struct Placement
    {
        Affine World;
        const Rect* Area = nullptr;
        Vec2f Size;
    };

    // None when the component is no T.
    template <class T>
    static T* As(Component& component);

    Placement PlaceIn(const Placement& parent) const;
    Placement Place() const;
    void SetWorld(const Affine& world);
    Object& Adopt(std::unique_ptr<Object> child);
    std::unique_ptr<Object> Release(Object& child);
    std::unique_ptr<Object> Copy() const;
    std::unique_ptr<Object> CopyTree() const;
    void CopySettings() const;
    void ForgetCopy() const;
    void Enter(Engine::Stage& stage);
    void UpdateActivity();
    void Bury();

    int _id = 0;
    bool _isActiveSelf = true;
    bool _isActive = false;
    bool _isAwake = false; // its components have been created
    bool _isDestroyed = false;
    Engine::Stage* _stage = nullptr; // none inside a template
    Object* _parent = nullptr;
    Scope* _services = nullptr;
    Rect* _rect = nullptr;
    std::vector<std::unique_ptr<Component>> _components;
    std::vector<std::unique_ptr<Object>> _children;
};

// Most components are something else. To find that out takes long in a large tree, so it is done once for
// each class.
template <class T>
T* Object::As(Component& component)
{
    static std::vector<bool> others;
    const auto type = static_cast<std::size_t>(*component._type->Number);
    if (type < others.size() && others[type])
        return nullptr;
    T* const found = dynamic_cast<T*>(&component);
    if (!found)
    {
        others.resize(std::max(others.size(), type + 1));
        others[type] = true;
    }
    return found;
}

template <class T>
T* Object::Find() const
{
    for (const auto& component : _components)
        if (T* found = As<T>(*component))
            return found;
    return nullptr;
}

template <class T>
T& Object::Get() const
{
    if (T* found = Find<T>())
        return *found;
    throw InvalidOperationError("\"" + Name + "\" has no " + TypeName<T>() + ".");
}

template <class T>
T* Object::FindInTree(Inactive inactive) const
{
    if (inactive == Inactive::Skip && !_isActive)
        return nullptr;
    if (T* found = Find<T>())
        return found;
    for (const auto& child : _children)
        if (T* found = child->FindInTree<T>(inactive))
            return found;
    return nullptr;
}

template <class T>
T& Object::GetInTree() const
{
    if (T* found = FindInTree<T>())
        return *found;
    throw InvalidOperationError("There is no " + TypeName<T>() + " in \"" + Name + "\".");
}

template <class T>
std::vector<T*> Object::AllInTree(Inactive inactive) const
{
    std::vector<T*> all;
    const auto collect = [&](const auto& self, const Object& object) -> void
    {
        if (inactive == Inactive::Skip && !object._isActive)
            return;
        for (const auto& component : object._components)
            if (T* found = As<T>(*component))
                all.push_back(found);
        for (const auto& child : object._children)
            self(self, *child);
    };
    collect(collect, *this);
    return all;
}

template <class T>
T* Detail::FindTarget(Object& object)
{
    if constexpr (std::same_as<T, Object>)
        return &object;
    else
        return object.Find<T>();
}

} // namespace Engine
