#include "levels/start/BannerPlace.h"

#include "engine/stage/Object.h"

#include <algorithm>

namespace Vorsk::Shared
{

namespace
{

constexpr float collar = 60; // stands above the window
constexpr float margin = 40;
constexpr float speed = 12; // how much of the way goes by in a second, at first

} // namespace

void BannerPlace::OnLayout()
{
    float banner = 0;
    for (const auto& child : Owner().Children())
        if (child->IsActive())
            banner = std::max(banner, child->Get<Engine::Rect>().Height());

    Engine::Object& popup = window->Owner();
    const float screen = popup.Parent()->Get<Engine::Rect>().Height();
    const float room = std::max(0.0f, screen - window->Height() - collar - 2 * margin);
    const float scale = banner > room ? room / banner : 1;
    Owner().LocalScale = {scale, scale, 1};

    const float target = banner > 0 ? std::max(0.0f, (banner * scale - collar) / 2) : 0;
    popup.LocalPosition.y +=
        (target - popup.LocalPosition.y) * std::min(1.0f, speed * Clock().DeltaSeconds());
}

} // namespace Vorsk::Shared
