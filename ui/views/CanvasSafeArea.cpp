#include "ui/views/CanvasSafeArea.h"

#include "engine/stage/Stage.h"
#include "ui/screen/CustomSafeArea.h"

#include <string>

namespace Vorsk::Shared
{

void CanvasSafeArea::OnCreate()
{
    const Engine::Screen& screen = Stage().Screen;
    const std::string model = _application->DeviceModel();
    self->Owner().LocalPosition.y += topSide ? CustomSafeArea::MoveOfUpperBar(screen, model)
                                             : CustomSafeArea::MoveOfLowerBar(screen, model);
}

} // namespace Vorsk::Shared
