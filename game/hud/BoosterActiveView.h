#pragma once

#include "economy/Consumables.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Game
{

// Names the booster that waits for its target, and says what to do with it.
class BoosterActiveView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> image;
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::Text> description;
    Engine::Ref<Shared::ButtonView> shuffle;           // that booster needs no target
    std::vector<Engine::LocalizedString> titleStrings; // in the order of the boosters
    std::vector<Engine::LocalizedString> descriptionStrings;

    // Nothing for what is no booster of a level.
    void SetTitle(Shared::Consumable booster) { title->Content = Find(titleStrings, booster); }
    void SetDescription(Shared::Consumable booster)
    {
        description->Content = Find(descriptionStrings, booster);
    }

    void Construct(const Engine::Localization& texts) { _texts = &texts; }

private:
    std::string Find(const std::vector<Engine::LocalizedString>& strings, Shared::Consumable booster) const;

    const Engine::Localization* _texts = nullptr;
};
BOOST_DESCRIBE_STRUCT(BoosterActiveView, (),
                      (image, title, description, shuffle, titleStrings, descriptionStrings))

} // namespace Vorsk::Game
