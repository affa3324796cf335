#pragma once

#include "engine/base/Task.h"

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class ErrorPopupView;
enum class FriendshipResult;

namespace Online
{
class IConnectionHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// For what only the server can do. A connection that has just broken may be back in a moment; who has none
// after that is told so.
class OnlineCheck
{
public:
    OnlineCheck(const Shared::Online::IConnectionHandler& connection, Shared::ErrorPopupView& errors,
                Engine::Stage& stage)
        : _connection(connection)
        , _errors(errors)
        , _stage(stage)
    {
    }

    Engine::Task<bool> PassAsync() const;
    // Without a word to who has none.
    Engine::Task<bool> PassQuietlyAsync() const;
    // When the server has refused, or hasn't answered.
    void SayItFailed() const;
    void SayItFailed(Shared::FriendshipResult request) const;

private:
    const Shared::Online::IConnectionHandler& _connection;
    Shared::ErrorPopupView& _errors;
    Engine::Stage& _stage;
};

} // namespace Vorsk::World
