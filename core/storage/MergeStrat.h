#pragma once

namespace Vorsk::Shared
{

// What a server-backed storage keeps when the device's copy meets the server's.
template <class T>
class IMergeStrat
{
public:
    virtual ~IMergeStrat() = default;
    virtual T Merge(const T& local, const T& remote) const = 0;
};

// The server is right.
template <class T>
class RemoteMergeStrat final : public IMergeStrat<T>
{
public:
    T Merge(const T&, const T& remote) const override { return remote; }
};

} // namespace Vorsk::Shared
