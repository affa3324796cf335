#include "game/views/VorskParticle.h"

#include "game/views/VfxFactory.h"

namespace Vorsk::Game
{

void VorskParticle::Setup(ParticleView view, VfxFactory& factory)
{
    ViewType = view;
    _factory = &factory;
}

void VorskParticle::OnAnimate()
{
    _time += Clock().DeltaSeconds();
    if (Seconds == 0 || _time < Seconds)
        return;
    if (_factory)
        _factory->ReturnParticleSystem(*this);
}

} // namespace Vorsk::Game
