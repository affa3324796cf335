#pragma once

#include "game/petviews/PetItemView.h"

namespace Engine
{
class ParticleSystem;
class Trail;
} // namespace Engine

namespace Vorsk::Game
{

// What a removed piece fires into the pet board.
class ProjectilePetItemView : public PetItemView
{
public:
    Engine::Ref<Engine::ParticleSystem> ProjectileParticle;
    Engine::Ref<Engine::Object> ProjectileHead;
    Engine::Ref<Engine::Trail> Trail;
    float Duration = 0.2f; // in which the trail fades

    void Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container) override;

private:
    void KillItem(bool hit);
};
BOOST_DESCRIBE_STRUCT(ProjectilePetItemView, (PetItemView),
                      (ProjectileParticle, ProjectileHead, Trail, Duration))

} // namespace Vorsk::Game
