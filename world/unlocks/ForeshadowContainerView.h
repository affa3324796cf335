/*
 * Fills one ladder step with its picture and level, and switches its objects between locked and
 * open and between lit and unlit. SetUp comes first, then SetHighlighted for a step that is to be
 * lit.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <string>

namespace Vorsk::World
{

// One step of the ladder, with its feature: home/LadderStepLeft and home/LadderStepRight.
class ForeshadowContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> iconPlaceholder;
    Engine::Ref<Engine::Object> lockedLabelImage;
    Engine::Ref<Engine::Object> unlockedLabelImage;
    Engine::Ref<Engine::Object> lockImg;
    Engine::Ref<Engine::Text> levelText;
    Engine::Ref<Engine::Object> FX_highlight;
    Engine::Ref<Engine::Object> Lock_Highlight;
    Engine::Ref<Engine::Object> HighlighParticles;

    // The picture is taken by value and moved into the image. Exactly one of the two labels is
    // active afterwards.
    void SetUp(Engine::Asset<Engine::Sprite> feature, std::int32_t unlocksAt, bool isOpen)
    {
        iconPlaceholder->Picture = std::move(feature);
        levelText->Content = std::to_string(unlocksAt);
        lockedLabelImage->SetActive(!isOpen);
        unlockedLabelImage->SetActive(isOpen);
        // Setting up a step again also puts out its light, so the highlight has to be set after
        // this call.
        SetHighlighted(false);
    }

    // It opens next.
    void SetHighlighted(bool state)
    {
        for (const auto& light : {FX_highlight, Lock_Highlight, HighlighParticles})
            light->SetActive(state);
        // The plain lock is active just when the three lights are not.
        lockImg->SetActive(!state);
    }
};
BOOST_DESCRIBE_STRUCT(ForeshadowContainerView, (),
                      (iconPlaceholder, lockedLabelImage, unlockedLabelImage, lockImg, levelText,
                       FX_highlight, Lock_Highlight, HighlighParticles))

} // namespace Vorsk::World
