/*
 * Gives a broken connection up to a second to return, and turns failures into error popups.
 * PassAsync builds on the quiet check and adds the popup.
 */
#include "world/screens/OnlineCheck.h"

#include "core/storage/Backend.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "people/IFriendManager.h"
#include "ui/popups/ErrorPopupView.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;

Engine::Task<bool> OnlineCheck::PassAsync() const
{
    const bool isConnected = co_await PassQuietlyAsync();
    if (!isConnected)
        _errors.Show(Shared::ErrorPopupTypes::MissingSocketConnection);
    co_return isConnected;
}

Engine::Task<bool> OnlineCheck::PassQuietlyAsync() const
{
    // The condition holds this object's address, so the check must live until the task has ended.
    return Engine::WaitAtMost(_stage.Clock, 1s, [this] { return _connection.IsConnected(); });
}

void OnlineCheck::SayItFailed() const
{
    _errors.Show(Shared::ErrorPopupTypes::SomethingWentWrong);
}

// Only for requests that failed: whatever isn't one of the two special results gets the general
// message.
void OnlineCheck::SayItFailed(Shared::FriendshipResult request) const
{
    if (request == Shared::FriendshipResult::OtherHasNoFreeSlots)
        _errors.Show(Shared::ErrorPopupTypes::FriendHasNoPlace);
    else if (request == Shared::FriendshipResult::TooManyRequests)
        _errors.Show(Shared::ErrorPopupTypes::TooManyFriendRequests);
    else
        SayItFailed();
}

} // namespace Vorsk::World
