#include "world/screens/OnlineCheck.h"

#include "core/storage/Backend.h"
#include "engine/stage/Stage.h"
#include "ui/popups/ErrorPopupView.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;

Engine::Task<bool> OnlineCheck::PassAsync() const
{
    const Engine::FrameClock& clock = _stage.Clock;
    for (const auto end = clock.Now() + 1s; !_connection.IsConnected() && clock.Now() < end;)
        co_await _stage.Clock.NextFrame();
    if (!_connection.IsConnected())
        _errors.Show(Shared::ErrorPopupTypes::MissingSocketConnection);
    co_return _connection.IsConnected();
}

} // namespace Vorsk::World
