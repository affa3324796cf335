#pragma once

#include <memory>

namespace Engine
{

template <auto Free>
struct FreedBy
{
    template <class T>
    void operator()(T* object) const
    {
        Free(object);
    }
};

// A thing of a C library, with the function that frees it: Owned<hb_blob_t, hb_blob_destroy>.
template <class T, auto Free>
using Owned = std::unique_ptr<T, FreedBy<Free>>;

} // namespace Engine
