#pragma once

#include "engine/base/Container.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"
#include "online/PlayerRecords.h"

#include <optional>

namespace Vorsk::Shared
{

class HomeView;
class PetAnimator;

// The player's pet in front of the house. Who has none makes it first.
class HomePet
{
public:
    HomePet(Engine::Scope& app, HomeView& view);

    void Start();

private:
    Engine::Task<> MakeAsync();
    Engine::Task<Online::PlayerPet> ChooseAsync();
    Engine::Task<> ComeRunningAsync(PetAnimator& pet);
    // None when the pet is of a kind that this version of the game doesn't know.
    PetAnimator* Show(const Online::PlayerPet& pet);
    void Follow(const Online::UserProfile& player);

    Engine::Scope& _app;
    HomeView& _view;
    std::optional<Online::PlayerPet> _pet; // that is shown
    Engine::Ref<Engine::Object> _figure;
    Engine::Connection _touched;
    Engine::Connection _updated;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared
