/*
 * Declares two gallery pages about pets and the function that registers them. Both get what they
 * depend on through Construct, which stores only an address: it has to run before OnCreate or
 * OnStart, and the object passed in must outlive the page.
 */
#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "people/pets/PetFactory.h"
#include "people/pets/creator/PetCreatorController.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <vector>

namespace Vorsk::Shared
{

void AddPetPages(Engine::ComponentRegistry& components);

// A hundred pets that do the same, one animation after the other.
class PetsPage : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Crowd;
    Engine::Ref<ButtonView> Next;
    Engine::Ref<Engine::Text> Name;

    void Construct(const PetFactory& pets) { _pets = &pets; }
    void OnCreate() override;

private:
    // Plays the next animation on the whole crowd and writes its name into Name.
    void ShowNext();

    const PetFactory* _pets = nullptr;
    // Holds only pets that were really made, so it may be shorter than a hundred.
    std::vector<Engine::Ref<PetAnimator>> _crowd;
    // Only ever counts up; ShowNext reduces it to the length of the list.
    std::size_t _animation = 0;
    Engine::Connection _clicked;
};
BOOST_DESCRIBE_STRUCT(PetsPage, (), (Crowd, Next, Name))

// Makes a pet, then changes it as often as one likes.
class PetCreatorPage : public Engine::Component
{
public:
    void Construct(Engine::Scope& services) { _services = &services; }
    void OnStart() override { Start(PlayAsync()); }

private:
    Engine::Task<> PlayAsync();

    Engine::Scope* _services = nullptr;
    // Empty until PlayAsync fills it.
    std::optional<Engine::Scope> _page;
};
BOOST_DESCRIBE_STRUCT(PetCreatorPage, (), ())

} // namespace Vorsk::Shared
