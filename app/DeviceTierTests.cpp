#include "app/DeviceTierTests.h"

#include "core/Random.h"
#include "engine/stage/Camera.h"
#include "engine/stage/SpriteRenderer.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"

namespace Vorsk::Shared
{

void DrawCallTest::OnStart()
{
    const auto any = [this] { return static_cast<float>(_random->Sample()); };
    for (int i = 0; i < numberOfObjects; ++i)
    {
        Engine::Object& object = Owner().AddChild("Picture");
        object.LocalPosition.z = 2 * any() - 1;
        auto& picture = object.Add<Engine::SpriteRenderer>();
        picture.Picture = Pictures[static_cast<std::size_t>(i) % Pictures.size()];
        picture.Tint = {any(), any(), any(), 0.5f};
    }
}

void TierTest::OnCreate()
{
    const Engine::Vec2f size = Stage().Screen.Size;
    Owner().Get<Engine::Camera>().Target = std::make_shared<Engine::Texture>(int(size.x), int(size.y));
}

} // namespace Vorsk::Shared
