#include "ui/views/CanvasSafeArea.h"

#include "engine/stage/Stage.h"
#include "ui/screen/CustomSafeArea.h"

namespace Vorsk::Shared
{

void CanvasSafeArea::OnCreate()
{
    const Engine::Screen& screen = Stage().Screen;
    const float above = screen.Size.y - screen.SafeMax.y;
    const float below = screen.SafeMin.y;
    if (above <= 1 && below <= 1)
        return;
    const SafeAreaOffset offset = CustomSafeArea::GetDeviceSafeAreaOffset(_application->DeviceModel());
    const float pixels =
        topSide ? -(above - static_cast<float>(offset.yMax)) : below + static_cast<float>(offset.yMin);
    self->Owner().LocalPosition.y += pixels * screen.UnitsPerPixel();
}

} // namespace Vorsk::Shared
