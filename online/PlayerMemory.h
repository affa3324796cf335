#pragma once

#include "core/storage/Backend.h"

#include <cstdint>

namespace Vorsk::Shared::Online
{

// What the game has learned about the signed-in player in this run. It starts anew when another player signs
// in.
template <class T>
class PlayerMemory
{
public:
    explicit PlayerMemory(const ICurrentUser& user)
        : _user(user)
    {
    }

    T& operator*() const
    {
        const std::int64_t user = _user.UserId();
        if (user != 0 && user != _owner)
        {
            if (_owner != 0)
                _value = T{};
            _owner = user;
        }
        return _value;
    }
    T* operator->() const { return &**this; }

private:
    const ICurrentUser& _user;
    mutable std::int64_t _owner = 0; // 0 until the first sign-in
    mutable T _value{};
};

} // namespace Vorsk::Shared::Online
