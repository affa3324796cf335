#pragma once

#include <boost/smart_ptr/local_shared_ptr.hpp>
#include <boost/smart_ptr/make_local_shared.hpp>

#include <cstddef>
#include <typeinfo>

namespace Engine
{

class Object;
class Stage;

// What a Ref can refer to: objects and components.
class Referable
{
public:
    virtual ~Referable() { Forget(); }
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

protected:
    Referable() = default;

    // From here on every Ref to this reads as empty.
    void Forget()
    {
        if (_life)
            _life->Target = nullptr;
        _life = nullptr;
    }

private:
    template <class T>
    friend class Ref;
    friend Object;
    friend Stage;

    struct Life
    {
        Referable* Target;
    };

    boost::local_shared_ptr<Life> _life; // made for the first Ref
    mutable Referable* _copy = nullptr;  // while a tree is copied: what stands for this in the copy
};

[[noreturn]] void ThrowEmptyRef(const std::type_info& type);

// Refers to an object or component that somebody else may destroy: from that moment it is empty. It is tested
// like a pointer; using an empty one is an error that ends only the flow that does it.
template <class T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target)
        : Ref(&target)
    {
    }
    Ref(T* target)
    {
        if (!target)
            return;
        Referable& referable = *target;
        if (!referable._life)
            referable._life = boost::make_local_shared<Referable::Life>(Referable::Life{&referable});
        _life = referable._life;
    }

    T* Get() const { return _life ? static_cast<T*>(_life->Target) : nullptr; }
    explicit operator bool() const { return _life && _life->Target; }

    T& operator*() const
    {
        if (!*this)
            ThrowEmptyRef(typeid(T));
        return *Get();
    }
    T* operator->() const { return &**this; }

    bool operator==(const Ref& other) const { return Target() == other.Target(); }
    bool operator==(const T* other) const { return Get() == other; }

    // Used while a tree is copied: a reference inside the tree then leads to its counterpart in the copy.
    Ref InCopy() const
    {
        Referable* copy = _life && _life->Target ? _life->Target->_copy : nullptr;
        return copy ? Ref(static_cast<T*>(copy)) : *this;
    }

private:
    Referable* Target() const { return _life ? _life->Target : nullptr; }

    boost::local_shared_ptr<Referable::Life> _life;
};

} // namespace Engine
