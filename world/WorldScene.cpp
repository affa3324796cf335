#include "world/WorldScene.h"

#include "engine/stage/Stage.h"
#include "world/Registration.h"
#include "world/WorldEntryPoint.h"
#include "world/yard/LuredPet.h"

namespace Vorsk::World
{

WorldScene::WorldScene(Engine::Scope& app)
    : _world(app.Get<Engine::Stage>().Build(
          app.Get<Engine::Assets>().Get<Engine::Template>("home/World")->Root(),
          app.Get<Engine::Stage>().Root()))
    , _services([this](Engine::ContainerBuilder& builder) { InstallWorld(builder, *_world); }, &app)
{
    _world->SetServices(_services);
}

// Or else what the player was shown last would go on with what is gone.
WorldScene::~WorldScene()
{
    _services.Get<WorldEntryPoint>().Leave();
    _services.Get<LuredPet>().Leave();
    if (_world)
        _world->Destroy();
}

void WorldScene::Start()
{
    _world->Stage().Wake(*_world); // only now, since to make it has filled a frame
    _ticked = _world->Stage().Ticked.Connect([this] { _services.Tick(); });
    _services.Start();
}

} // namespace Vorsk::World
