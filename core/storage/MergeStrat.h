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

    // An upload replaces what another device has sent meanwhile. Where that must not be, as with the level
    // that the player has reached, the server is asked for its copy before every upload, and this is sent.
    virtual bool GuardsUploads() const { return false; }
    virtual T MergeUpload(const T& local, const T&) const { return local; }
};

// The server is right.
template <class T>
class RemoteMergeStrat final : public IMergeStrat<T>
{
public:
    T Merge(const T&, const T& remote) const override { return remote; }
};

} // namespace Vorsk::Shared
