#pragma once

#include "core/storage/Backend.h"

#include <cstdint>
#include <utility>

namespace Vorsk::Shared::Online
{

// The answer to a call. It is an error if another player has signed in meanwhile, since it is not about him.
template <class T>
Engine::Task<Result<T>> ForSamePlayer(const ICurrentUser& user, Engine::Task<Result<T>> call)
{
    const std::int64_t player = user.UserId();
    Result<T> answer = co_await std::move(call);
    if (player != user.UserId())
        co_return Result<T>::Error("Another player has signed in");
    co_return answer;
}

} // namespace Vorsk::Shared::Online
