/*
 * Shifts a bar when it is created and again whenever the screen is resized.
 */
#include "ui/views/CanvasSafeArea.h"

#include "engine/stage/Stage.h"
#include "ui/screen/CustomSafeArea.h"

#include <string>
#include <utility>

namespace Vorsk::Shared
{

void CanvasSafeArea::OnCreate()
{
    Place();
    _resized = Stage().Screen.Resized.Connect([this] { Place(); });
}

void CanvasSafeArea::Place()
{
    const Engine::Screen& screen = Stage().Screen;
    const std::string model = _application->DeviceModel();
    const float move = topSide ? CustomSafeArea::MoveOfUpperBar(screen, model)
                               : CustomSafeArea::MoveOfLowerBar(screen, model);
    // Only the difference to the last shift is added: from 40 to 60 it moves by 20, so repeated
    // calls don't pile up.
    self->Owner().LocalPosition.y += move - std::exchange(_move, move);
}

} // namespace Vorsk::Shared
