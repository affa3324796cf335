#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

// Every persisted record is reached through a storage that owns it. The record's service loads it, reads and
// changes `Data` in place, and saves. Only the storage puts another value in its place.
namespace Vorsk::Shared
{

template <class T = void>
class IImmutableStorage;

template <class T = void>
class IMutableStorage;

// IImmutableStorage<> and IMutableStorage<> are what all storages share, whatever record they keep.
template <>
class IImmutableStorage<>
{
public:
    virtual ~IImmutableStorage() = default;

    // Starts anew with a default record, which replaces the stored one.
    virtual void Reset() = 0;
    // The device's copy is in place when this returns; a server copy follows. Raises when the stored text
    // can't be read, and then leaves everything as it was.
    virtual void Load() = 0;
    // Ends when the server copy is in place too.
    virtual Engine::Task<> LoadAsync() = 0;
};

template <>
class IMutableStorage<> : public virtual IImmutableStorage<>
{
public:
    // The device's copy is written when this returns; the server's follows.
    virtual void Save() = 0;
    virtual Engine::Task<> SaveAsync() = 0;
};

// For those who may not save.
template <class T>
class IImmutableStorage : public virtual IImmutableStorage<>
{
public:
    const T& Data() const { return _data; }

    // Raised after every load from the server, whether it changed the record or not.
    Engine::Event<const T&> OnDataUpdated;

protected:
    T _data{};
};

template <class T>
class IMutableStorage : public IMutableStorage<>, public IImmutableStorage<T>
{
public:
    using IImmutableStorage<T>::Data;
    T& Data() { return this->_data; }
};

// For the start of the game, which no stored text may stop: one that can't be read is logged and replaced by
// a default record, or by the server's copy where there is one.
void LoadOrReset(IImmutableStorage<>& storage);

} // namespace Vorsk::Shared
