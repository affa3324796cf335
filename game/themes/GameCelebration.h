#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/motion/Timeline.h"
#include "game/themes/ThemedLevel.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <vector>

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{
class LocalizationUtil;
class PetFactory;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

// Plays when all goals are reached. Where a pet was rescued or lured, it shows that pet and its name.
class GameCelebration : public Engine::Component
{
public:
    Engine::Ref<Engine::TimelinePlayer> _playableDirector;
    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::Object> Stand; // for the pet itself
    std::vector<Engine::Ref<Engine::Object>> dogObjects;
    std::vector<Engine::Ref<Engine::Object>> catObjects;
    Engine::Ref<Engine::Object> blueBowl; // of the player's own team
    Engine::Ref<Engine::Object> redBowl;

    void Initialise(const ThemedLevel& level);
    void ToggleAnimal(Shared::Online::PetType petType);

    // Until it is over or has been stopped.
    Engine::Task<> Play() { co_await Run(PlayToTheEndAsync()); }
    void Stop();

    void Construct(Core::VorskHaptics& haptics, const Shared::LocalizationUtil& texts,
                   const Shared::PetFactory& pets)
    {
        _haptics = &haptics;
        _texts = &texts;
        _pets = &pets;
    }
    void OnCreate() override;

private:
    Engine::Task<> PlayToTheEndAsync();
    void ShowPet(const Shared::Online::PlayerPet& pet) const;

    Core::VorskHaptics* _haptics = nullptr;
    const Shared::LocalizationUtil* _texts = nullptr;
    const Shared::PetFactory* _pets = nullptr;
    std::function<void()> _allowSkip;
    std::vector<Engine::Connection> _signals;
};
BOOST_DESCRIBE_STRUCT(GameCelebration, (),
                      (_playableDirector, text, Stand, dogObjects, catObjects, blueBowl, redBowl))

} // namespace Vorsk::Game
