#pragma once

#include "core/Random.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/motion/Skeleton.h"
#include "people/avatars/AvatarLook.h"
#include "people/avatars/AvatarViewAnimation.h"
#include "people/gradients/GradientTextureGenerator.h"

#include <boost/describe/class.hpp>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// The clips of an expression.
struct AnimationAssets
{
    std::string StartAnimation;
    std::string LoopAnimation;
    std::string StopAnimation;

    bool HasStartStopAnimations() const { return !StartAnimation.empty() && !StopAnimation.empty(); }
};
BOOST_DESCRIBE_STRUCT(AnimationAssets, (), (StartAnimation, LoopAnimation, StopAnimation))

// A player's figure, in the world or on a canvas. AvatarFactory makes and dresses it.
//
// Setters show at once when they are asked to; else ApplySkins does for all of them. Colours always do.
class AvatarView : public Engine::Component
{
public:
    Engine::Ref<Engine::Skeleton> Figure;
    std::vector<AnimationAssets> Animations; // by the numbers of AvatarViewAnimation

    void SetSkinColor(int id, bool applySkins = false); // and of the lips
    void SetHead(int id, bool applySkins = false);
    // Some heads come with brows and lashes of their own.
    void SetHeadAndRelatedThings(int id, bool applySkins = false);
    void SetIris(int id, bool applySkins = false);
    void SetHair(int id, bool applySkins = false);
    void SetHairColor(int id, bool applySkins = false);
    void SetEyelash(int id, bool applySkins = false);
    void SetEyebrow(int id, bool applySkins = false);
    void SetGlasses(int id, bool applySkins = false);
    void SetFacialHair(int id, bool applySkins = false);
    void SetFacialHairColor(int id, bool applySkins = false);
    // -1 takes the crown off; any other number puts on the one that fits the hair.
    void SetHeadGear(int id, bool applySkins = false);

    void SetGradientValue(GradientGroup group, int value) { SetEntryIndex(static_cast<int>(group), value); }
    void SetEntryIndex(int index, int value);
    void ApplySkins();

    // Leads into the expression, shows it, and back out of it when it doesn't loop. Then the one that looped
    // before goes on if it is to return. Whoever awaits one that another replaces doesn't go on.
    Engine::Task<> PlayAnimationAsync(AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                      bool randomLoopTrackTime = false);
    Engine::Task<> PlayAnimationWithChanceAsync(AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                                float chanceOfPlaying);
    // The first that its chance lets play; maybe none.
    Engine::Task<> PlayAnimationWithChanceAsync(std::vector<AvatarViewAnimation> anims, bool loop,
                                                bool returnToPrevious, std::vector<float> chances);
    // A still picture.
    void FreezeAtFirstFrameOfIdleAnimation();

    bool IsUIView() const;
    void DisableRaycast() { Figure->TakesTouches = false; }
    void SetSortOrder(const std::string& layerName, int order);

    void Construct(Core::RandomSource& random, const GradientLibrary& gradients);
    void OnStart() override;

private:
    void Wear(int& part, int id, bool applySkins);
    const AnimationAssets& ClipsOf(AvatarViewAnimation anim) const;
    Engine::Task<> ExpressAsync(AvatarViewAnimation anim, bool loop, bool returnToPrevious,
                                bool randomLoopTrackTime);

    Core::RandomSource* _random = nullptr;
    AvatarLook _look;
    std::optional<GradientTextureGenerator> _textureGenerator;
    std::shared_ptr<Engine::Texture> _gradientTexture;
    AvatarViewAnimation _lastingAnimation = AvatarViewAnimation::Idle1; // the last that loops
    Engine::TaskScope _expression;                                      // one at a time
};
BOOST_DESCRIBE_STRUCT(AvatarView, (), (Figure, Animations))

} // namespace Vorsk::Shared
