#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

// Darkens the whole screen but for what is lifted above it, such as the button that a tutorial points at:
// kit/AboveDimmer. What was lifted returns exactly to its place.
class AboveDimmer : public Engine::Component
{
public:
    Engine::Ref<Engine::CanvasGroup> dimmer;
    Engine::Ref<Engine::RawImage> fullSwitcher; // a level shows its board here
    Engine::Ref<Engine::Image> normalImage;

    // Both end when the dimmer has come or gone. In a level it is there at once.
    Engine::Task<> EnableDimmer(bool isGame);
    Engine::Task<> DisableDimmer(bool forceDetach);

    void AttachAsChild(Engine::Object& obj);
    // Answers what stays in its place: a copy that only shows it.
    Engine::Object& DuplicateAttachAsChild(Engine::Object& target);
    // Puts back what was lifted, or what a copy stands for.
    void Detach(Engine::Object& obj);
    void ForceDetachAll();

    void OnLayout() override;

private:
    struct DimmerTarget
    {
        bool Duplicated;
        Engine::Ref<Engine::Object> Target;
        Engine::Ref<Engine::Object> Parent;
        int ChildIndex;
        Engine::Ref<Engine::Object> Placeholder;
    };

    static void Follow(const DimmerTarget& lifted);
    static void PutBack(const DimmerTarget& lifted);
    void FinishHiding();
    Engine::Task<> WaitAsync();

    std::vector<DimmerTarget> _dimmedTarget;
};
BOOST_DESCRIBE_STRUCT(AboveDimmer, (), (dimmer, fullSwitcher, normalImage))

} // namespace Vorsk::Shared
